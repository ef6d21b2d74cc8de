import { settleCall } from './calls';
import { createApi } from './createApi';
import { applyEnv, env } from './env';
import { forwardConsole, forwardErrors } from './errors';
import { emit } from './events';
import { stayOnForms } from './forms';
import { measureHealth } from './health';
import { listenToHost, post } from './host';
import { isInteractive } from './isInteractive';
import { passKeysOn } from './keys';
import { stayOnLinks } from './links';
import { scheduleSize, watchSize } from './size';

// Runs in every widget's document, before the widget's own code.

/** Long enough for a widget to fetch its data and draw it. */
const HEALTH_DELAY_MS = 1200;

const { promise: ready, resolve: resolveReady } = deferred<typeof env>();

applyEnv({});
listenToHost((message) => {
  switch (message.type) {
    case 'rpc-result':
      return settleCall(message);
    case 'init':
      resolveReady(env);
      return takeInEnv(message.env);
    case 'event':
      return message.event === 'env' ? takeInEnv(message.payload) : emit(message.event, message.payload);
    case 'pointer-probe': {
      const element = document.elementFromPoint(Number(message.x) || 0, Number(message.y) || 0);
      return post({ type: 'pointer', interactive: isInteractive(element) });
    }
  }
});
Object.defineProperty(window, 'zezar', { value: Object.freeze(createApi(ready)), enumerable: true });
forwardErrors();
forwardConsole();
stayOnLinks();
stayOnForms();
passKeysOn();
if (env.surface === 'probe') leaveFocusAlone();

document.addEventListener('DOMContentLoaded', () => {
  watchSize();
  post({ type: 'ready' });
});
addEventListener('load', () =>
  setTimeout(() => post({ type: 'health', ...measureHealth() }), HEALTH_DELAY_MS),
);

function takeInEnv(next: unknown): void {
  applyEnv(next);
  // The limit of the height comes with it, and decides whether the document scrolls.
  scheduleSize();
  emit('env', env);
}

/** A draft is checked unseen while the user types on. Even an inert frame can take the keyboard from them. */
function leaveFocusAlone(): void {
  for (const owner of [window, HTMLElement.prototype, SVGElement.prototype]) owner.focus = () => {};
}

function deferred<Value>() {
  let resolve: (value: Value) => void = () => {};
  const promise = new Promise<Value>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}
