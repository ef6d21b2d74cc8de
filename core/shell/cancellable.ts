import type { Cancellable } from './types';

/** An event that listeners can refuse while it is being emitted. */
export function makeCancellable(): Cancellable {
  let isPrevented = false;
  return {
    preventDefault: () => {
      isPrevented = true;
    },
    get defaultPrevented() {
      return isPrevented;
    },
  };
}
