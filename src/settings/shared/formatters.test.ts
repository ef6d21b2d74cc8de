/*
 * Pins the texts at the borders where the unit, the decimals or the placeholder change, and the
 * order and limit of the segments.
 */
import { expect, it } from 'vitest';
import { formatBytes, formatPercent, topUsageSegments } from './formatters';

// The last row lies past the largest unit: there the number grows, and the unit stays TB.
it.each([
  [undefined, '0 B'],
  [-5, '0 B'],
  [1023, '1023 B'],
  [1024, '1.00 KB'],
  [12_300_000, '11.7 MB'],
  [3 * 1024 ** 5, '3072 TB'],
])('%s bytes read %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

it.each([
  [null, '--'],
  [0, '0.0%'],
  [0.0005, '<0.1%'],
  [0.05, '5.0%'],
  [0.123, '12%'],
])('a share of %s reads %s', (ratio, text) => expect(formatPercent(ratio)).toBe(text));

it('names the largest categories, and no empty one', () => {
  const categories = [1, 0, 3, 2].map((sizeBytes) => ({ label: `c${sizeBytes}`, sizeBytes }));
  expect(topUsageSegments(categories).map(({ label }) => label)).toEqual(['c3', 'c2', 'c1']);
  expect(topUsageSegments(categories, 1)).toEqual([{ label: 'c3', value: '3 B' }]);
});
