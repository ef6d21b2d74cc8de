import { copyFileSync, mkdirSync, statSync } from 'node:fs';
import path from 'node:path';
import { buildSync } from 'esbuild';
import { inProject } from '../paths.mjs';

const folder = inProject('extensions/chrome-clipper/vendor');

/** The browser extension finds articles with the same code as the core, and can load only its own files. */
export function completeExtension() {
  refresh('Readability.js', 'node_modules/@mozilla/readability/Readability.js', copyFileSync);
  refresh('extractArticle.js', 'core/services/clipper/page/extractArticle.ts', (source, outfile) =>
    buildSync({ entryPoints: [source], outfile, format: 'iife', globalName: 'articles' }),
  );
}

/**
 * @param {string} name
 * @param {string} source
 * @param {(source: string, copy: string) => unknown} make
 */
function refresh(name, source, make) {
  const copy = path.join(folder, name);
  const madeAt = statSync(copy, { throwIfNoEntry: false })?.ctimeMs ?? 0;
  if (madeAt > statSync(inProject(source)).ctimeMs) return;
  mkdirSync(folder, { recursive: true });
  make(inProject(source), copy);
}
