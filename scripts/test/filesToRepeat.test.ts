import { expect, it } from 'vitest';
import { filesToRepeat } from './filesToRepeat.mjs';

const failed = (...files: string[]) =>
  files.map((file) => ` FAIL  tests/${file}.test.ts > a case\n`).join('');
const END = ' Test Files  1 failed | 64 passed (65)\n';

it.each([
  ['two cases of one file', failed('x11/a', 'x11/a') + END, ['tests/x11/a.test.ts']],
  ['three files', failed('x11/a', 'x11/b', 'x11/c') + END, []],
  ['a test of the database', failed('x11/a', 'database/killed') + END, []],
  ['an error outside the tests', `${failed('x11/a')}⎯⎯ Unhandled Errors ⎯⎯\n${END}`, []],
  ['a run that was stopped', failed('x11/a'), []],
])('chooses what to repeat after %s', (_, output, files) => {
  expect(filesToRepeat(output)).toEqual(files);
});
