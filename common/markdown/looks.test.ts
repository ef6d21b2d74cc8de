/*
 * Checks what replaceLooks makes of sample texts: first which plus signs count as underlines, then
 * whether long texts full of half-open marks are finished in reasonable time.
 */
import { expect, it } from 'vitest';
import { replaceLooks } from './looks';

it.each([
  ['用C++写，比C++快', '用C++写，比C++快'],
  ['用C++写，++重点++ 比C++快', '用C++写，[重点] 比C++快'],
  ['Notepad++比VC++快，C++、G++', 'Notepad++比VC++快，C++、G++'],
  ['JSON++好，JSON++快', 'JSON++好，JSON++快'],
  ['++i 和 i++，i++和++i', '++i 和 i++，i++和++i'],
  ['a+++b 等于 a++ + b', 'a+++b 等于 a++ + b'],
  ['HER2（++），ER（+++），PR（++）', 'HER2（++），ER（+++），PR（++）'],
  ['a++词++b++词++', 'a[词]b[词]'],
  ['un++believ++able', 'un[believ]able'],
  ['维生素C++很重要++，维生素++C++也是', '维生素C[很重要]，维生素[C]也是'],
  ['在Windows++上装Docker++，第3++版++', '在Windows[上装Docker]，第3[版]'],
  ['[重点++词](u) ++词++', '[重点++词](u) [词]'],
  ['\\++a++ [[a++b++c]] [x](http://a.cn/x++y++z) http://a.cn/x++y++z', undefined],
])('finds the underlines of %s', (text, underlined = text) => {
  // A row with undefined as its second entry falls back to its input, so nothing in it may change.
  expect(replaceLooks(text, ['underline'], (_name, words) => `[${words}]`)).toBe(underlined);
});

/** Asked anew at each mark, these would take minutes. */
it.each(['C++写', 'a++词', '++', '++写', 'C++写++', '{red}', '@red{', '=={red}', '[[', '](', '](a'])(
  'stays quick on a long text of %s',
  (part) => {
    const text = part.repeat(400_000 / part.length);
    expect(
      replaceLooks(text, ['color', 'shortColor', 'highlight', 'underline'], (_name, words) => words),
    ).toBeTruthy();
    // With no closer in the text the colour would be dropped before any search, so one is put at
    // the end.
    expect(replaceLooks(`${text}{/}`, ['color'], () => 'x')).toBeTruthy();
  },
);
