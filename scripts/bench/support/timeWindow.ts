import { currentDesktop } from '../../../tests/support/desktop';
import { findFreePort } from '../../../tests/support/freePort';
import { findWindowPage, runProgram } from '../../../tests/support/program';
import { waitFor } from '../../../tests/support/waitFor';

/** Until the page has been painted and stands on the screen, whichever comes last. */
export async function timeWindow(open: (debuggingPort: number) => () => Promise<void>): Promise<number> {
  const port = await findFreePort();
  await clearScreen();
  const start = Date.now();
  const stop = open(port);
  const seen = await waitForWindow().then(Date.now);

  // The page knows when it was painted. It is asked afterwards, because a debugger holds up what it watches.
  const page = await findWindowPage(port);
  const painted = await waitFor('the first picture', () =>
    page.evaluate(() => {
      const [entry] = performance.getEntriesByName('first-contentful-paint');
      return entry && performance.timeOrigin + entry.startTime;
    }),
  );
  await stop();
  return Math.max(seen, painted) - start;
}

/** The pointer begins in the middle, where it would be taken for a window. */
export async function clearScreen(): Promise<void> {
  await currentDesktop().xdotool('mousemove', 0, 0);
  await waitFor('an empty screen', () => currentDesktop().isEmpty() || undefined);
}

export async function waitForWindow(): Promise<void> {
  await waitFor('a window', () => !currentDesktop().isEmpty() || undefined);
}

/** Measures a start of the program with these data. */
export function startIn(userDataFolder: string): () => Promise<number> {
  return () =>
    timeWindow((port) => runProgram({ userDataFolder, args: [`--remote-debugging-port=${port}`] }).stop);
}
