import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import type { TodoRecord } from '../../common/types/todo';
import type { Point } from '../../common/types/window';
import { type Program, startProgram } from '../support/program';
import { waitFor } from '../support/waitFor';

const patience = { timeout: 20_000 };

/** On the screen. The windows have no frame. */
async function middleOf(element: Locator): Promise<Point> {
  // `boundingBox` does not wait and gives null for an element that is not visible, so the waiting
  // comes first.
  await element.waitFor();
  const box = await element.boundingBox();
  if (!box) throw new Error('It is not shown');
  const { x, y } = await element.page().evaluate<Point>('appBridge.window.getBounds()');
  // The box is measured from the window's corner, the bounds from the screen's. A window at 100
  // with a box at 40 that is 21 wide gives 100 + 40 + 10.5, rounded to 151.
  return { x: Math.round(x + box.x + box.width / 2), y: Math.round(y + box.y + box.height / 2) };
}

/** Keeps the pointer moving until the page has noticed, as a hand would. */
async function wiggle({ xdotool }: Program, { x, y }: Point, until: Locator): Promise<void> {
  await waitFor('the drag', async () => {
    // Goes 6 pixels away and back, so that each round causes real movement and still ends exactly
    // on the point.
    await xdotool('mousemove', x + 6, y + 6, 'sleep', 0.03, 'mousemove', x, y);
    return (await until.count()) > 0 || undefined;
  });
}

async function pickUp(program: Program, card: Locator): Promise<void> {
  const { x, y } = await middleOf(card);
  await program.xdotool('mousemove', x, y, 'mousedown', 1);
  // The button is down and the pointer moves 12 pixels aside, which makes the press a drag. The
  // edge appearing is the sign that it has begun.
  await wiggle(program, { x: x + 12, y }, program.page.locator('[data-focus-edge]'));
}

async function dropOn(program: Program, target: Locator): Promise<void> {
  const middle = await middleOf(target);
  // The target itself has to be highlighted; another element under the pointer does not count.
  const highlighted = target.and(program.page.locator('[data-drag-over="true"]'));
  await wiggle(program, middle, highlighted);
  // The window system hears of the page's consent only in the answer to a later move.
  await wiggle(program, middle, highlighted);
  await program.xdotool('mouseup', 1);
}

it('drags a card to another quadrant and to the edge, and the companion pauses and resumes the session', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page, xdotool } = program;
  const stored = async () =>
    (await page.evaluate<{ data: TodoRecord[] }>('appBridge.todos.search("写提纲")')).data[0];
  await page.locator('[data-tour="todo"]').click();
  await page.evaluate(`appBridge.todos.create({ content: '写提纲' })`);
  const cardIn = (key: string) => page.locator(`[data-todo-quadrant="${key}"]`).getByText('写提纲');

  await pickUp(program, cardIn('not_urgent_not_important'));
  await dropOn(program, page.locator('[data-todo-quadrant="not_urgent_important"]'));
  await cardIn('not_urgent_important').waitFor();
  expect(await stored()).toMatchObject({ is_important: 1, is_urgent: 0 });

  await pickUp(program, cardIn('not_urgent_important'));
  await dropOn(program, page.locator('[data-focus-edge]').first());
  await page.getByRole('heading', { name: '写提纲' }).waitFor();
  // Fits 00:01 to 00:09 but not 00:00, so the clock has to be running.
  await page.getByText(/00:0[1-9] 本次进行中/).waitFor();

  // The companion is a page of the same browser context, known by its address, and may open a
  // little after the session starts.
  const companion = await waitFor('the companion', () =>
    page
      .context()
      .pages()
      .find((candidate) => candidate.url().includes('type=focus')),
  );
  await page.evaluate('appBridge.window.minimize()');
  await expect.poll(() => companion.evaluate('appBridge.window.isVisible()'), patience).toBe(true);
  const click = async (name: string) => {
    // A button that is still disabled does not match, so the click waits until it can be used.
    const { x, y } = await middleOf(companion.getByRole('button', { name, disabled: false }));
    await xdotool('mousemove', x, y, 'click', 1);
  };
  await click('暂停');
  // The time is stored by the pause, so a value above 0 shows that the click has reached the core.
  await expect.poll(async () => (await stored())?.focus_time_seconds, patience).toBeGreaterThan(0);
  await companion.getByRole('button', { name: '继续专注' }).waitFor();
  await xdotool('mousemove_relative', '--', -100, 0, 'sleep', 0.5); // two quick clicks would bring the main window back
  await click('继续专注');
  // `count()` reads the document and does not need the main window to be visible.
  await expect.poll(() => page.getByText('本次进行中').count(), patience).toBe(1);
});
