/*
 * Sets up two Vitest projects that run from the repository root and share a timeout of thirty
 * minutes; only `texts` gets a jsdom page and the component setup.
 */
import path from 'node:path';
import { defineConfig } from 'vitest/config';

const root = path.resolve(import.meta.dirname, '../../..');
const here = 'scripts/compare/inside';

export default defineConfig({
  root,
  test: {
    testTimeout: 1_800_000,
    projects: [
      { extends: true, test: { name: 'documents', include: [`${here}/readDocuments.mjs`] } },
      {
        extends: true,
        test: {
          name: 'texts',
          include: [`${here}/readTexts.mjs`],
          environment: 'jsdom',
          setupFiles: 'tests/support/setUpComponents.ts',
        },
      },
    ],
  },
});
