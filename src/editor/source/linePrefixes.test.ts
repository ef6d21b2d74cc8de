/*
 * Checks how switchPrefix sets, swaps and removes block marks over several lines, with nothing
 * passed for the lines around them.
 */
import { expect, it } from 'vitest';
import { switchPrefix } from './linePrefixes';

// In the third row the words of 甲 move from column 2 to 3, so what belongs to it is indented by
// three. 丙 counts on from 甲 as 2, past the nested items.
it.each([
  ['- [ ] ', '- 甲\n  - 乙\n- 丙', '- [ ] 甲\n  - [ ] 乙\n- [ ] 丙'],
  ['- ', '- 甲\n  - 乙\n- 丙', '甲\n乙\n丙'],
  ['1. ', '- 甲\n  还有\n  - 乙\n  - 丁\n- 丙', '1. 甲\n   还有\n   1. 乙\n   2. 丁\n2. 丙'],
  ['- ', '1. 甲\n   1. 乙\n\n      ![图](a.png)\n2. 丙', '- 甲\n  - 乙\n\n    ![图](a.png)\n- 丙'],
  [
    '- [ ] ',
    '- [x] 牛奶\n- [ ] [票](app://todo/1)\n\n新行',
    '- [x] 牛奶\n- [ ] [票](app://todo/1)\n\n- [ ] 新行',
  ],
  ['- [ ] ', '- [x] 牛奶\n- [ ] 面包', '牛奶\n面包'],
  ['1. ', '甲\n- [x] 乙\n丙', '1. 甲\n- [x] 乙\n2. 丙'],
  ['- ', '- [x] 甲\n- [ ] 乙', '- 甲\n- 乙'],
  ['', '甲\n- [x] 乙', '甲\n乙'],
  ['## ', '甲\n- [x] 乙\n  - 丙', '## 甲\n- [x] 乙\n## 丙'],
  ['> ', '- [x] 甲\n  - 乙\n\n丙', '> - [x] 甲\n>   - 乙\n>\n> 丙'],
  ['> ', '> 甲\n>\n> 乙', '甲\n\n乙'],
  ['', '> 甲\n>\n> 乙', '甲\n\n乙'],
  ['- ', '> 甲\n>\n> 乙', '> - 甲\n>\n> - 乙'],
  ['- ', '甲\n| 乙 |\n```\n丙\n```', '- 甲\n| 乙 |\n```\n丙\n```'],
])('with %j makes of %j', (prefix, source, expected) => {
  expect(switchPrefix(source, prefix)).toBe(expected);
});
