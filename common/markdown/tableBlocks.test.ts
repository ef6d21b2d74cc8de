import { expect, it } from 'vitest';
import { parseTableBlockJson, tableBlockMarkdown } from './tableBlocks';

it('writes rows that it reads back', () => {
  const rows = [[{ text: 'a\n"b"', colspan: 2, rowspan: 1, header: true }], []];
  const [start, json = '', end, ...others] = tableBlockMarkdown(rows).split('\n');
  expect([start, end, others]).toEqual([':::zezar-table v=1', ':::', []]);
  expect(parseTableBlockJson(json)).toEqual(rows);
});

it('keeps what it reads within the limits', () => {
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
