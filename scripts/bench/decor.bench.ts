/*
 * Times a key typed in the middle of a long note, once with all decorations on and once with them
 * off. Both sides share one program and one page, so a measurement can't rely on what the last one
 * left: it sets both settings, reloads the page, opens the note and places the caret again.
 */
import { startProgram } from '../../tests/support/program';
import { RICH_TEXT } from '../../tests/support/screens/editors';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const KEYS = 30;

/** 200 KB. */
const LONG_TEXT = Array.from(
  { length: 700 },
  (_, number) =>
    `## Part ${number}\n\n${'Snow fell on the **old** town all night. 窗外下了一夜的雪。'.repeat(4)}\n\n`,
).join('');

compare('A key in a note of 200 KB with the navigator, a texture and snow', {
  unit: 'µs',
  rounds: 3,
  prepare: async () => {
    const { page } = await startProgram({ userDataFolder: await makeNoteFolder(1, LONG_TEXT) });
    await page.getByRole('listitem').waitFor();
    const measure = await watchMainThread(page);
    const typeInMiddle = async (isAdorned: boolean) => {
      await page.evaluate(`appBridge.settings.set('christmasMode', ${isAdorned})`);
      await page.evaluate(`appBridge.settings.set('backgroundPattern', '${isAdorned ? 'linen' : 'none'}')`);
      await page.evaluate('window.__flushEditorSaves?.()');
      // The timer lets evaluate return before the reload takes its page away, and the wait for the
      // load event is set up first, so that it can't be missed.
      await Promise.all([page.waitForEvent('load'), page.evaluate('setTimeout(() => location.reload())')]);
      await page.getByRole('listitem').first().click();
      // Of the parts 0 to 699 this is the middle one.
      await page.locator(`${RICH_TEXT} h2:text-is("Part 350") + p`).click({ position: { x: 8, y: 8 } });
      if (isAdorned) {
        await page.locator('[data-christmas-layer]').waitFor();
        await page.keyboard.press('Control+f');
        await page.getByRole('dialog').waitFor();
        await page.waitForTimeout(500);
        // The dialog was opened since the first click, so the caret is put back into the paragraph
        // before typing.
        await page.locator(`${RICH_TEXT} h2:text-is("Part 350") + p`).click({ position: { x: 8, y: 8 } });
      }
      await page.waitForTimeout(1000);
      // The result for 30 keys is divided by 30 and so holds for one key.
      return (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 100 }))) / KEYS;
    };
    return {
      program: { name: 'with all three', measure: () => typeInMiddle(true) },
      baseline: { name: 'without them', measure: () => typeInMiddle(false) },
    };
  },
});
