/*
 * Saves a file in a child process that kills itself at a chosen moment, then checks that the file
 * holds the whole old or the whole new text. The child is bundled once from PROGRAM and started
 * anew for each case, with the file and the moment as its arguments. Both processes work in one
 * temporary folder, which goes at the end.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { build } from 'esbuild';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ExternalFileService } from './ExternalFileService';

const folder = mkdtempSync(path.join(tmpdir(), 'zezar-killed-'));
const program = path.join(folder, 'save.mjs');
const oldText = '旧'.repeat(100_000);
/**
 * Must equal the text that PROGRAM writes. In UTF-8 it has 600,000 bytes, so half of it is as long
 * as the old text: only the content can tell them apart.
 */
const newText = '新'.repeat(200_000);

/** Saves the new text, and is killed in the middle of it. */
const PROGRAM = `
  import fs from 'node:fs';
  import { syncBuiltinESMExports } from 'node:module';
  import { ExternalFileService } from './ExternalFileService';

  const [, , file, moment] = process.argv;
  const { writeFileSync, renameSync } = fs;
  const die = () => process.kill(process.pid, 'SIGKILL');
  if (moment === 'half written') {
    fs.writeFileSync = (target, data) => {
      writeFileSync(target, data.subarray(0, data.length / 2));
      die();
    };
  }
  fs.renameSync = (from, to) => {
    if (moment === 'all written') die();
    renameSync(from, to);
    die();
  };
  syncBuiltinESMExports();

  const service = new ExternalFileService();
  service.allow(file);
  service.write(file, '新'.repeat(200_000));
  process.exit(1);
`;

// Node's own modules stay imports in the bundle, so the service gets the functions that PROGRAM
// has replaced in node:fs.
beforeAll(() =>
  build({
    stdin: { contents: PROGRAM, resolveDir: import.meta.dirname, loader: 'ts' },
    bundle: true,
    platform: 'node',
    format: 'esm',
    outfile: program,
  }),
);
afterAll(() => rmSync(folder, { recursive: true, force: true }));

it.each([
  ['half written', oldText],
  ['all written', oldText],
  ['in its place', newText],
])('a file whose new text is %s when the program is killed is whole', (moment, left) => {
  const file = path.join(folder, `${moment}.txt`);
  writeFileSync(file, oldText);
  const { signal, status, stderr } = spawnSync(process.execPath, [program, file, moment], {
    encoding: 'utf8',
  });
  // Status 1 means that the child reached its last line or threw an error, which stderr would
  // show.
  expect({ killed: signal === 'SIGKILL' || status !== 1, stderr }).toEqual({ killed: true, stderr: '' });
  // Compared outside `expect`, so that a failure doesn't print both long texts.
  expect(readFileSync(file, 'utf8') === left).toBe(true);

  // Whatever the killed save left behind must not hinder the next one.
  const service = new ExternalFileService();
  service.allow(file);
  service.write(file, 'saved after a new start');
  expect(readFileSync(file, 'utf8')).toBe('saved after a new start');
});
