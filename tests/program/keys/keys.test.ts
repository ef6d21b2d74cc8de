/*
 * Brings the program into a prepared state, presses a key or button, types WORDS at once, and
 * checks that the letters landed where they belong and that nothing else was lost. A pair joins
 * one state with one key, and runs with the core either going on or stopped meanwhile. Each test
 * reads all texts, disconnects the tool, lets `xdotool` do the input, then connects again to read
 * and judge. The tests share `program`, which startAnew resets or starts again, so they must run
 * one after another.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { removeFolder } from '../../support/cleanUp';
import { middleOf } from '../../support/pointer';
import { findWindowPage, type Program, startProgram } from '../../support/program';
import { waitForBridge } from '../../support/waitForBridge';
import { findFaults, listChanges, standsIn, WORDS } from './judge';
import { KEYS, STRONGEST } from './keys';
import { readTexts, type Texts } from './readTexts';
import { STATES } from './states';

/** Runs in the page. */
const FORGET_WAITING_WORDS = `Object.keys(localStorage)
  .filter((name) => name !== 'Zezar-prefs')
  .forEach((name) => localStorage.removeItem(name))`;

let program: Program;
/** It can quit and start again in between. */
const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-keys-'));
const start = async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' }, userDataFolder });
};
beforeAll(start);
afterAll(async () => {
  await program.stop();
  await removeFolder(userDataFolder);
});

const allPairs = Object.entries(STATES).flatMap(([from, state]) =>
  Object.entries(KEYS)
    .filter(([, key]) => key.from?.test(from) ?? true)
    .flatMap(([name, key]) =>
      ['quick', 'slow'].map((core) => [`${name} from ${from}, ${core}`, { state, name, key, core }] as const),
    ),
);

/** All take hours. */
const pairs = process.env.EVERY_KEY ? allPairs : STRONGEST.map(findPair);

/**
 * Throws while the tests are being collected, so a renamed key or state can't quietly drop one of
 * the strongest pairs.
 */
function findPair(title: string) {
  const pair = allPairs.find(([one]) => one === title);
  if (!pair) throw new Error(`No key or state is called so any more: "${title}"`);
  return pair;
}

it.for(pairs)('%s', async ([title, { state, name, key, core }], { skip }) => {
  const main = await startAnew(state.editor);
  // Notes of earlier tests stay in the database, so the text has to differ from theirs. The number
  // repeats only after 1000 seconds.
  const former = `former${Date.now() % 1e6}`;
  await state.enter(main, former);
  // startAnew closed all other windows, so a second page can only be the one that the state
  // opened.
  const own =
    main
      .context()
      .pages()
      .find((page) => page !== main) ?? main;
  const hand = key.button ? await pointAt(own, key.button) : (key.keys ?? ['key', name]);
  if (!hand) return skip('no such button there');
  // `xdotool` types into whichever window has the focus, so this has to be certain before the tool
  // lets go.
  await own.evaluate('appBridge.window.focus()');
  await expect.poll(() => own.evaluate('appBridge.window.isFocused()')).toBe(true);
  await main.evaluate('__flushEditorSaves()');
  const before = await readTexts(main.context());

  // While the tool watches a page, that never loses the focus.
  await main.context().browser()?.close();
  // With the old text selected, letters that wrongly fall into it replace it, and the loss shows.
  // From 'rich text', ctrl+k becomes: key ctrl+a key ctrl+k type --args 1 --delay 40 "abc xyz".
  const selected = key.opens && !key.button && !key.from && state.own ? ['key', 'ctrl+a'] : [];
  const press = () => program.xdotool(...selected, ...hand, 'type', '--args', 1, '--delay', 40, WORDS);
  await (core === 'slow' ? whileCoreStands(press) : press());
  if (name === 'ctrl+q') await Promise.race([program.exitCode, sleep(10_000)]); // An open dialog may keep it.

  // The state's exception goes first, then what the key opens, then the place where the keyboard
  // was. So ctrl+k wants a note from 'assistant' but the assistant from 'rich text', and Escape
  // wants nothing.
  const wanted = state.exceptions?.[name] ?? key.opens ?? (key.leaves ? undefined : state.own);
  const after = await readOnceSettled(before, wanted);
  if (name === 'ctrl+q') await program.stop(); // It may still be waiting for an answer.
  // Where no text has the keyboard, even a key like ctrl+z has nothing to change, so `mayChange`
  // needs `own`.
  const faults = findFaults({
    before,
    after,
    wanted,
    former: state.isFleeting ? '' : former,
    mayChange: key.changes && state.own !== undefined,
    selected: key.selects,
  });
  const outcome = listChanges(before, after).map(([place, text]) => `${place}: ${text.trim().slice(0, 60)}`);
  // One line of the table of pairs that fail: where the letters are now.
  if (faults.length > 0) console.log(`${title} | ${faults.join('; ')} | ${outcome.join('; ')}`);
  expect(faults).toEqual([]);
});

