import { currentDesktop } from '../../tests/support/desktop';
import { findFreePort, findWindowPage, runProgram } from '../../tests/support/program';
import { waitFor } from '../../tests/support/waitFor';
import { openBareBrowser } from './bareBrowser';
import { compare } from './compare';

/** Both start with a fresh profile and show the same page, served by the program. */
compare('From the start to the first painted window', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => ({
    program: {
      name: 'Zezar',
      measure: () => timeWindow((port) => runProgram({ args: [`--remote-debugging-port=${port}`] }).stop),
    },
    baseline: {
      name: 'bare browser',
      measure: async () => {
        const server = runProgram({ env: { DISPLAY: '' } });
        const address = await waitFor(
          'the address for visitors',
          () => /http:\S+/.exec(server.output())?.[0],
        );
        const time = await timeWindow((port) => openBareBrowser(address, port));
        await server.stop();
        return time;
      },
    },
  }),
});

/** Until the page has been painted and stands on the screen, whichever comes last. */
async function timeWindow(open: (debuggingPort: number) => () => Promise<void>): Promise<number> {
  const port = await findFreePort();
  const start = Date.now();
  const stop = open(port);
  const seen = await waitFor('a window', () => (currentDesktop().isEmpty() ? undefined : Date.now()));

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
