/*
 * Checks that a stored table block is shown as HTML, alone and as a step of
 * `prepareMarkdownForEditor`, and that the way back leaves a stored block untouched. Blocks that
 * can't be read must pass through unchanged.
 */
import { expect, it } from 'vitest';
import { tableBlockMarkdown } from '../../../common/markdown/tableBlocks';
import { tableBlocksToHtml } from '../../../common/markdown/tableBlocksToHtml';
import { normalizeEditorMarkdown } from './normalizeEditorMarkdown';
import { prepareMarkdownForEditor } from './prepareMarkdownForEditor';

const BLOCK = tableBlockMarkdown([[{ text: '`<b>` $x$\n\n[a](images/b c.png)', colspan: 2, header: true }]]);
/**
 * The cell names no `rowspan`, so 1 is written. Its link keeps the bare address with the blank,
 * even after the whole preparation.
 */
const HTML =
  '<table><tbody><tr><th colspan="2" rowspan="1">`&lt;b&gt;` $x$<br><br>[a](images/b c.png)</th></tr></tbody></table>';

it('writes a table block as HTML', () => {
  expect(tableBlocksToHtml(`a\n${BLOCK}\nb`)).toBe(`a\n${HTML}\nb`);
  // An empty line ends the HTML, or the text below would not be read as Markdown.
  expect(prepareMarkdownForEditor(`a\n\n${BLOCK}\n*b*`)).toBe(`a\n\n${HTML}\n\n*b*`);
});

it('stores the text of cells as it is', () => {
  expect(normalizeEditorMarkdown(BLOCK)).toBe(BLOCK);
});

// One block is cut off, one has a broken end mark, and one holds a version other than 1.
it.each([
  ':::zezar-table v=1\n{"version":1,"rows":[]',
  ':::zezar-table v=1\n{"version":1,"rows":[]}\n:: :',
  ':::zezar-table v=1\n{"version":2,"rows":[]}\n:::',
])('leaves %j as it is', (text) => {
  expect(tableBlocksToHtml(text)).toBe(text);
});
