import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { MINUTE_MS } from '../../common/durations';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { findFreePort } from '../../tests/support/freePort';
import { findWindowPage, runProgram } from '../../tests/support/program';
import { waitFor } from '../../tests/support/waitFor';
import { printRatio } from './support/compare';
import { switchSyncOn } from './support/fullFolder';
import { LONG_NOTE, makeYearsFolder, RARE_WORD } from './support/yearsFolder';

const HALF_A_SECOND = { name: 'of', value: 500 } as const;
/** Of saves. The full-text index joins its parts now and then, so a single hundred can add three notes or take three away. */
const HUNDREDS = 10;

let page: Page;
let database: string;
beforeAll(async () => {
  const userDataFolder = await makeYearsFolder();
  database = path.join(userDataFolder, 'database', 'zezar.db');
  const manager = new DatabaseManager();
  await manager.initialize(database);
  await switchSyncOn(userDataFolder, manager);
  manager.close();
  const port = await findFreePort();
  runProgram({ userDataFolder, args: [`--remote-debugging-port=${port}`] });
  // The page takes in all notes. A debugger gets a copy of every message, and would make that take minutes.
  await sleep(2 * MINUTE_MS);
  page = await findWindowPage(port);
  page.setDefaultTimeout(2 * MINUTE_MS);
}, 60 * MINUTE_MS);

test('Search', async () => {
  const field = page.getByLabel('搜索笔记...');
  const time = page.evaluate<number>(TIME_SEARCH);
  await field.fill(RARE_WORD);
  printRatio('From a word in the search field to its hits', {
    unit: 'ms',
    limit: 1,
    program: { name: 'took', value: await time },
    baseline: HALF_A_SECOND,
  });
  await field.fill('');
});

test('Sync', async () => {
  // Refused until the server has been reached, and while another pass runs. This one reads every note anew besides.
  const pass = 'appBridge.sync.forceFullSync().then(({ success }) => success, () => false)';
  const sync = () => waitFor('a pass', async () => (await page.evaluate(pass)) || undefined, 5 * MINUTE_MS);
  const id = await page.evaluate("appBridge.todos.create({ content: '买菜' }).then(({ data }) => data.id)");
  await sync();

  await page.evaluate(`appBridge.todos.update(${id}, { content: '买菜和水果' })`);
  const longest = page.evaluate<number>(WATCH_CORE);
  await sync();
  await sleep(MINUTE_MS / 2); // Some of it comes after its end.
  await page.evaluate('void (globalThis.isOver = true)');
  printRatio('The longest wait for the core during a pass after one changed todo', {
    unit: 'ms',
    limit: 1,
    program: { name: 'took', value: await longest },
    baseline: HALF_A_SECOND,
  });
});

test('Saves', async () => {
  const { id, content } = await page.evaluate<{ id: number; content: string }>(
    `appBridge.notes.search(${JSON.stringify(LONG_NOTE)}).then(({ data }) => data[0])`,
  );
  expect(content.length).toBeGreaterThan(50_000);
  const before = readUsedBytes();
  await page.evaluate(`(async () => {
    const content = ${JSON.stringify(content)};
    for (let save = 0; save < ${100 * HUNDREDS}; save++) await appBridge.notes.update(${id}, { content: content + save });
  })()`);
  printRatio('The growth of the database by 100 saves of a long note', {
    unit: 'KB',
    limit: 2,
    program: { name: 'grew by', value: (readUsedBytes() - before) / 1024 / HUNDREDS },
    baseline: { name: 'note', value: Buffer.byteLength(content) / 1024 },
  });
});

/** From the next text in a field to the note that holds it. Looking from outside would add up to half a second. */
const TIME_SEARCH = `new Promise((resolve) => {
  let start;
  addEventListener('input', () => { start = performance.now(); }, { once: true, capture: true });
  const look = () => {
    const rows = [...document.querySelectorAll('[role=listitem]')];
    if (rows.some(({ textContent }) => textContent.includes('笔记 5000'))) resolve(performance.now() - start);
    else requestAnimationFrame(look);
  };
  look();
})`;

/** Asks for something small again and again. */
const WATCH_CORE = `(async () => {
  let longest = 0;
  while (!globalThis.isOver) {
    const start = performance.now();
    await appBridge.system.getPlatform();
    longest = Math.max(longest, performance.now() - start);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  return longest;
})()`;

/** Without the free room in the file, which the next notes take. */
function readUsedBytes(): number {
  const db = new Sqlite(database, { readonly: true });
  const read = (pragma: string) => Number(db.pragma(pragma, { simple: true }));
  const bytes = (read('page_count') - read('freelist_count')) * read('page_size');
  db.close();
  return bytes;
}
