/*
 * Begins a piece of long work in a running program and then asks its window to close. A question
 * must appear, vanish when the user chooses to go on, return on further requests, and stay until
 * the work is ended, after which the process exits with 0.
 */
import { expect, it } from 'vitest';
import type { AppBridge } from '../../../common/bridge';
import { startProgram } from '../../support/program';

declare const appBridge: AppBridge;

it('says what quitting waits for, goes on when the user wants that, and quits at the end of the work', async () => {
  const { page, exitCode } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  await page.locator('[data-tour="notes"]').waitFor();
  // The promise of the close is dropped with void, so the evaluation returns without waiting for
  // the quitting that the question holds up.
  const quit = () => page.evaluate(() => void appBridge.window.close());
  const question = page.getByText('还没有完成：创建备份。');
  await page.evaluate(async () => {
    await appBridge.settings.set('close_to_tray', false);
    await appBridge.longWork.begin('a', 'backup');
  });
  await quit();
  await question.waitFor();
  await page.getByRole('button', { name: '继续使用' }).click();
  await question.waitFor({ state: 'hidden' });

  // However often it is asked, before and after the question has come.
  for (const _ of '123') await quit();
  await question.waitFor();
  for (const _ of '123') {
    await quit();
    await page.waitForTimeout(300);
  }
  expect(await question.isVisible()).toBe(true);
  await page.evaluate(() => void appBridge.longWork.end('a', { hasProblem: false }));
  expect(await exitCode).toBe(0);
});
