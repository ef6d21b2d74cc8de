import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { startProgram } from '../support/program';
import { openView } from '../support/screens/views';
import { waitForBridge } from '../support/waitForBridge';

const VIEWS = ['profile', 'todo', 'calendar', 'timeline', 'plugins', 'settings', 'notes'];

/** The first row in sight, with its place. */
const firstRow = (page: Page) =>
  page.evaluate(`{
    const list = document.querySelector('aside [role=list]');
    const top = list.parentElement.getBoundingClientRect().top;
    const row = [...list.querySelectorAll('[role=listitem]')].find((row) => row.getBoundingClientRect().bottom > top);
    row.textContent + Math.round(row.getBoundingClientRect().top);
  }`);

/** Looks at each picture of the window from now on. */
const watchForEmptiness = (page: Page) =>
  page.evaluate(`{
    window.wasEmpty = false;
    const look = () => {
      window.wasEmpty ||= ['', '加载中...'].includes(document.querySelector('main').innerText.trim());
      requestAnimationFrame(look);
    };
    look();
  }`);

it('goes from one whole view to the next, and back to where a list was left', async () => {
  const { page, stop } = await startProgram();
  await waitForBridge(page);
  await page.evaluate(`(async () => {
    for (let n = 10; n < 70; n++) {
      await appBridge.notes.create({ title: 'Note ' + n, content: 'text' });
      await appBridge.todos.create({ content: 'Todo ' + n, tags: n % 3 ? [] : ['tag'] });
    }
  })()`);
  // The main area is empty for a moment at the start. The watch begins only after that, or
  // wasEmpty would be true before the first change of view.
  await expect.poll(() => page.locator('main').innerText()).not.toBe('');
  const widget = await page.evaluate(
    `appBridge.widgets.storeInstall('habits').then(({ data }) => 'widget:' + data.widget.id)`,
  );
  await page.locator(`[data-tour="${widget}"]`).waitFor();
  await watchForEmptiness(page);
  for (const view of [...VIEWS, String(widget)]) await openView(page, view);
  expect(await page.evaluate('window.wasEmpty')).toBe(false);

  const places: unknown[] = [];
  // The first two rounds scroll each list and note its place, the last two only come back and
  // look.
  for (const view of ['notes', 'todo', 'notes', 'todo']) {
    await openView(page, view);
    const list = page.locator('aside [role=list]');
    await list.getByRole('listitem').first().waitFor();
    if (places.length < 2) {
      const top = await firstRow(page);
      await list.hover();
      await page.mouse.wheel(0, 1234);
      // The wheel event returns before the list has moved, so this waits until another row or
      // another position is seen.
      await expect.poll(() => firstRow(page)).not.toBe(top);
      await page.waitForTimeout(500); // The wheel's scrolling glides.
    }
    places.push(await firstRow(page));
  }
  // Text and rounded top edge must both agree, so a list that is off by a pixel or more can fail
  // too.
  expect(places.slice(2)).toEqual(places.slice(0, 2));
  await stop();
});
