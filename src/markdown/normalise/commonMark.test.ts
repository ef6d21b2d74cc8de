/*
 * Renders the examples of CommonMark with and without prepareMarkdownForEditor and pins the
 * numbers of those that come out differently. Further tests check task items, emphasis beside
 * Chinese punctuation and long repetitive input.
 */
import { tests } from 'commonmark-spec';
import MarkdownIt from 'markdown-it';
import { expect, it } from 'vitest';
import { createMarkdownRenderer } from '../createMarkdownRenderer';
import { prepareMarkdownForEditor } from './prepareMarkdownForEditor';

const parser = new MarkdownIt({ html: true, breaks: true });

/** Blanks at the edges of a line of text, or several between words, are shown. */
const BLANKS_AS_TEXT = [
  67, 82, 84, 89, 150, 179, 180, 182, 222, 224, 226, 252, 275, 552, 556, 587, 633, 635, 636, 638, 645, 647,
  649, 652,
];
/** A further blank line, or a line of blanks, is a paragraph. */
const LINES_AS_PARAGRAPHS = [173, 227, 306];

function findChanged(read: (html: string) => string): number[] {
  // Paragraphs that hold only a zero-width space stand for empty ones, so they don't count as a
  // change.
  const render = (markdown: string) => read(parser.render(markdown).replaceAll('<p>\u200b</p>\n', ''));
  return tests
    .filter(({ markdown }) => {
      const text = markdown.replaceAll('→', '\t');
      return render(prepareMarkdownForEditor(text)) !== render(text);
    })
    .map(({ number }) => number);
}

it('changes the examples of CommonMark only where blanks are text', () => {
  expect(findChanged((html) => html)).toEqual(
    [...BLANKS_AS_TEXT, ...LINES_AS_PARAGRAPHS].sort((a, b) => a - b),
  );
  // \s also matches no-break spaces, so differences in blanks vanish and those in paragraphs
  // remain.
  expect(findChanged((html) => html.replace(/\s/g, ''))).toEqual(LINES_AS_PARAGRAPHS);
});

it.each([
  ['-  [ ] task', 'data-checked="false"'],
  ['> 1.  [x] task', 'data-checked="true"'],
  ['**重点：**这是', '<strong>重点：</strong>这是'],
  ['*“斜体”*和~~删除。~~了', '<em>“斜体”</em>和<s>删除。</s>了'],
  ['==重点：==这是', '重点：</mark>这是'],
])('reads %j', (text, html) => {
  expect(createMarkdownRenderer().render(prepareMarkdownForEditor(text))).toContain(html);
});

it.each(['](', '](a(b)', '<a ', '[a]: b "\n', '# a  #  b', '- ', ' ', '[a\n'])(
  'takes a long run of %j in its stride',
  (piece) => {
    // The text is hardly checked: the point is that 50,000 repeats are read in time, without work
    // that grows with the square of their number.
    expect(prepareMarkdownForEditor(`a  ${piece.repeat(50_000)}`)).toMatch(/^a\s/);
  },
);
