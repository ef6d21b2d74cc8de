/*
 * Gives field instructions to the reader of equations and compares the text that comes back. The
 * function passed in puts dollar signs around TeX, so a row without them expects plain words.
 */
import { expect, it } from 'vitest';
import { readEquation } from './equationTex';

it.each([
  ['eq \\o\\ac(○,3)', '③'],
  ['eq \\o\\ac(□,密)', '（密）'],
  [' EQ 2\\f(1,2)', '$2\\frac{1}{2}$'],
  ['eq \\f(-b±\\r(b\\s\\up6(2)-4ac),2a) \\* MERGEFORMAT', '$\\frac{-b±\\sqrt{b^{2}-4ac}}{2a}$'],
  ['eq \\r(3,f(x,y)\\,1)', '$\\sqrt[3]{f(x,y),1}$'],
  [
    'eq \\b\\lc\\{\\rc\\ (\\a\\vs4\\al\\co1(x+y=1,x-y=2))',
    '$\\left\\{\\begin{matrix}x+y=1\\\\x-y=2\\end{matrix}\\right.$',
  ],
  ['eq \\o(AB,\\s\\up6(→))', '$\\overrightarrow{AB}$'],
  ['eq \\o(=,\\s\\up 7(点燃))', '$\\overset{\\text{点燃}}{=}$'],
  ['eq \\o(→,\\s\\up7(高温),\\s\\do5(高压))', '$\\underset{\\text{高压}}{\\overset{\\text{高温}}{→}}$'],
  ['eq \\o\\ad(姓名,　　　　)', '姓名'],
  ['eq \\o(=,/)', '=/'],
  ['eq \\a\\co2(a,b,c,d)', '$\\begin{matrix}a&b\\\\c&d\\end{matrix}$'],
  ['eq \\o\\al(2,5)', '$^{2}_{5}$'],
  ['eq \\* jc2 \\* "Font:宋体" \\* hps10 \\o\\ad(\\s\\up 9(hàn),汉)', '汉（hàn）'],
])('reads %s', (instruction, text) => {
  expect(readEquation(instruction, (tex) => `$${tex}$`)).toBe(text);
});

it('reads a damaged one at once', () => {
  // No bracket follows these 500 options, so they never become a drawing, and the pattern must
  // give up quickly. At about 2000 characters, the `x` lies before the cut at 3000.
  const looks = '\\al '.repeat(500);
  expect(readEquation(`eq \\a${looks}x`, (tex) => tex)).toContain('x');
});
