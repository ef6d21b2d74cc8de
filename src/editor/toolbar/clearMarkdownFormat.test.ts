/*
 * Tests that marks and line prefixes vanish from Markdown, while the same signs stay where they
 * mark nothing, as in products, addresses, formulas and the boxes of tasks.
 */
import { expect, it } from 'vitest';
import { clearMarkdownFormat } from './clearMarkdownFormat';

// At most one number leaves a line, so "3. 10. 2026" keeps "10. 2026".
it.each([
  ['**粗** *斜* ~~删~~ `码` ==亮== ++线++', '粗 斜 删 码 亮 线'],
  ['## 标题\n> 引用\n>引用\n* 星\n- 点\n12. 数', '标题\n引用\n引用\n星\n点\n数'],
  ['> - **a**\n> ## b', 'a\nb'],
  ['#标签 a > b - c 1. d', '#标签 a > b - c 1. d'],
  ['3. 10. 2026', '10. 2026'],
  ['C++ 程序 50*40*30 毫米，2**3**4，a==b，i++', 'C++ 程序 50*40*30 毫米，2**3**4，a==b，i++'],
  ['***粗斜*** 字**重 `a*b*`点**字 *a **b** c*', '粗斜 字重 a*b*点字 a b c'],
  [
    '**[官*网*](https://a.b/*c*)** https://a.b/~~c~~ $a*b*c$',
    '[官网](https://a.b/*c*) https://a.b/~~c~~ $a*b*c$',
  ],
  ['- 甲\n  - **乙**\n  - [x] 丙', '甲\n乙\n  - [x] 丙'],
  ['- [x] 甲\n- 乙', '- [x] 甲\n\n乙'],
])('makes %j plain', (markdown, plain) => {
  expect(clearMarkdownFormat(markdown)).toBe(plain);
});
