import type { MouseEvent } from 'react';

/** Passes over the second half of a double click: by then another button may lie under the pointer. */
export function onFirstClick(handle: () => unknown) {
  return (event: MouseEvent): void => {
    if (event.detail < 2) handle();
  };
}
