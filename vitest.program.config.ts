import { availableParallelism } from 'node:os';
import { configDefaults, defineConfig } from 'vitest/config';
import { canRunWindowsBuilds } from './scripts/prepare/canRunWindowsBuilds.mjs';
import { settleEnvironment } from './tests/support/environment.mjs';

settleEnvironment();

/** The tests of the built program, and of all that needs a browser, a window system or a message bus. */
export default defineConfig({
  test: {
    silent: 'passed-only',
    // Against hanging only: a busy computer must not make a test fail.
    testTimeout: 360_000,
    hookTimeout: 360_000,
    expect: { poll: { timeout: 90_000 } },
    include: ['tests/**/*.test.ts'],
    exclude: [...configDefaults.exclude, ...(canRunWindowsBuilds ? [] : ['tests/wine/**'])],
    globalSetup: 'tests/support/buildProgram.ts',
    setupFiles: 'tests/support/setUp.ts',
    // Each file has a browser and a screen, and needs two processors; more than three get in each other's way.
    maxWorkers: Math.min(3, Math.ceil(availableParallelism() / 2)),
  },
});
