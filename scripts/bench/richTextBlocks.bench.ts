/*
 * Times opening a rich text and saving it, with 2000 blocks against 200. Each side starts its own
 * program on a folder of two long notes and gets both jobs back, of which the comparison picks one
 * by its key. Opening counts the main thread's busy time, while writing counts the time that
 * passes in the page.
 */
import { startProgram } from '../../tests/support/program';
import { RICH_TEXT } from '../../tests/support/screens/editors';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const MANY = 2000;
const FEW = 200;

/** Four blocks. */
const section = (number: number) =>
  `## Section ${number}\n\nWe discussed the [plan](https://example.org) for the **editor**. 会议记录：下周完成设计。\n\n` +
  `- first thing to do\n- 第二件事\n\n> Quote ${number}\n\n`;

for (const [title, work] of [
  ['Opening', 'open'],
  ['Writing', 'write'],
] as const) {
  compare(`${title} a rich text of ${MANY} blocks, against one of ${FEW}`, {
    unit: 'µs',
    rounds: 3,
    prepare: async () => ({
      program: { name: `${MANY} blocks`, measure: (await startWithBlocks(MANY))[work] },
      baseline: { name: `${FEW} blocks`, measure: (await startWithBlocks(FEW))[work] },
    }),
  });
}

async function startWithBlocks(count: number) {
  // The count has to be a multiple of four: 2000 blocks make 500 sections.
  const text = Array.from({ length: count / 4 }, (_, number) => section(number)).join('');
  const { page } = await startProgram({ userDataFolder: await makeNoteFolder(2, text) });
  const measure = await watchMainThread(page);
  let shown = 0;
  const showOtherNote = async () => {
    shown = 1 - shown;
    await page.getByText(`笔记 ${shown}`, { exact: true }).first().click();
    // Apart from their titles the two notes differ only in this paragraph, so it alone shows that
    // the other one has arrived.
    await page.locator(`${RICH_TEXT} > p:first-child`, { hasText: `第 ${shown} 篇` }).waitFor();
  };
  await showOtherNote();

  let round = 0;
  return {
    open: () => measure(showOtherNote),
    // A new colour changes every block, so that none keeps its bytes. The whole save is timed.
    write: async () => {
      round += 1;
      // The round is the last digit of the colour, #000001 in the first, so it must stay below
      // ten. The clock starts after the change, which leaves only the save in the figure.
      const milliseconds = await page.evaluate(`(async () => {
        document.querySelector('${RICH_TEXT}').editor.chain().selectAll().setTextColor('#00000${round}').run();
        const start = performance.now();
        await __flushEditorSaves();
        return performance.now() - start;
      })()`);
      return Number(milliseconds) * 1000;
    },
  };
}
