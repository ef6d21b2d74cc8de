/*
 * Sends texts through `prepareMarkdownForEditor` and back through `normalizeEditorMarkdown`, and
 * expects the stored characters to return unchanged. In between, the prepared text is compared
 * with a written expectation, or rendered to see that its structure is still the same. A few cases
 * go only the way back, from text as an editor may hand it over. Fixed examples name the known
 * edges, and a pseudo-random mix looks for others.
 */
import { expect, it } from 'vitest';
import { WELCOME_TEXT } from '../../../core/services/welcomeNotes/welcomeText';
import { createMarkdownRenderer } from '../createMarkdownRenderer';
import { normalizeEditorMarkdown } from './normalizeEditorMarkdown';
import { prepareMarkdownForEditor } from './prepareMarkdownForEditor';

/** With the marks made visible. */
const prepare = (text: string) =>
  prepareMarkdownForEditor(text).replaceAll('\u200b', '¶').replaceAll('\u00a0', '·');

// Of the three blank lines in `a\n\n\n\nb` the first stays, and the other two become a mark with
// an empty line behind it. Of several blanks between words the first stays a plain one; at the end
// of a line all are replaced.
it.each([
  ['a\n\nb', 'a\n\nb'],
  ['a\n\n\n\nb', 'a\n\n¶\n\n¶\n\nb'],
  ['\n\na', '¶\n\n¶\n\na'],
  ['a\n\n', 'a\n\n¶\n\n¶'],
  ['a  b   c  ', 'a ·b ··c··'],
  ['a\n  b\n  \nc', 'a\n··b\n··\nc'],
  ['- a\n\n  b\nc\n  d', '- a\n\n  b\nc\n··d'],
  ['  # a\n  | b |\n  > c', '  # a\n  | b |\n  > c'],
])('keeps the blanks of %j', (text, prepared) => {
  expect(prepare(text)).toBe(prepared);
  expect(normalizeEditorMarkdown(prepareMarkdownForEditor(text))).toBe(text);
});

it.each([
  ['further blank lines in a list', '- a\n  - b\n\n\n    c\n\n\n      - d'],
  ['code in a list', '1. a\n\n\n   ```\n   b  c\n   ```\n   d'],
  ['a list in a quote', '> - a\n>   - b\n> \n> c'],
  ['a list with code in a quote', '> 1. a\n>    ```\n>    b\n>    ```\n>    c\n> 2. d'],
  ['blanks between a list and a paragraph', '- a\n  \nb'],
  ['blanks between a quote and a paragraph', '> a\n  \nb'],
  ['blanks before a rule', 'a\n  \n---'],
  [
    'blanks behind marks',
    '---  \n\n- a\n- \n- b\n\n| a | b |\n| - | - |  \n| c | d |\n\n[x]: https://a.b  \n\n[x]',
  ],
  ['blanks inside markup', '![](<images/a  b.png>) [[c  d]] <b  title="e  f">g</b>'],
])('does not change the structure of %s', (_name, text) => {
  const { render } = createMarkdownRenderer({ html: true });
  // Marks and no-break spaces must become plain blanks first, or `<p> </p>` would not match the
  // added paragraphs. What still differs after that is a change of elements or words.
  const structure = (markdown: string) =>
    render(markdown)
      .replace(/[\u00a0\u200b]/g, ' ')
      .replace(/<p> <\/p>/g, '')
      .replace(/\s+/g, ' ');
  expect(structure(prepareMarkdownForEditor(text))).toBe(structure(text));
  expect(normalizeEditorMarkdown(prepareMarkdownForEditor(text))).toBe(text);
});

// `$&` and `$1` have a meaning in a replacement string, so code that is put back by one would come
// out garbled. Outside its fence, the picture's address would get angle brackets for its blank.
it.each([
  '`a  b` $c  d$ \\(e  f\\)',
  '```\n\n\n  a  \n:::zezar-table v=1\n{"version":1,"rows":[]}\n:::\n![](images/a b.png)\n```',
  'a\n\n    b  c\n\n\n    d',
  '$$\na  b\n\n\nc\n$$',
  '`$&` and `$1` VUREZEVODADEZI0END',
])('leaves code and formulas alone both ways: %j', (text) => {
  expect(prepareMarkdownForEditor(text)).toBe(text);
  expect(normalizeEditorMarkdown(text)).toBe(text);
});

it('changes no-break spaces in text, but not in code', () => {
  expect(normalizeEditorMarkdown('a\u00a0b\u200b `c\u00a0d`\n\n\u200b\n\n- e\n\n  \u200b')).toBe(
    'a b `c\u00a0d`\n\n\n- e\n',
  );
});

it('never turns indented text of the editor into code', () => {
  // Four plain blanks after an empty line would start a code block, so these no-break spaces have
  // to stay.
  const text = 'a\n\n\u00a0\u00a0\u00a0\u00a0b';
  expect(normalizeEditorMarkdown(text)).toBe(text);
});

// The two backticks stand in different blocks and can't form a code span. The blanks between them
// are therefore text and get their marks.
it('takes an open backtick for what it is', () => {
  const text = 'a ` b\n\n\n\n- c  d\n- e ` f';
  expect(prepare(text)).toBe('a ` b\n\n¶\n\n¶\n\n- c ·d\n- e ` f');
  expect(normalizeEditorMarkdown(prepareMarkdownForEditor(text))).toBe(text);
});

it('gives back any mix of marks and blanks', () => {
  const pieces = [
    'a',
    'b  c',
    ' ',
    '  ',
    '    ',
    '\t',
    '\n',
    '\n\n',
    '\n\n\n',
    '- ',
    '1. ',
    '> ',
    '# ',
    '|',
    '---',
    '\\',
  ];
  pieces.push(
    '`',
    '``',
    '```',
    '~~~\n',
    '$',
    '$$',
    '\\(',
    '\\)',
    '\\[',
    '\\]',
    '[x]: y\n',
    '::: tip\n',
    '<b>',
    '$&',
  );
  // The fixed start makes each run test the same texts, so a failure can be repeated. The first
  // step gives 48271, and 48271 % 30 = 1 picks `b  c`. Products stay far below 2^53, so the
  // remainder is exact.
  let state = 1;
  const pick = () => {
    state = (state * 48_271) % 2_147_483_647;
    return pieces[state % pieces.length] ?? '';
  };
  for (let round = 0; round < 5000; round++) {
    const text = Array.from({ length: 3 + (round % 9) }, pick).join('');
    expect(normalizeEditorMarkdown(prepareMarkdownForEditor(text))).toBe(text);
  }
});

it('answers "" for nothing', () => {
  for (const nothing of ['', null, undefined]) {
    expect(prepareMarkdownForEditor(nothing)).toBe('');
    expect(normalizeEditorMarkdown(nothing)).toBe('');
  }
});

it('gives back the first note that everybody opens', () => {
  expect(normalizeEditorMarkdown(prepareMarkdownForEditor(WELCOME_TEXT))).toBe(WELCOME_TEXT);
});
