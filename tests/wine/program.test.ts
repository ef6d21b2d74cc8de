/*
 * Runs scripts and the whole program under Wine and judges them by their exit codes. The listener
 * scripts end with 0 when their own tests pass, or with 7 from the handler that heard the event,
 * so that merely coming to an end does not count as success. The program itself is driven through
 * its page, its tray and its key. Output goes along as the message of a failed check.
 */
import { expect, it } from 'vitest';
import { startWindowsProgram } from '../support/wine/program';
import { useWine } from '../support/wine/wine';

const wine = useWine();

it('hears the tray icon and the system-wide keys', async () => {
  const trial = await wine.startScript('tests/wine/support/hearUser.ts');
  expect(await trial.exitCode, trial.output()).toBe(0);
});

it('hears that the session ends, and lets the process exit', async () => {
  const trial = await wine.startScript('tests/wine/support/endSession.ts');
  expect(await trial.exitCode, trial.output()).toBe(7);
});

it('hears of another time zone, and takes it up', async () => {
  const trial = await wine.startScript('tests/wine/support/changeClock.ts');
  expect(await trial.exitCode, trial.output()).toBe(7);
});

it('saves a note, goes on after a second start and quits from its tray', async () => {
  const program = await startWindowsProgram(wine);
  const { page } = program;
  const id = await page.evaluate(`appBridge.notes.create({ title: '窗' }).then(({ data }) => data.id)`);
  // The second start has to end by itself with 0, while the first still answers its page below.
  expect(await program.startAgain().exitCode).toBe(0);
  expect(await page.evaluate(`appBridge.notes.getById(${id}).then(({ data }) => data.title)`)).toBe('窗');

  // The script clicks until the listener's window is gone, so the program's own exit is what to
  // wait for.
  await wine.startScript('tests/wine/support/quitFromTray.ts');
  expect(await program.exitCode, program.output()).toBe(0);
});

it('starts where the libraries of Windows cannot be called, and quits by its key', async () => {
  const program = await startWindowsProgram(wine, { MISSING_PACKAGE: 'koffi' });
  let exitCode: number | null | undefined;
  // Noted when it comes, so that a poll can read it without waiting. It stays undefined as long as
  // the program runs, and the poll goes on.
  void program.exitCode.then((code) => {
    exitCode = code;
  });
  const pressAgain = async () => {
    await program.page.keyboard.press('Control+q').catch(() => {}); // it has gone
    return exitCode;
  };
  // The keys come after the first page.
  await expect.poll(pressAgain, { interval: 1000, timeout: 90_000 }).toBe(0);
  expect(program.output()).toContain('No tray icon and no system-wide keys');
});
