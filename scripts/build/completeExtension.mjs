import { copyFileSync, mkdirSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import { buildSync } from 'esbuild';
import { inProject } from '../paths.mjs';

const folder = inProject('extensions/chrome-clipper/vendor');
const articles = inProject('core/services/clipper/page');
const shared = ['common/html', 'common/markdown'].map((name) => inProject(name));

/** The browser extension finds articles with the same code as the core, and can load only its own files. */
export function completeExtension() {
  const library = inProject('node_modules/@mozilla/readability/Readability.js');
  refresh('Readability.js', [library], (copy) => copyFileSync(library, copy));
  const sources = [articles, ...shared].flatMap((from) =>
    readdirSync(from).map((name) => path.join(from, name)),
  );
  refresh('extractArticle.js', sources, (outfile) =>
    buildSync({
      entryPoints: [path.join(articles, 'inBrowser.ts')],
      outfile,
      bundle: true,
      format: 'iife',
      globalName: 'articles',
    }),
  );
}

/**
 * @param {string} name
 * @param {readonly string[]} sources
 * @param {(copy: string) => unknown} make
 */
function refresh(name, sources, make) {
  const copy = path.join(folder, name);
  const madeAt = statSync(copy, { throwIfNoEntry: false })?.ctimeMs ?? 0;
  if (sources.every((source) => madeAt > statSync(source).ctimeMs)) return;
  mkdirSync(folder, { recursive: true });
  make(copy);
}
