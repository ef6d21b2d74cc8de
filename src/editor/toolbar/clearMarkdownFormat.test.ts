import { expect, it } from 'vitest';
import { clearMarkdownFormat } from './clearMarkdownFormat';

it.each([
  ['**粗** *斜* ~~删~~ `码` ==亮== ++线++', '粗 斜 删 码 亮 线'],
  ['## 标题\n> 引用\n>引用\n* 星\n- 点\n12. 数', '标题\n引用\n引用\n星\n点\n数'],
  ['> - **a**\n> ## b', 'a\nb'],
  ['#标签 a > b - c 1. d', '#标签 a > b - c 1. d'],
  ['3. 10. 2026', '10. 2026'],
])('makes %j plain', (markdown, plain) => {
  expect(clearMarkdownFormat(markdown)).toBe(plain);
});
