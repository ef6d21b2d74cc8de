import type { SystemLibraries } from '../libraries';

interface Foreground {
  setBorrower(processId: number): void;
  lend(): void;
}

/**
 * After a key or a click on the icon this process may bring a window to the front, and nobody else: a window of the
 * browser would only flash in the task bar. The right is passed on before anything else happens.
 */
export function createForeground({ user32 }: SystemLibraries): Foreground {
  const allow = user32<(processId: number) => number>('int AllowSetForegroundWindow(uint32)');
  let borrower: number | undefined;
  return {
    setBorrower(processId) {
      borrower = processId;
    },
    lend() {
      if (borrower !== undefined) allow(borrower);
    },
  };
}
