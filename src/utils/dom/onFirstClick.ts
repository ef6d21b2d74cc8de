import type { MouseEvent } from 'react';

/**
 * Passes over the second half of a double click, which would do the same twice, or take it back. By then another button may
 * lie under the pointer, or a dialog that the first half has opened, where it would fall beside and close it.
 */
export function onFirstClick(handle: () => unknown) {
  return (event: MouseEvent): void => {
    if (event.detail < 2) handle();
  };
}
