import { expect, it } from 'vitest';
import { useWine } from '../support/wine/wine';

const wine = useWine();

it('hears the tray icon and the system-wide keys', async () => {
  const trial = await wine.startScript('tests/wine/support/hearUser.ts');
  expect(await trial.exitCode, trial.output()).toBe(0);
});

it('lets a process exit without a word to the listener', async () => {
  const trial = await wine.startScript('tests/wine/support/leaveListener.ts');
  expect(await trial.exitCode, trial.output()).toBe(7);
});
