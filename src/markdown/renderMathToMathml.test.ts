// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { renderMathToMathml } from './renderMathToMathml';

const render = (latex: string) => {
  const page = document.createElement('div');
  page.innerHTML = renderMathToMathml(latex, true);
  return page;
};

it.each([
  // It must not hold for the others.
  [String.raw`\gdef\overset#1#2{}b`, 'mi', 'b'],
  [String.raw`\overset{\frown}{AB}`, 'mover > :nth-child(2)', '⌢'],
  [String.raw`\stackrel{\frown}{AB}`, 'mover > mpadded', 'AB'],
  [String.raw`\underset{x}{\operatorname{min}} f`, 'munder > :nth-child(2)', 'x'],
  [String.raw`\overrightarrow{AB}`, 'mover > :nth-child(2)', '\u20d7'],
  [String.raw`a \\ b`, 'semantics > :nth-child(2)', 'b'],
  [String.raw`a \pmod b`, 'semantics > mrow', 'a(modb)'],
  [String.raw`x^{a \\ b}`, 'msup > :nth-child(2)', 'ab'],
  [String.raw`\frac{a  &`, '.math-error', String.raw`\frac{a  &`],
  ['x^', '.math-error', 'x^'],
])('draws %s', (latex, part, text) => {
  expect(render(latex).querySelector(part)?.textContent).toBe(text);
});

it.each([
  String.raw`\href{own:}{x}\url{own:}`,
  String.raw`\includegraphics{own.png}`,
  String.raw`\class{own}{x}`,
  String.raw`\id{own}{x}`,
  String.raw`\label{own}\tag{1}x`,
  String.raw`\style{color: own}{x}`,
  String.raw`\data{own=own}{x}`,
  String.raw`\textcolor{red" class="own}{x}`,
])('gives no element what %s asks for', (latex) => {
  const attributes = [...render(latex).querySelectorAll('*')].flatMap((element) => [...element.attributes]);
  expect(attributes.filter(({ name, value }) => `${name} ${value}`.includes('own'))).toEqual([]);
});
