/*
 * Measures how long the main thread is busy for one frame while a control of the appearance
 * settings is dragged, with 10,000 notes and with 150. Each entry of `DRAGS` becomes a comparison
 * of its own. `prepareDrag` starts a separate program for each side, brings the controls into view
 * and returns the function that is measured. That function performs a whole drag and divides its
 * time by `FRAMES`, so each drag has to make exactly that many changes.
 */
import type { Locator } from 'playwright-core';
import { startProgram } from '../../tests/support/program';
import { openSettingsTab } from '../../tests/support/screens/settings';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const FRAMES = 20;

type Drag = (panel: Locator, round: number) => Promise<void>;

const DRAGS: Readonly<Record<string, Drag>> = {
  slider: async (panel) => {
    const { mouse } = panel.page();
    const box = await panel.locator('.MuiSlider-root').boundingBox();
    if (!box) throw new Error('The slider is not shown');
    // One pixel inside the left edge, so that the press hits the slider. Each round starts here
    // again, wherever the last one ended.
    await mouse.move(box.x + 1, box.y + box.height / 2);
    await mouse.down();
    // Playwright splits the way into `FRAMES` moves, the number that the time is divided by.
    await mouse.move(box.x + box.width, box.y + box.height / 2, { steps: FRAMES });
    await mouse.up();
  },
  // The picker itself is the browser's own window, so the page is handed what it would send.
  'colour picker': async (panel, round) => {
    for (let frame = 0; frame < FRAMES; frame++) {
      // Round 1 at frame 5 gives `#4145c0`. Starting at 40 keeps both parts at two digits, and no
      // colour comes twice within a round.
      await panel.getByLabel('自定义主题颜色').fill(`#${40 + round}${40 + frame}c0`);
      // Without this wait several colours could fall into one frame and be drawn only once.
      await panel.page().evaluate('new Promise(requestAnimationFrame)');
    }
  },
};

for (const [control, drag] of Object.entries(DRAGS)) {
  compare(`A frame of the dragged ${control} with 10,000 notes`, {
    unit: 'µs',
    rounds: 3,
    prepare: async () => ({
      program: { name: '10,000 notes', measure: await prepareDrag(10_000, drag) },
      baseline: { name: '150 notes', measure: await prepareDrag(150, drag) },
    }),
  });
}

async function prepareDrag(notes: number, drag: Drag): Promise<() => Promise<number>> {
  const env = { LANGUAGE: 'zh_CN', LANG: 'zh_CN.UTF-8' };
  const { page } = await startProgram({ userDataFolder: await makeNoteFolder(notes), env });
  await page.getByRole('listitem').first().waitFor();
  const panel = await openSettingsTab(page, '外观');
  await panel.getByRole('button', { name: '材质纹理' }).click();
  await panel.getByRole('slider').scrollIntoViewIfNeeded();
  const measure = await watchMainThread(page);
  let round = 0;
  return async () => (await measure(() => drag(panel, round++))) / FRAMES;
}
