import { defineConfig } from 'vitest/config';
import { settleEnvironment } from './tests/support/environment.mjs';

settleEnvironment();

/** Comparisons with a bare baseline. One at a time, or they would measure each other. */
export default defineConfig({
  test: {
    include: ['scripts/bench/*.bench.ts'],
    globalSetup: 'tests/support/buildProgram.ts',
    setupFiles: 'tests/support/setUp.ts',
    fileParallelism: false,
    testTimeout: 900_000,
    hookTimeout: 60_000,
    // The figures are printed past the runner. What the measured code logs shows only with a failure.
    reporters: 'minimal',
    silent: 'passed-only',
  },
});
