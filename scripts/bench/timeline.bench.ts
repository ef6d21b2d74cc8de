/*
 * Compares how the open timeline takes in one changed note with the first opening of the whole
 * timeline, in the same window. The reload before each first opening is not measured. Both
 * measurements leave the timeline open, which the next change relies on.
 */
import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const NOTES = 10_000;

compare(`The timeline of ${NOTES} notes after one has changed`, {
  unit: 'µs',
  rounds: 5,
  prepare: async () => {
    const { page } = await startProgram({
      userDataFolder: await makeNoteFolder(NOTES, undefined, { hoursApart: 3 }),
    });
    const measure = await watchMainThread(page);
    const bubbles = page.locator('[data-timeline-bubble]');
    const reload = async () => {
      await page.locator('[data-tour="notes"]').click();
      // The wait is set up before the reload, since a load event that came first would be missed.
      await Promise.all([page.waitForEvent('load'), page.evaluate('location.reload()')]);
      await page
        .locator('aside')
        .getByText(/^笔记 \d+$/)
        .first()
        .waitFor();
    };
    const open = async () => {
      await page.locator('[data-tour="timeline"]').click();
      await bubbles.first().waitFor();
    };
    // Counts up over all rounds: the first change goes to note 5001 and the second to 5002, each
    // with a text that no earlier round has put on the screen.
    let changes = 0;
    const change = async () => {
      const content = `第 ${++changes} 次修改`;
      await page.evaluate(`appBridge.notes.update(${NOTES / 2 + changes}, { content: '${content}' })`);
      await bubbles.last().getByText(content).waitFor();
    };
    await open();
    return {
      program: { name: 'the new feed', measure: () => measure(change) },
      baseline: { name: 'the first feed', measure: () => reload().then(() => measure(open)) },
    };
  },
});
