import { renameSync, rmSync } from 'node:fs';
import path from 'node:path';
import { build } from 'vite';
import { inProject } from '../paths.mjs';
import { core, pages } from './parts.mjs';

export async function buildPages() {
  // Whoever starts the build, a test runner too: with any other value the pages get the slow development libraries.
  process.env.NODE_ENV = 'production';
  // Built aside, because a running program still serves the old files. What a killed build has left here is written over.
  const fresh = path.join(core.output, 'fresh-pages');
  try {
    await build({
      configFile: inProject('vite.config.ts'),
      logLevel: 'warn',
      build: { outDir: fresh, emptyOutDir: true },
    });
    rmSync(pages.output, { recursive: true, force: true });
    renameSync(fresh, pages.output);
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
}
