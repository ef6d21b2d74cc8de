import { expect, it } from 'vitest';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { dropOn, middleOf, pickUp } from '../../support/pointer';
import { startProgram } from '../../support/program';
import { waitFor } from '../../support/waitFor';

it('drags a card to another quadrant and to the edge, and the companion pauses and resumes the session', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page, xdotool } = program;
  const stored = async () =>
    (await page.evaluate<{ data: TodoRecord[] }>('appBridge.todos.search("写提纲")')).data[0];
  await page.locator('[data-tour="todo"]').click();
  await page.evaluate(`appBridge.todos.create({ content: '写提纲' })`);
  const edges = page.locator('[data-focus-edge]');
  const cardIn = (key: string) => page.locator(`[data-todo-quadrant="${key}"]`).getByText('写提纲');

  await pickUp(program, cardIn('not_urgent_not_important'), edges);
  await dropOn(program, page.locator('[data-todo-quadrant="not_urgent_important"]'));
  await cardIn('not_urgent_important').waitFor();
  expect(await stored()).toMatchObject({ is_important: 1, is_urgent: 0 });

  await pickUp(program, cardIn('not_urgent_important'), edges);
  await dropOn(program, edges.first());
  await page.getByRole('heading', { name: '写提纲' }).waitFor();
  // 00:00 does not match: the clock must have run before the pause, as focus time above zero is
  // expected after it.
  await page.getByText(/00:0[1-9] 本次进行中/).waitFor();

  const companion = await waitFor('the companion', () =>
    page
      .context()
      .pages()
      .find((candidate) => candidate.url().includes('type=focus')),
  );
  await page.evaluate('appBridge.window.minimize()');
  await expect.poll(() => companion.evaluate('appBridge.window.isVisible()')).toBe(true);
  // Matches the button only while it is enabled.
  const click = async (name: string) => {
    const { x, y } = await middleOf(companion.getByRole('button', { name, disabled: false }));
    await xdotool('mousemove', x, y, 'click', 1);
  };
  await click('暂停');
  await expect.poll(async () => (await stored())?.focus_time_seconds).toBeGreaterThan(0);
  await companion.getByRole('button', { name: '继续专注' }).waitFor();
  await xdotool('mousemove_relative', '--', -100, 0, 'sleep', 0.5); // two quick clicks would bring the main window back
  await click('继续专注');
  await expect.poll(() => page.getByText('本次进行中').count()).toBe(1);
});
