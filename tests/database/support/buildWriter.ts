/*
 * Prepares a temporary folder in which plain Node can run the writer script, and bundles the
 * script into it with esbuild. The folder is handed to `cleanUpOnce` as soon as it exists, so a
 * failing build leaves it registered too.
 */
import { mkdtempSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { build } from 'esbuild';
import { inProject } from '../../../scripts/paths.mjs';
import { cleanUpOnce, removeFolder } from '../../support/cleanUp';

/** Bundles the script of `WriterProcess` and answers its path. */
export async function buildWriter(): Promise<string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-writer-'));
  cleanUpOnce(() => removeFolder(folder));
  // Packages stay outside the bundle, so Node looks for them in a `node_modules` folder beside or
  // above the script.
  symlinkSync(inProject('node_modules'), path.join(folder, 'node_modules'), 'junction');
  // Without this, Node may take a `.js` file for CommonJS, where the writer's imports and
  // top-level `await` fail.
  writeFileSync(path.join(folder, 'package.json'), '{ "type": "module" }');
  const outfile = path.join(folder, 'writer.js');
  await build({
    absWorkingDir: inProject(),
    entryPoints: ['./tests/database/support/writer.ts'],
    outfile,
    bundle: true,
    platform: 'node',
    target: 'node20',
    format: 'esm',
    packages: 'external',
  });
  return outfile;
}
