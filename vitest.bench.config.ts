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
    testTimeout: 600_000,
  },
});
