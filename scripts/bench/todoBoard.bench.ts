import type { Page } from 'playwright-core';
import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { type MeasureWork, watchMainThread } from './support/mainThread';
import { timeFromNotesView } from './support/timeInPage';
import { makeTodoFolder } from './support/todoFolder';

const MANY = 10_000;
const FEW = 100;
/**
 * A multiple of 20, because SCROLL_QUADRANT goes ten frames down and ten up: 60 frames are three
 * trips of up to 1,000 pixels each way, ending at the top.
 */
const FRAMES = 60;
/**
 * Goes between single quotes in the page's scripts, so it may hold no single quote itself.
 */
const CARD = '[data-todo-quadrant] [role="listitem"]';

interface TodoWindow {
  readonly page: Page;
  readonly measure: MeasureWork;
}

/** By the clock, since most of a request is spent in the core. */
compare(`Opening the todo view with ${MANY} todos`, {
  unit: 'ms',
  rounds: 7,
  prepare: async () => {
    const { page } = await openMany();
    return {
      program: { name: 'board and list', measure: () => timeFromNotesView(page, OPEN_VIEW) },
      baseline: { name: 'their bare requests', measure: () => timeFromNotesView(page, BARE_REQUESTS) },
    };
  },
});

compare(`A frame of scrolling a quadrant, ${MANY} todos against ${FEW}`, {
  unit: 'µs',
  rounds: 7,
  prepare: async () => {
    const [many, few] = [await openMany(), await open(FEW)];
    const scroll = async ({ page, measure }: TodoWindow) => {
      await page.evaluate(OPEN_VIEW);
      return (await measure(() => page.evaluate(SCROLL_QUADRANT))) / FRAMES;
    };
    return {
      program: { name: `${MANY} todos`, measure: () => scroll(many) },
      baseline: { name: `${FEW} todos`, measure: () => scroll(few) },
    };
  },
});

/**
 * Holds the promise and not the window, so that a second call gets the same one even while the
 * first still opens. A failed opening stays here too and fails every later call.
 */
let many: Promise<TodoWindow> | undefined;

function openMany(): Promise<TodoWindow> {
  many ??= open(MANY);
  return many;
}

async function open(count: number): Promise<TodoWindow> {
  const { page } = await startProgram({ userDataFolder: await makeTodoFolder(count) });
  // OPEN_VIEW clicks this button without checking for it, and would throw if it were not there
  // yet.
  await page.locator('[data-tour="todo"]').waitFor();
  await page.evaluate(OPEN_VIEW);
  return { page, measure: await watchMainThread(page) };
}

// What follows runs in the page.

const OPEN_VIEW = `(async () => {
  if (!document.querySelector('${CARD}')) document.querySelector('[data-tour="todo"]').click();
  while (!document.querySelector('${CARD}') || !document.querySelector('[data-todo-id]')) {
    await new Promise(requestAnimationFrame);
  }
  await new Promise(requestAnimationFrame);
})()`;

const BARE_REQUESTS = 'Promise.all([appBridge.todos.getByQuadrant(false), appBridge.todos.getByPriority()])';

/** To and fro, since a quadrant of the small board is short. */
const SCROLL_QUADRANT = `(async () => {
  const scroller = document.querySelector('[data-todo-quadrant] [role="list"]').parentElement;
  scroller.scrollTop = 0;
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    scroller.scrollTop += frame % 20 < 10 ? 100 : -100;
    await new Promise(requestAnimationFrame);
  }
})()`;
