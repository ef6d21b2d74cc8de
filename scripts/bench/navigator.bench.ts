/*
 * Times a search in the navigator of a long note against the same search in a note a tenth as
 * long. Each side has its own program, folder and page, and both stay open while the rounds
 * alternate between them.
 */
import { startProgram } from '../../tests/support/program';
import { RICH_TEXT } from '../../tests/support/screens/editors';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const SEARCH_FIELD = '搜索大纲';

const section = (number: number) =>
  `## Section ${number}\n\n${'We discussed the plan for the **editor**. 会议记录：下周完成设计。'.repeat(3)}\n\n` +
  '- first thing to do\n- 第二件事\n\n';

async function openNote(kilobytes: number) {
  // Three and a half sections make up a kilobyte, so 200 KB are 700 sections and 20 KB are 70.
  const text = Array.from({ length: kilobytes * 3.5 }, (_, number) => section(number)).join('');
  const { page } = await startProgram({ userDataFolder: await makeNoteFolder(1, text) });
  await page.getByRole('listitem').click();
  await page.locator(RICH_TEXT).waitFor();
  return { page, measure: await watchMainThread(page) };
}

compare("The navigator's search in a note of 200 KB", {
  unit: 'µs',
  rounds: 5,
  prepare: async () => {
    const prepareSide = async (kilobytes: number) => {
      const { page, measure } = await openNote(kilobytes);
      await page.keyboard.press('Control+f');
      const field = page.getByPlaceholder(SEARCH_FIELD);
      // The word arrives in one piece, and the pause is part of the measured work, so a delayed
      // search still counts.
      const search = async () => {
        await page.keyboard.insertText('plan');
        await page.waitForTimeout(500);
      };
      return {
        name: `${kilobytes} KB`,
        // Clearing happens before measuring and has time to settle. fill also focuses the field,
        // which insertText needs.
        measure: async () => {
          await field.fill('');
          await page.waitForTimeout(500);
          return measure(search);
        },
      };
    };
    return { program: await prepareSide(200), baseline: await prepareSide(20) };
  },
});
