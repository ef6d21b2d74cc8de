// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { classifyClipboard } from './classifyClipboard';

const CELLS = '<table><tr><td>a</td><td>b</td></tr><tr><td>1</td><td>2</td></tr></table>';
/**
 * Converts to no text at all, so that a later rule gets its turn.
 */
const EMPTY = '<table><tr><td></td></tr></table>';
const TABLE = '| a | b |\n| --- | --- |\n| 1 | 2 |';
/**
 * The line break at the end must not add an empty row to the table.
 */
const TABBED = 'a\tb\r\n1\t2\r\n';

// Each row holds a name, the HTML, the plain text, and the expected text and kind. A lone `span`
// with `2*3*4` matches neither a table nor `RICH`, so the plain text is escaped to `2\*3\*4`; as
// that differs from the plain text, the kind is `rich-html`. In a code font the stars of `a*b*c`
// stay, and the kind is `plain`. The cell with `7` counts as a table alone, because a table made
// of its text equals the converted one.
it.each([
  ['a table', `<style>td { color: red }</style>${CELLS}${EMPTY}`, TABBED, TABLE, 'table-html'],
  [
    'the text around a table',
    `<p>before</p>${CELLS}<b>after</b>`,
    TABBED,
    `before\n\n${TABLE}\n\n**after**`,
    'rich-html',
  ],
  ['a single cell', '<table><tr><td>7</td></tr></table>', '7\n', '7', 'table-html'],
  ['the text around an empty table', `<p>before</p>${EMPTY}`, TABBED, 'before', 'rich-html'],
  ['a power', '10<sup>5</sup>', '105', '10^5', 'rich-html'],
  ['cells that come as plain text only', '', TABBED, TABLE, 'tsv-table'],
  ['cells beside HTML that shows nothing', EMPTY, TABBED, TABLE, 'tsv-table'],
  ['a single line with tabs', '', 'a\tb', 'a\tb', 'plain'],
  ['rows of different lengths', '', 'a\tb\n1\t2\t3\n1\t2\t3\t4', 'a\tb\n1\t2\t3\n1\t2\t3\t4', 'plain'],
  [
    'a part of a sentence',
    '<span style="white-space: normal">2*3*4</span>',
    '2*3*4',
    '2\\*3\\*4',
    'rich-html',
  ],
  [
    'Markdown that a page shows',
    '<div style="white-space: pre-wrap">这是**粗体**</div>',
    '这是**粗体**',
    '这是**粗体**',
    'plain',
  ],
  ['a list that a page shows', '<div>x</div>', '* 牛奶\n2*3*4', '* 牛奶\n2\\*3\\*4', 'rich-html'],
  ['what a page shows as struck out', '<div>x</div>', '* 这是~~旧~~的', '* 这是~~旧~~的', 'plain'],
  ['what a page shows as highlighted', '<div>x</div>', '这是==新==的 *', '这是==新==的 *', 'plain'],
  [
    'a piece of code',
    '<div style="font-family: Consolas, monospace"><span>a*b*c</span></div>',
    'a*b*c',
    'a*b*c',
    'plain',
  ],
  [
    'the colours of a code editor',
    '<div style="white-space: pre;"><div><span>if</span><b> (x)</b></div><br></div>',
    'if (x)\n',
    'if (x)\n',
    'plain',
  ],
  [
    'code that is indented by tabs',
    '',
    '\tif (x) {\n\n\t\ty();\n\t}',
    '\tif (x) {\n\n\t\ty();\n\t}',
    'plain',
  ],
])('recognises %s', (_what, html, plain, text, kind) => {
  expect(classifyClipboard({ html, plain })).toEqual({ text, kind });
});
