/*
 * Sets up the page's end of the bridge: the connection to the core, the signal to the desktop and
 * the guards over what the browser would do by itself, then the bridge object on `window`.
 * Messages from the core come in through `hear`, which hands pushes to the subscriptions, key
 * lists to the key guard, and calls and reads to `answerCore`.
 */
import type { CoreMessage } from '../../../common/bridgeMessages';
import { PAGE_KEY_EVENT } from '../../../common/pageKeys';
import { makeAppBridge } from './appBridge';
import { CoreConnection } from './CoreConnection';
import { watchFiles } from './desktop/files';
import { watchGround } from './desktop/ground';
import { watchKeyboard } from './desktop/keyboard';
import { askForPaste } from './desktop/paste';
import { takeDesktopSignal } from './desktop/signal';
import { watchTitle } from './desktop/title';
import { watchTitleBar } from './desktop/titleBar';
import { guardDrops } from './guards/drops';
import { guardKeys } from './guards/keys';
import { guardLeaving } from './guards/leaving';
import { guardPointer } from './guards/pointer';
import { guardSelectAll } from './guards/selectAll';
import { guardTypedSpaces } from './guards/typedSpaces';
import { answerCore } from './pageCalls';
import { Subscriptions } from './Subscriptions';

// The first script of every page. What the page's own scripts get of all this is `appBridge`.

const subscriptions = new Subscriptions();
/**
 * `hear` uses `holdBackKeys` and `tellOfKeys`, which get their values further down: a list of keys
 * must not arrive before this script has run that far.
 */
const connection = new CoreConnection(takeTicket(), hear);
const signal = takeDesktopSignal();
watchGround(signal);
watchTitle(signal);
const getPathForFile = watchFiles(signal);
const paste = askForPaste(signal);

const holdBackKeys = guardKeys((index, { action }) => {
  // `dispatchEvent` gives false once a listener has called `preventDefault`, which is how the page
  // says that it took the action. Otherwise, or without an action, the core gets the key's index.
  const isDone =
    action && !dispatchEvent(new CustomEvent(PAGE_KEY_EVENT, { detail: action, cancelable: true }));
  if (!isDone) connection.send({ type: 'key-held-back', index });
});
const tellOfKeys = watchKeyboard(signal);
guardLeaving((url) => connection.send({ type: 'address-refused', url }));
guardDrops();
guardPointer();
guardSelectAll();
guardTypedSpaces();

const appBridge = makeAppBridge({ connection, subscriptions, getPathForFile, paste });
// Neither writable nor configurable by default, so scripts can't replace or delete it.
Object.defineProperty(window, 'appBridge', { value: appBridge, enumerable: true });
watchTitleBar(signal, () => void appBridge.window.maximize());

/** It works once, and nobody else needs it. */
function takeTicket(): string {
  const meta = document.querySelector<HTMLMetaElement>('meta[name="zezar-ticket"]');
  if (!meta) throw new Error('The page has no ticket for the bridge');
  meta.remove();
  return meta.content;
}

function hear(message: CoreMessage): void {
  if (message.type === 'push') subscriptions.emit(message.channel, message.payload);
  else if (message.type === 'hold-back-keys') {
    // The guard gets the list first, so that it is ready when the desktop hears that the page acts
    // on keys.
    holdBackKeys(message.keys);
    tellOfKeys();
  } else if (message.type === 'call' || message.type === 'read') void answerCore(message, connection);
}
