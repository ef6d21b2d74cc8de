/*
 * Follows table blocks from rows to text, back to rows and on to HTML. What is read is cut to the
 * limits, and a cell's formats reach the page only while its runs still add up to its text.
 */
import { expect, it } from 'vitest';
import { createLinkRenamer } from './renameLinks';
import { parseTableBlockJson, tableBlockMarkdown } from './tableBlocks';
import { tableBlocksToHtml } from './tableBlocksToHtml';

it('writes rows that it reads back', () => {
  // JSON escapes the line break, so the block keeps its three lines.
  const rows = [[{ text: 'a\n"b"', colspan: 2, rowspan: 1, header: true }], []];
  const [start, json = '', end, ...others] = tableBlockMarkdown(rows).split('\n');
  expect([start, end, others]).toEqual([':::zezar-table v=1', ':::', []]);
  expect(parseTableBlockJson(json)).toEqual(rows);
});

it('keeps what it reads within the limits', () => {
  // Each value is out of range or of another type: 0 becomes 1, 9999 stops at 500, null turns into
  // an empty text.
  const cell = { text: null, colspan: 0, rowspan: 9999, header: 1 };
  const rows = parseTableBlockJson(
    JSON.stringify({ version: 1, rows: [Array(60).fill(cell), 'x', ...Array(600).fill([])] }),
  );
  expect(rows).toHaveLength(500);
  expect(rows?.[0]).toHaveLength(50);
  expect(rows?.[0]?.[0]).toEqual({ text: '', colspan: 1, rowspan: 500, header: true });
  expect(rows?.[1]).toEqual([]);
});

it.each(['{', 'null', '[]', '{"version":2,"rows":[]}', '{"version":1,"rows":{}}'])(
  'finds no table in %s',
  (json) => expect(parseTableBlockJson(json)).toBeUndefined(),
);

/**
 * The runs join to exactly the cell's text, or they would be dropped on reading.
 */
const PRICE = tableBlockMarkdown([
  [
    {
      text: '[[价]] 100 80',
      colspan: 2,
      runs: [{ text: '[[价]] ' }, { text: '100', tags: '<s>' }, { text: ' 80' }],
    },
  ],
]);

// Text stands before the runs in the JSON, so replacing the first "100" changes the text alone and
// the formats go. A renamed link changes in both, and they stay.
it.each<[string, (block: string) => string, string]>([
  ['shows formats', (block) => block, '[[价]] <s>100</s> 80'],
  [
    'keeps them when a link gets another title',
    createLinkRenamer({ oldTitle: '价', newTitle: 'A & B' }),
    '[[A &amp; B]] <s>100</s> 80',
  ],
  ['drops them when the text alone is changed', (block) => block.replace('100', '90'), '[[价]] 90 80'],
  [
    'lets no other tags through',
    (block) => block.replace('<s>', '<s><img src=x onerror=y><u onclick=z><script>'),
    '[[价]] <s>100</s> 80',
  ],
  [
    'takes only a formula for one',
    (block) => block.replace('<s>', '<s><span data-type=\\"math-inline\\">'),
    '[[价]] <s>100</s> 80',
  ],
])('%s', (_, change, html) => {
  expect(tableBlocksToHtml(change(PRICE))).toContain(`<td colspan="2" rowspan="1">${html}</td>`);
});
