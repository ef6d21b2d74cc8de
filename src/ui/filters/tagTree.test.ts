/*
 * Checks the order, labels and counts of the tag tree in one pass.
 */
import { expect, it } from 'vitest';
import { buildTagTree, tagLabel } from './tagTree';

it('puts tags below the one that they begin with', () => {
  // "life" is missing, so its root sums 3 + 4 = 7. A leading slash starts no family: "/x" is its
  // own root.
  const counts = { 'work/a': 2, home: 5, 'life/b': 3, work: 1, 'life/c/d': 4, '/x': 1 };
  const tree = buildTagTree(Object.entries(counts).map(([name, usage_count]) => ({ name, usage_count })));
  expect(
    tree.map((entry) => `${tagLabel(entry)} ${entry.usage_count}${entry.isVirtual ? ' virtual' : ''}`),
  ).toEqual(['work 1', '/a 2', 'home 5', 'life/ 7 virtual', '/b 3', '/c/d 4', '/x 1']);
});
