/** Tells the desktop thread that something concerns it. */
export type DesktopSignal = (
  signal:
    | { readonly type: 'drag'; readonly x: number; readonly y: number }
    | { readonly type: 'keys'; readonly areHeard: boolean }
    | { readonly type: 'files' }
    | { readonly type: 'ground'; readonly colour: string },
) => void;

const BINDING = 'zezarDesktopSignal';

/**
 * The thread listens behind a global function that the debugging protocol installs, sometimes a little later than
 * this runs: `onHeard` is called then. It is taken from the page's scripts here. Without it nobody listens, and nothing
 * happens.
 */
export function takeDesktopSignal(onHeard: () => void): DesktopSignal {
  let binding: unknown = Reflect.get(window, BINDING);
  Object.defineProperty(window, BINDING, {
    set: (installed) => {
      binding = installed;
      onHeard();
    },
  });
  return (signal) => {
    if (typeof binding === 'function') binding(JSON.stringify(signal));
  };
}
