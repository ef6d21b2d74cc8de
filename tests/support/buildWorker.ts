/*
 * Bundles one entry script with esbuild into a fresh temporary folder, through hooks that build it
 * before the tests and delete it afterwards. The URL is answered at once, before the file exists,
 * so a worker can be started from it only when beforeAll has run.
 */
import { mkdirSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { afterAll, beforeAll } from 'vitest';
import { inProject } from '../../scripts/paths.mjs';

/** Builds a thread's script for the tests of a file: Node.js cannot start its source. */
export function useBuiltWorker(entry: string): URL {
  const folder = path.join(tmpdir(), `zezar-worker-${crypto.randomUUID()}`);
  const outfile = path.join(folder, 'worker.mjs');
  beforeAll(async () => {
    mkdirSync(folder);
    // Packages are left out of the bundle, and Node.js looks for them from the script's own folder
    // upwards, so the project's must be reachable there.
    symlinkSync(inProject('node_modules'), path.join(folder, 'node_modules'), 'junction');
    const entryPoints = [inProject(entry)];
    await build({
      entryPoints,
      outfile,
      bundle: true,
      platform: 'node',
      format: 'esm',
      packages: 'external',
    });
  });
  afterAll(() => rmSync(folder, { recursive: true, force: true }));
  return pathToFileURL(outfile);
}
