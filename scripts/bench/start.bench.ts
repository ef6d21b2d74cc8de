/*
 * Compares the time until a window is painted for the whole program and for a browser alone. The
 * baseline needs a page to show, so each round starts a program as its server, reads the address
 * from its output, and only then times the browser.
 */
import { runProgram } from '../../tests/support/program';
import { waitFor } from '../../tests/support/waitFor';
import { openBareBrowser } from './bareBrowser';
import { compare } from './compare';
import { timeWindow } from './timeWindow';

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
        // The address appears in the output some time after the start, so it is looked for until
        // it is there.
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
