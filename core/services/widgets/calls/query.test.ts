/*
 * Runs queryRecords over eight small records and compares the found ids, joined in result order,
 * so one short string checks both the selection and the sorting.
 */
import { expect, it } from 'vitest';
import { queryRecords } from './query';

/**
 * b ends up without a v, as the spread below skips undefined, while e holds null; sorting treats
 * both as missing. a and h share the value 5, to show that ties keep their order.
 */
const VALUES = { a: 5, b: undefined, c: 'xAby', d: 2, e: null, f: 10, g: 'B', h: 5 };
const RECORDS = Object.entries(VALUES).map(([_id, v]) => ({
  ...{ _id, _collection: 'rows', _sortKey: '', _createdAt: 0, _updatedAt: 0 },
  ...(v !== undefined && { v }),
}));

it.each([
  [{ where: { v: 5 } }, 'ah'],
  [{ where: { v: '5' } }, ''],
  [{ where: { v: [5] } }, ''],
  [{ where: { v: { in: [2, 'B'], ne: 2 } } }, 'dg'],
  [{ where: { v: { ne: 5, gt: 100 } } }, 'bcdefg'],
  [{ where: { v: { gt: 2, lte: 5 } } }, 'ah'],
  [{ where: { v: { lt: 5 } } }, 'd'],
  [{ where: { v: { contains: 'aB' }, _id: {} } }, 'c'],
  [{ where: { constructor: { contains: 'object' } } }, ''],
  [{ orderBy: 'v' }, 'dahfgcbe'],
  [{ orderBy: 'v', desc: true }, 'cgfahdbe'],
  [{ offset: 6, limit: 0 }, 'gh'],
  [{ offset: -1, limit: 2 }, 'ab'],
  [{ limit: -1 }, ''],
  [{ limit: 'many' }, ''],
])('%j gives "%s"', (query, found) => {
  expect(
    queryRecords(RECORDS, query)
      .map(({ _id }) => _id)
      .join(''),
  ).toBe(found);
});
