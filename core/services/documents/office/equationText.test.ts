/*
 * Passes whole field instructions to `equationText` and compares the entire line that comes back,
 * so blanks, brackets and the order of word and reading count.
 */
import { expect, it } from 'vitest';
import { equationText } from './equationText';

it.each([
  ['eq \\o\\ac(○,3)', '③'],
  ['eq \\o\\ac(□,密)', '（密）'],
  [' EQ 2\\f(1,2)', '2 1/2'],
  ['eq \\f(-b±\\r(b\\s\\up6(2)-4ac),2a)', '(-b±√(b^2-4ac))/(2a)'],
  ['eq \\r(3,f(x,y)\\,1)', '∛(f(x,y),1)'],
  ['eq \\b\\lc\\{\\rc\\ (\\a\\vs4\\al\\co1(x+y=1,x-y=2))', '{x+y=1; x-y=2'],
  ['eq \\* jc2 \\* "Font:宋体" \\* hps10 \\o\\ad(\\s\\up 9(hàn),汉)', '汉（hàn）'],
])('reads %s', (instruction, text) => {
  expect(equationText(instruction)).toBe(text);
});
