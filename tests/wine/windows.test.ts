/*
 * Runs the window tests in a Wine with a desktop and takes their exit code as the result.
 */
import { expect, it } from 'vitest';
import { useWine } from '../support/wine/wine';

const wine = useWine({ hasDesktop: true });

it('holds the windows of another process as the program wishes', async () => {
  const tests = await wine.startScript('tests/wine/windows/holdWindows.ts');
  const exitCode = await tests.exitCode;
  expect(exitCode, tests.output()).toBe(0);
});
