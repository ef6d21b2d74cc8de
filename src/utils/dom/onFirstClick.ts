import type { MouseEvent } from 'react';

/**
 * Passes over the second half of a double click, where the same button would do the same twice, or take it back. A row that the
 * core deletes still stands until it has answered.
 */
export function onFirstClick(handle: () => unknown) {
  return (event: MouseEvent): void => {
    if (event.detail < 2) handle();
  };
}