/** The main window without anything open or typed. */
async function startAnew(editor = 'rich'): Promise<Page> {
  // An earlier ctrl+q may have ended it. The data folder is the same, so its notes are still
  // there.
  if (await hasEnded()) await start();
  const main = await findMainWindow();
  const others = main
    .context()
    .pages()
    .filter((page) => page !== main);
  for (const page of others) await page.close(); // Asked to go, a window could keep what was typed in a dialog.
  await waitForBridge(main);
  await main.evaluate(`appBridge.settings.set('editorMode', '${editor}')`);
  // The timeout lets `evaluate` return before its page goes, and the listener is set first so that
  // the event can't be missed.
  await Promise.all([main.waitForEvent('load'), main.evaluate('setTimeout(() => location.reload())')]);
  await waitForBridge(main);
  await main.evaluate(FORGET_WAITING_WORDS);
  return main;
}

async function findMainWindow(): Promise<Page> {
  const page = await findWindowPage(program.debuggingPort);
  const main = page
    .context()
    .pages()
    .find((one) => one.url().includes('index'));
  if (!main) throw new Error('The main window is gone');
  return main;
}

/**
 * The timer gives false at once while the program runs. An exit code that is already there wins
 * the race.
 */
const hasEnded = () => Promise.race([program.exitCode.then(() => true), sleep(0, false)]);

/** Nothing when the button isn't there, or something lies over it. The strongest pairs all have theirs. */
async function pointAt(page: Page, name: string): Promise<(string | number)[] | undefined> {
  const button = page.getByRole('button', { name, exact: true }).first();
  try {
    // A trial only checks that the button could be clicked. The real click comes later from
    // `xdotool`.
    await button.click({ trial: true, timeout: 500 });
  } catch (error) {
    if (!process.env.EVERY_KEY) throw error;
    return undefined;
  }
  const { x, y } = await middleOf(button);
  return ['mousemove', x, y, 'click', 1];
}

async function whileCoreStands(act: () => Promise<unknown>): Promise<void> {
  process.kill(Number(program.pid), 'SIGSTOP');
  try {
    // The core stands for at least two seconds, even if the input is done sooner.
    await Promise.all([act(), sleep(2000)]);
  } finally {
    // Must also happen when the input fails, or the stopped process would hang every later test.
    process.kill(Number(program.pid), 'SIGCONT');
  }
}

async function readOnceSettled(before: Texts, wanted?: RegExp): Promise<Texts> {
  // A window that opens must get the keyboard before the tool watches again.
  await sleep(2000);
  if (await hasEnded()) await start();
  const context = (await findMainWindow()).context();
  let after = await readTexts(context);
  // With a wanted place it looks up to 40 times, about ten seconds, and stops once the words are
  // there. Without one it takes all four rounds, about a second, so that a late loss still shows.
  for (
    let round = 0;
    round < (wanted ? 40 : 4) && !(wanted && standsIn(listChanges(before, after), wanted));
    round++
  ) {
    await sleep(250);
    after = await readTexts(context);
  }
  return after;
}
