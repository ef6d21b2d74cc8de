import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { inProject, projectFolder } from '../paths.mjs';
import { bundleMcpPackage } from './mcpPackage.mjs';
import { core, ignoreLostOutput } from './parts.mjs';
import { readWidgetRuntimeFiles } from './widgetRuntime.mjs';

/** The program and its threads: what Node.js starts, by the name of the built file. */
const nodeEntries = {
  main: './core/main/index.ts',
  'desktop-thread': './core/shell/thread/index.ts',
  'windows-listener': './core/shell/thread/win32/listener/index.ts',
  'embedding-worker': './core/services/memory/models/embeddingWorker.ts',
  'speech-worker': './core/services/stt/offlineWorker.ts',
  'clip-worker': './core/services/clipper/page/clipWorker.ts',
  'convert-worker': './core/services/documents/convertWorker.ts',
  'plugin-worker': './core/services/plugins/worker/index.ts',
  'quick-check': './core/dao/database/quickCheckWorker.ts',
  'copy-database': './core/dao/database/copyProcess.ts',
  'repair-database': './core/dao/database/repairCommand.ts',
};

/** What runs in every page and in every frame inside one, and in every widget, as classic scripts. */
const pageEntries = {
  bridge: './core/shell/page/index.ts',
  'frame-guard': './core/shell/page/frame.ts',
  'widget-runtime/sdk': './core/services/widgets/runtime/sdk/index.ts',
};

/** @type {import('esbuild').BuildOptions & { write: false }} */
const shared = {
  absWorkingDir: projectFolder,
  outdir: core.output,
  bundle: true,
  write: false,
  sourcemap: 'linked',
  logLevel: 'warning',
};

/**
 * The package is some three hundred files, and Node.js would read them all before the first window.
 *
 * @type {import('esbuild').Plugin}
 */
const bundleDateFunctions = {
  name: 'bundle-date-functions',
  setup(bundler) {
    const entry = { path: fileURLToPath(import.meta.resolve('date-fns')), sideEffects: false };
    bundler.onResolve({ filter: /^date-fns$/ }, () => entry);
  },
};

export async function buildCore() {
  const [mcpPackage, ...results] = await Promise.all([
    bundleMcpPackage(),
    build({
      ...shared,
      entryPoints: nodeEntries,
      platform: 'node',
      target: 'node20',
      format: 'esm',
      packages: 'external',
      banner: { js: ignoreLostOutput },
      plugins: [bundleDateFunctions],
    }),
    build({
      ...shared,
      entryPoints: pageEntries,
      platform: 'browser',
      target: 'chrome120',
      format: 'iife',
      minify: true,
      sourcemap: false,
    }),
  ]);

  for (const file of results.flatMap((result) => result.outputFiles)) replaceFile(file.path, file.contents);
  for (const file of mcpPackage) replaceFile(file.path, file.contents);
  for (const { name, contents } of readWidgetRuntimeFiles())
    replaceFile(path.join(core.output, name), contents);
  copySkillTexts();
}

/** The assistant reads them from beside the built core. */
function copySkillTexts() {
  const source = inProject('core/services/aichat/skills');
  for (const name of readdirSync(source, { recursive: true, encoding: 'utf8' })) {
    if (!name.endsWith('.md')) continue;
    replaceFile(path.join(core.output, 'skills', name), readFileSync(path.join(source, name)));
  }
}

/**
 * Whoever starts the program at this moment finds the old file or the new one, never a part.
 *
 * @param {string} file
 * @param {Uint8Array} contents
 */
function replaceFile(file, contents) {
  const fresh = `${file}.fresh`;
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(fresh, contents);
  renameSync(fresh, file);
}
