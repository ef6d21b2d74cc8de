/*
 * Checks that patches insert their text literally, match lines despite different indentation, and
 * are refused when the place is missing or ambiguous.
 */
import { expect, it } from 'vitest';
import { applyPatches } from './applyPatches';

const CODE = 'if (x) {\n    one();\n    two();\n}\n  aaa\n    one();\nend';

it.each([
  ['two()', '$& $1', CODE.replace('two()', () => '$& $1')],
  ['\n\none();\n\ttwo();  \n\n', '$&', 'if (x) {\n$&\n}\n  aaa\n    one();\nend'],
])('replaces %j', (search, replace, patched) => {
  expect(applyPatches(CODE, [{ search, replace }])).toBe(patched);
});

// Overlaps count, so "aa" occurs twice in "aaa"; the tabbed line fits two places once indentation
// is ignored.
it.each([
  ['\n \n', '为空'],
  ['aa', '在原代码中出现了 2 次，请多包含几行使它唯一'],
  ['\tone();', '在原代码中出现了多次，请多包含几行使它唯一'],
  ['end\nmore', '在原代码中找不到（必须与原代码逐行一致）：end'],
])('refuses %j, in the code that the patch before has left', (search, reason) => {
  const patches = [
    { search: 'end', replace: 'fin' },
    { search, replace: '' },
  ];
  expect(() => applyPatches(CODE, patches)).toThrow(`第 2 处修改的 search ${reason}`);
});
