import { toOtherWindows } from '../../../utils/toOtherWindows';

/** Links to one title are being given another. */
export interface LinkRename {
  readonly oldTitle: string;
  readonly newTitle: string;
}

type Listener = (rename: LinkRename) => void;

const listeners = new Set<Listener>();
const connect = toOtherWindows('zezar:link-renames', tellListeners);

/** For editors, in any window: text that they haven't saved yet would bring the old links back. Answers how to end it. */
export function onLinkRename(listener: Listener): () => void {
  connect();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function announceLinkRename(rename: LinkRename): void {
  tellListeners(rename);
  connect().postMessage(rename);
}

function tellListeners(rename: LinkRename): void {
  for (const listener of listeners) listener(rename);
}
