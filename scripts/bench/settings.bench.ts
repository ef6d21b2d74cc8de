/*
 * Measures how busy the main thread is from the click on the settings until the first label is
 * there, with a full folder and with one that has neither notes nor pictures. Each side prepares
 * its folder and program once, and returns a function that the rounds call again and again.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

compare('Opening the settings with 10,000 notes and 5,000 pictures', {
  unit: 'µs',
  rounds: 7,
  prepare: async () => ({
    program: { name: 'a full folder', measure: await prepareOpening(10_000, 5000) },
    baseline: { name: 'an empty one', measure: await prepareOpening(0, 0) },
  }),
});

async function prepareOpening(notes: number, pictures: number): Promise<() => Promise<number>> {
  const userDataFolder = await makeNoteFolder(notes);
  const images = path.join(userDataFolder, 'images');
  mkdirSync(images);
  // The files hold three letters and no picture. Their number is what differs here, not their
  // size.
  for (let number = 0; number < pictures; number++) writeFileSync(path.join(images, `${number}.png`), 'png');

  const { page } = await startProgram({ userDataFolder });
  const measure = await watchMainThread(page);
  return async () => {
    // The round before ended in the settings, so each one has to leave them first.
    await page.locator('[data-tour="notes"]').click();
    await page.waitForTimeout(1000); // The notes view comes to rest.
    return measure(async () => {
      await page.locator('[data-tour="settings"]').click();
      await page.locator('[data-setting-label]').first().waitFor();
    });
  };
}
