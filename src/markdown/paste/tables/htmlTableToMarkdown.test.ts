// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { parseTableBlockJson } from '../../../../common/markdown/tableBlocks';
import { tableBlocksToHtml } from '../../../../common/markdown/tableBlocksToHtml';
import { htmlTablesToMarkdown } from './htmlTablesToMarkdown';
import { htmlTableToMarkdown } from './htmlTableToMarkdown';

const row = (...cells: readonly string[]) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;

// The second row holds only white space, a no-break space included, and is dropped. The third has
// one cell and gets an empty one to match the first. Paragraphs and line breaks inside a cell
// become single spaces.
it('writes each cell on one line, fills up short rows and drops empty ones', () => {
  const rows = [row('a|b', 'x'), row(' ', '&nbsp;'), row('<p>one</p><p>two</p>three<br>four')];
  expect(htmlTableToMarkdown(`<table>${rows.join('')}</table>`)).toBe(
    '| a\\|b | x |\n| --- | --- |\n| one two three four |  |',
  );
});

// The formula is taken from its TeX annotation, not from the symbols that are shown.
it('keeps powers and formulas', () => {
  const formula = '<math><mi>x</mi><annotation encoding="application/x-tex">x^2</annotation></math>';
  expect(htmlTableToMarkdown(`<table>${row('10<sup>5</sup>', formula)}</table>`)).toBe(
    '| 10^5 | $x^2$ |\n| --- | --- |',
  );
});

it('keeps merged cells in a block of their own', () => {
  // A span of 99 is cut to the largest that a block takes, 50.
  const html = `<table><tr><th colspan="99">Sum</th></tr>${row('1', '2')}</table>`;
  const [start, json = '', end] = htmlTableToMarkdown(html).split('\n');
  expect([start, end]).toEqual([':::zezar-table v=1', ':::']);
  expect(parseTableBlockJson(json)).toEqual([
    [{ text: 'Sum', colspan: 50, rowspan: 1, header: true }],
    [
      { text: '1', colspan: 1, rowspan: 1, header: false },
      { text: '2', colspan: 1, rowspan: 1, header: false },
    ],
  ]);
});

it('keeps the formats in a table with merged cells', () => {
  const formula = '<math><mi>x</mi><annotation encoding="application/x-tex">x^2</annotation></math>';
  // White space around and between the formats must shrink just as in the plain text of the cell:
  // the space before the first word goes, and the line break before `100` becomes one space.
  const cell = `<p> <b>旧</b>\n <del>100</del></p><p>80 ${formula}</p>`;
  // Goes the whole way through the stored block and back to HTML, so both directions have to agree
  // on the formats.
  const html = tableBlocksToHtml(htmlTableToMarkdown(`<table><tr><td colspan="2">${cell}</td></tr></table>`));
  expect(html).toContain(
    '><strong>旧</strong> <s>100</s> 80 <span data-type="math-inline" data-latex="x^2">$x^2$</span></td>',
  );
});

// With 601 rows the block has no room, so a plain table is written: 601 lines and the separator.
// Cells covered by a span come out empty, which moves row 0 one column to the right below `a`. Row
// 1 is short and is filled up at its end.
it('loses no row of a large table with merged cells', () => {
  const start = '<tr><td rowspan="2">a</td><td colspan="2">b</td><td>c</td></tr>';
  const rows = Array.from({ length: 600 }, (_, at) => row(`${at}`, 'y', 'z'));
  const lines = htmlTableToMarkdown(`<table>${start}${rows.join('')}</table>`).split('\n');
  expect(lines).toHaveLength(602);
  expect(lines.slice(0, 4)).toEqual([
    '| a | b |  | c |',
    '| --- | --- | --- | --- |',
    '|  | 0 | y | z |',
    '| 1 | y | z |  |',
  ]);
});

it('replaces the outermost tables of a text', () => {
  const inner = `<table>${row('a')}</table>`;
  // Also holds what must be left alone: `<tablet>`, a table without content, and one that is never
  // closed. Tags in capitals or with a line break before `>` do count. The nested table is not
  // replaced by itself: its words join the outer cell, and its row follows as a row of its own.
  const text = `$& ${inner} <tablet> <TABLE >${row(`b${inner}`)}</TABLE\n> <table></table> <table>${row('open')}`;
  expect(htmlTablesToMarkdown(text)).toBe(
    `$& | a |\n| --- | <tablet> | b a |\n| --- |\n| a | <table></table> <table>${row('open')}`,
  );
});
