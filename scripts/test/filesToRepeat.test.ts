/*
 * Gives filesToRepeat made-up output of failed runs, and compares its list of forgiven files with
 * the disk.
 */
import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { inProject } from '../paths.mjs';
import { FORGIVEN, filesToRepeat } from './filesToRepeat.mjs';

const failed = (...files: string[]) =>
  files.map((file) => ` FAIL  tests/${file}.test.ts > a case\n`).join('');
/**
 * Without this summary a run counts as stopped, and nothing is repeated.
 */
const END = ' Test Files  1 failed | 64 passed (65)\n';

// All three files in the second case are forgiven, so only the limit of two turns them down.
it.each([
  ['two cases of one file', failed('x11/windows', 'x11/windows') + END, ['tests/x11/windows.test.ts']],
  ['three files', failed('x11/windows', 'x11/dragging', 'x11/displays') + END, []],
  ['a test that moves no pointer', failed('x11/windows', 'database/killed') + END, []],
  ['an error outside the tests', `${failed('x11/windows')}⎯⎯ Unhandled Errors ⎯⎯\n${END}`, []],
  ['a run that was stopped', failed('x11/windows'), []],
])('chooses what to repeat after %s', (_, output, files) => {
  expect(filesToRepeat(output)).toEqual(files);
});

it('names files that are there', () => {
  // A renamed test would otherwise lose its second try unnoticed.
  expect([...FORGIVEN].filter((file) => !existsSync(inProject(file)))).toEqual([]);
});
