/*
 * Checks which pasted text counts as a table, and how cells with pipes, line breaks or gaps are
 * written as Markdown.
 */
import { expect, it } from 'vitest';
import { rowsToMarkdownTable } from '../../../common/markdown/rowsToMarkdownTable';
import { cellText } from '../paste/tables/htmlTableToMarkdown';
import { isTabSeparatedTable, tabTextToMarkdownTable } from './markdownTables';

// Widths are compared with the first row's: 3 and 2 pass, 2 and 4 don't. Empty lines at the end
// are dropped before the rows are counted.
it.each([
  ['rows', 'a\tb\r\n1\t2\r\n', true],
  ['rows that differ by one cell', 'a\tb\tc\n1\t2\t3\t4', true],
  ['rows that differ by more', 'a\tb\n1\t2\t3\t4', false],
  ['a single line', 'a\tb\n\n', false],
  ['a line without a tab', 'a\tb\n1', false],
  ['indented text', 'a\n\tb', false],
])('tells whether %s are a table', (_what, text, isTable) => {
  expect(isTabSeparatedTable(text)).toBe(isTable);
});

it('writes cells so that they stay in their place', () => {
  // The pipe is escaped so that it doesn't divide its cell, and the short second row is filled up
  // to two cells.
  expect(tabTextToMarkdownTable('a | b\t c  d \n1\n\n')).toBe('| a \\| b | c d |\n| --- | --- |\n| 1 |  |');
  expect(rowsToMarkdownTable([['a'], ['two\r\nlines', null]])).toBe(
    '| a |  |\n| --- | --- |\n| two lines |  |',
  );
  expect([tabTextToMarkdownTable(''), rowsToMarkdownTable([]), rowsToMarkdownTable([[], []])]).toEqual([
    '',
    '',
    '',
  ]);
});

it('keeps the words on both sides of a line break apart', () => {
  const cell = document.createElement('td');
  cell.innerHTML = 'one<br><b>two</b>';
  expect(cellText(cell)).toBe('one two');
  expect(cell.innerHTML).toBe('one<br><b>two</b>');
});
