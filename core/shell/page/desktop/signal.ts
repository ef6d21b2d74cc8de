type Signal =
  | { readonly type: 'drag'; readonly x: number; readonly y: number }
  | { readonly type: 'keys'; readonly areHeard: boolean }
  | { readonly type: 'files' }
  | { readonly type: 'paste' }
  | { readonly type: 'ground'; readonly colour: string }
  | { readonly type: 'title'; readonly title: string };

/** These press nothing: they tell what the page is like. */
const LASTING: readonly Signal['type'][] = ['keys', 'ground', 'title'];

/** Tells the desktop thread that something concerns it. Answers whether it listens already. */
export type DesktopSignal = (signal: Signal) => boolean;

const BINDING = 'zezarDesktopSignal';

/**
 * The thread listens behind a global function that the debugging protocol installs, sometimes a little later than this runs:
 * what the page has told of itself until then is told once more. It is taken from the page's scripts here. Without it nobody
 * listens, and nothing happens.
 */
export function takeDesktopSignal(): DesktopSignal {
  let binding: unknown = Reflect.get(window, BINDING);
  const unheard = new Map<Signal['type'], Signal>();
  const send = (signal: Signal) => {
    const isHeard = typeof binding === 'function';
    if (typeof binding === 'function') binding(JSON.stringify(signal));
    else if (LASTING.includes(signal.type)) unheard.set(signal.type, signal);
    return isHeard;
  };
  Object.defineProperty(window, BINDING, {
    set: (installed) => {
      binding = installed;
      for (const signal of unheard.values()) send(signal);
      unheard.clear();
    },
  });
  return send;
}
