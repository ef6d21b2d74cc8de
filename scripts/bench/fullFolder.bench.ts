/*
 * Holds the program with a full folder against limits: the time to its first window, the libraries
 * loaded before that, its work at rest and the memory of its page. One folder is made up front and
 * serves all tests. Those that go through openProgram stop their program when they finish, so the
 * next can start in the same folder.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { MINUTE_MS } from '../../common/durations';
import { DEFAULT_CONFIG } from '../../core/services/sync/service/config';
import { removeFolder } from '../../tests/support/cleanUp';
import { runProgram, startProgram } from '../../tests/support/program';
import { waitFor } from '../../tests/support/waitFor';
import { visitAllScreens } from './support/allScreens';
import { openBareBrowser } from './support/bareBrowser';
import { compare, print, printRatio } from './support/compare';
import { listEarlyPackages } from './support/earlyPackages';
import { makeFullFolder } from './support/fullFolder';
import { makeNoteFolder } from './support/noteFolder';
import { readPageMemory } from './support/pageMemory';
import { readTreeTime } from './support/processTree';
import { startIn, timeWindow } from './support/timeWindow';

/**
 * The patterns are tested against package names and match anywhere in them, so tiptap covers a
 * whole scope of packages. Only d3 is tied to the start, since two such characters could turn up
 * inside other names.
 */
const HEAVY_LIBRARIES = {
  editor: /tiptap|prosemirror|lowlight|highlight\.js|temml/,
  drawing: /excalidraw|roughjs/,
  diagram: /mermaid|chart\.js|^d3/,
  model: /openai|anthropic|huggingface|onnx|modelcontextprotocol/,
  document: /mammoth|pdfjs|xlsx|word-extractor|jsdom|readability|turndown/,
  calendar: /ical\.js|tsdav/,
};

let userDataFolder: string;
// The folder is set after the module has been evaluated. Code at the top level must therefore read
// the variable inside prepare or a test, not while registering it.
beforeAll(async () => {
  userDataFolder = await makeFullFolder();
}, 10 * MINUTE_MS);

/** Both start with a fresh profile and show the same page, served by the program. */
compare('The first painted window with the full folder', {
  unit: 'ms',
  rounds: 5,
  limit: 1.5,
  prepare: async () => ({
    program: {
      name: 'Zezar',
      // The browser's folder goes before each start, which makes the profile fresh in every round.
      // startIn only returns the function that starts, so the start itself waits for the removal.
      measure: () => removeFolder(path.join(userDataFolder, 'browser')).then(startIn(userDataFolder)),
    },
    baseline: { name: 'bare browser', measure: timeBareBrowser },
  }),
});

compare('The same against an empty folder', {
  unit: 'ms',
  rounds: 5,
  limit: 1.3,
  // Both sides run the program here, so the ratio shows what the content of the folder costs.
  prepare: async () => ({
    program: { name: 'full', measure: startIn(userDataFolder) },
    baseline: { name: 'empty', measure: startIn(await makeNoteFolder(0)) },
  }),
});

test('No heavy library is loaded before the first window', async () => {
  const { core, page } = await listEarlyPackages(userDataFolder);
  // Without these the lists would be empty for the wrong reason.
  expect(core).toContain('better-sqlite3');
  expect(page).toContain('react-dom');
  const isHeavy = (name: string) => Object.values(HEAVY_LIBRARIES).some((names) => names.test(name));
  // Comparing the filtered lists with empty ones makes a failure name the packages that slipped
  // in.
  expect({ core: core.filter(isHeavy), page: page.filter(isHeavy) }).toEqual({ core: [], page: [] });
  print('Heavy libraries before the first window: none');
});

test.runIf(process.platform === 'linux')('At rest', async () => {
  const { page, pid = Number.NaN } = await openProgram();
  await page.evaluate('appBridge.window.hide()');
  await runFirstPass(page);
  // A debugger gets a copy of every message between core and page.
  await page.context().browser()?.close();
  await sleep(MINUTE_MS / 2); // The start is over.

  // The clock is read first here and last below, so both readings of the process tree lie within
  // the measured stretch. At a limit of 0.01, a stretch of 60,000 ms leaves room for 600 ms of
  // work.
  const [start, before] = [performance.now(), readTreeTime(pid)];
  await sleep(DEFAULT_CONFIG.autoSyncInterval); // So long that one pass falls into it.
  printRatio('Core and browser at rest, with the window hidden', {
    unit: 'ms',
    limit: 0.01,
    program: { name: 'busy', value: readTreeTime(pid) - before },
    baseline: { name: 'of', value: performance.now() - start },
  });
});

test('Memory', async () => {
  const { page } = await openProgram();
  const readAfter = async (rounds: number) => {
    for (let round = 0; round < rounds; round++) await visitAllScreens(page);
    return readPageMemory(page);
  };
  // Read before the object below is built, as the eighteen further rounds would otherwise come
  // first. With these two they make twenty in the same page, and what a first visit loads is
  // already in the early value.
  const early = await readAfter(2);
  printRatio("The page's memory after twenty rounds through all screens", {
    unit: 'KB',
    limit: 1.2,
    program: { name: 'after twenty', value: await readAfter(18) },
    baseline: { name: 'after two', value: early },
  });
});

async function openProgram() {
  const program = await startProgram({ userDataFolder });
  // Registered before anything is awaited on the page, so the program stops even if the list never
  // appears.
  onTestFinished(program.stop);
  program.page.setDefaultTimeout(2 * MINUTE_MS);
  await program.page.getByRole('listitem').first().waitFor();
  return program;
}

/** It reads every note, once for each start. Left to the timer, it would be the pass that is measured. */
async function runFirstPass(page: Page): Promise<void> {
  // Refused until the server has been reached, and while another pass runs.
  const pass = 'appBridge.sync.manualSync().then(({ success }) => success, () => false)';
  // A refusal and a pass without success both end as undefined, which stands for "not yet", like
  // the missing match in timeBareBrowser.
  await waitFor('the first pass', async () => (await page.evaluate(pass)) || undefined);
}

/**
 * The server is up and its address known before timeWindow begins, so its own start is not
 * counted. Each call starts and stops a server of its own.
 */
async function timeBareBrowser(): Promise<number> {
  const server = runProgram({ env: { DISPLAY: '' } });
  const address = await waitFor('the address for visitors', () => /http:\S+/.exec(server.output())?.[0]);
  const time = await timeWindow((port) => openBareBrowser(address, port));
  await server.stop();
  return time;
}
