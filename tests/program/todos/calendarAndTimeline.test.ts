import { beforeAll, expect, it } from 'vitest';
import { localDay } from '../../../common/dueDay';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { dropOn, pickUp } from '../../support/pointer';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

/**
 * Source text that is placed into the expressions below, so the feed is looked up anew in the page
 * each time.
 */
const FEED = `document.querySelector('[role="feed"]')`;

let program: Program;
beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
});

it('keeps the feed in place while older days and new notes arrive, and follows its end', async () => {
  const { page } = program;
  const bubbles = page.locator('[data-timeline-bubble]');
  // A text that is not shown gives NaN, and since no comparison with NaN holds, the check of its
  // place fails instead of passing by accident.
  const placeOf = async (text: string) =>
    (await page.getByText(text, { exact: true }).boundingBox())?.y ?? Number.NaN;
  // It is 0 at the very end. The checks allow anything below 2, as scroll positions can be
  // fractions of a pixel.
  const distanceFromEnd = () =>
    page.evaluate<number>(`${FEED}.scrollHeight - ${FEED}.scrollTop - ${FEED}.clientHeight`);
  const addNote = async (content: string) => {
    await page.evaluate(`appBridge.notes.create({ content: '${content}' })`);
    await bubbles.getByText(content).waitFor();
  };
  await page.locator('[data-tour="timeline"]').waitFor();
  // One note a day, going back from the day before yesterday: 第 0 条 is 2 days old, 第 259 条 is 261
  // days old. That is more than the feed shows at first.
  await page.evaluate(`Promise.all(Array.from({ length: 260 }, (_, days) => {
    const time = Date.now() - (days + 2) * 86400000;
    return appBridge.notes.create({ content: '第 ' + days + ' 条', created_at: time, updated_at: time });
  }))`);
  await page.locator('[data-tour="timeline"]').click();
  await expect.poll(() => bubbles.count()).toBe(120);
  await addNote('跟着末尾');
  await expect.poll(distanceFromEnd).toBeLessThan(2);

  // Measured before the page hears of the scrolling.
  const before = await page.evaluate<number>(`(() => {
    ${FEED}.scrollTop = 100;
    return [...${FEED}.querySelectorAll('article div')].find((line) => line.textContent === '第 112 条').getBoundingClientRect().y;
  })()`);
  // Coming within 100 pixels of the top makes the feed load older entries, from 120 to 240.
  await expect.poll(() => bubbles.count()).toBe(240);
  await addNote('别处写的');
  // The older entries come in above the line and the new note below it, yet neither may move it on
  // the screen by more than rounding does.
  expect(Math.abs((await placeOf('第 112 条')) - before)).toBeLessThan(1.5);

  // A note written here takes the reader to the end, unlike the one before, which came from
  // elsewhere.
  await page.getByLabel('新记录').fill('刚记下的');
  await page.keyboard.press('Enter');
  await bubbles.getByText('刚记下的').waitFor();
  await expect.poll(distanceFromEnd).toBeLessThan(2);
});

it('moves a todo to other days by its chip and by its row in the list of the day', async () => {
  const { page } = program;
  // `setDate` returns a timestamp, which becomes a date in the current month again. Days 10, 12
  // and 20 exist in every month, so the cells are in the month that is shown.
  const dayOfMonth = (day: number) => localDay(new Date(new Date().setDate(day)));
  const cell = (day: number) => page.locator(`[data-calendar-day="${dayOfMonth(day)}"]`);
  const dueDate = async () =>
    (await page.evaluate<{ data: TodoRecord[] }>('appBridge.todos.search("交房租")')).data[0]?.due_date;
  await page.evaluate(`appBridge.todos.create({ content: '交房租', due_date: '${dayOfMonth(10)}' })`);
  await page.locator('[data-tour="calendar"]').click();

  await pickUp(program, cell(10).getByText('交房租'), page.locator('[data-drag-over="true"]'));
  await dropOn(program, cell(12));
  await cell(12).getByText('交房租').waitFor();
  expect(await dueDate()).toBe(dayOfMonth(12));

  await cell(12).getByRole('button', { name: /12日/ }).click();
  const row = page.locator('aside').getByText('交房租');
  await pickUp(program, row, row);
  await dropOn(program, cell(20));
  await cell(20).getByText('交房租').waitFor();
  expect(await dueDate()).toBe(dayOfMonth(20));
});

it('keeps the todos of the feed in their places while one ticks on', async () => {
  const { page } = program;
  await page.evaluate(`Promise.all(['浇花', '吃药', '遛狗'].map((content) =>
    appBridge.todos.create({ content, due_date: '${localDay(new Date())}', repeat_type: 'daily' })))`);
  await page.locator('[data-tour="timeline"]').click();
  const todos = page.locator('article', { hasText: /浇花|吃药|遛狗/ });
  await todos.nth(2).waitFor();
  const names = await todos.allInnerTexts();
  for (const at of [0, 1]) {
    const box = todos.nth(at).getByLabel('切换完成状态');
    await box.dblclick();
    await expect.poll(() => box.getAttribute('aria-pressed')).toBe('true');
  }
  expect(await todos.allInnerTexts()).toEqual(names);
  await page.getByText('刚记下的').dblclick();
  await page.locator(RICH_TEXT).getByText('刚记下的').waitFor();
});
