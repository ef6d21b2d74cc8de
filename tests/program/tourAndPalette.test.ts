/*
 * Walks through the first-run tour by keyboard, checks that it is remembered as seen, and calls it
 * up again by an event. It then makes a note with the command palette and checks that the editor
 * gets the focus and caret back when the palette closes.
 */
import { expect, it } from 'vitest';
import { startProgram } from '../support/program';
import { RICH_TEXT } from '../support/screens/editors';

it('a new user is shown around once, and writes a first note through the palette', async () => {
  const { page } = await startProgram({ withTour: true });
  const card = (name: string) => page.getByRole('dialog', { name });
  await card('你好，欢迎来到 Zezar').waitFor();
  // Going back from the first card must change nothing, so that Enter still leads to the card
  // about notes.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Enter');
  const beside = await card('先把灵感记下来').boundingBox();
  const button = await page.locator('[data-tour="notes"]').boundingBox();
  // The card stands 40 pixels right of the button: one at 10 that is 50 wide puts it at 100.
  // Without a button box NaN makes the check fail.
  expect(beside?.x).toBeCloseTo(button ? button.x + button.width + 40 : Number.NaN, 0);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await page.evaluate(`localStorage.getItem('Zezar-prefs')`)).toContain('"onboardingSeen":true');

  await page.evaluate(`dispatchEvent(new Event('zezar:show-onboarding'))`);
  await card('你好，欢迎来到 Zezar').waitFor();
  for (let step = 0; step < 10; step++) await page.keyboard.press('ArrowRight');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  const runCommand = async (query: string, key: string) => {
    await page.keyboard.press('Control+Shift+P');
    // Letters typed before the search field has the focus would go elsewhere.
    await page.locator('[aria-label="搜索命令"]:focus').waitFor();
    await page.keyboard.type(query);
    await page.keyboard.press(key);
    await card('命令面板').waitFor({ state: 'detached' });
  };
  // With the editor loaded, a new note is there before the palette has closed.
  await page.getByRole('listitem').first().click();
  await page.locator(RICH_TEXT).waitFor();
  await runCommand('markdown', 'Enter');
  await page.locator(`${RICH_TEXT}:focus`).waitFor();
  await page.keyboard.type('first ');
  // The caret is back where it was, also for a key that comes the moment the focus does.
  await page.evaluate(`document.querySelector('${RICH_TEXT}').addEventListener('focus', () =>
    queueMicrotask(() => document.execCommand('insertText', false, 'w')), { once: true })`);
  await runCommand('nothing', 'Escape');
  // 'first ' + 'w' from the focus listener + 'ords' must read 'first words'.
  await page.keyboard.type('ords');
  await expect.poll(() => page.locator(RICH_TEXT).innerText()).toMatch(/^first words\s*$/);
});
