import type { Page } from 'playwright-core';
import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { type MeasureWork, watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';
import { makeTodoFolder } from './support/todoFolder';

const MANY = 10_000;
const FEW = 100;
const FRAMES = 40;
const KEYS = 30;
const ROW = 'aside [data-todo-id]';

interface Scene {
  /** Answers the folder to start with. */
  readonly fill: (count: number) => Promise<string>;
  readonly enter: (page: Page) => Promise<unknown>;
  readonly measure: (page: Page, measure: MeasureWork) => Promise<number>;
}

compareSizes('A frame of scrolling the todo list', 'todos', {
  fill: makeTodoFolder,
  enter: (page) => page.locator(ROW).first().waitFor(),
  measure: async (page, measure) => (await measure(() => page.evaluate(SCROLL_LIST))) / FRAMES,
});

compareSizes('A key in the dialog of a todo', 'notes', {
  fill: (count) => makeNoteFolder(count, '一些文字 [a](app://todo/other) '.repeat(5)),
  enter: async (page) => {
    await page.evaluate(`appBridge.todos.create({ content: 'Write' })`);
    await page.locator(ROW).click();
    await page.getByRole('dialog').locator('.wysiwyg-editor-content').waitFor();
    await page.getByLabel('待办内容').focus();
  },
  // The pause of 50 ms lets the page deal with each key by itself. Nothing clears the field, so
  // the text grows by 30 letters a round.
  measure: async (page, measure) =>
    (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 50 }))) / KEYS,
});

function compareSizes(what: string, items: string, { fill, enter, measure }: Scene): void {
  const open = async (count: number) => {
    const { page } = await startProgram({ userDataFolder: await fill(count) });
    await page.locator('[data-tour="todo"]').click();
    await enter(page);
    const measureWork = await watchMainThread(page);
    return { name: `${count} ${items}`, measure: () => measure(page, measureWork) };
  };
  compare(`${what}, ${MANY} ${items} against ${FEW}`, {
    unit: 'µs',
    rounds: 5,
    prepare: async () => ({ program: await open(MANY), baseline: await open(FEW) }),
  });
}

// What follows runs in the page.

const SCROLL_LIST = `(async () => {
  const scroller = document.querySelector('aside [role="list"]').parentElement;
  scroller.scrollTop = 0;
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    scroller.scrollTop += 100;
    await new Promise(requestAnimationFrame);
  }
})()`;
