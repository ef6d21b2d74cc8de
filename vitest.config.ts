import { defineConfig } from 'vitest/config';
import { settleEnvironment } from './tests/support/environment.mjs';

settleEnvironment();

/** These put shell scripts in the place of the system's programs. */
const notOnWindows = [
  'core/shell/desktop/dialogs/SystemDialogs.test.ts',
  'core/shell/desktop/SystemHandover.test.ts',
];

/** The tests that stand beside the code. Those of components (`.test.tsx`) find a document. */
export default defineConfig({
  test: {
    silent: 'passed-only',
    // Against hanging only: a busy computer must not make a test fail.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'modules',
          include: ['{common,core,scripts,src}/**/*.test.ts'],
          exclude: ['**/node_modules/**', ...(process.platform === 'win32' ? notOnWindows : [])],
        },
      },
      {
        extends: true,
        test: {
          name: 'components',
          include: ['src/**/*.test.tsx'],
          environment: 'jsdom',
          setupFiles: 'tests/support/setUpComponents.ts',
        },
      },
    ],
  },
});
