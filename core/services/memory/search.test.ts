/*
 * Checks how a search scores, ranks, limits and counts memories. Each query gets the vector [1,
 * 0], and `at(c)` gives a row a unit vector whose first component is c, so the expected numbers
 * can be worked out by hand from the floors in the model table and the weights in the search code.
 */
import { expect, it } from 'vitest';
import { DAY_MS } from '../../../common/durations';
import type { MemorySearchOptions } from '../../../common/types/ai/memory';
import { MODEL_IDS } from '../../../tests/support/models/ModelHub';
import { vectorToBlob } from '../../dao/memories/vectorBlob';
import { USER, useMemory } from './testMemory';
import { keywordTerms } from './text';

const memory = useMemory();

/** Its cosine with every query of these tests. */
const at = (cosine: number) => ({ embedding_blob: vectorToBlob([cosine, Math.sqrt(1 - cosine ** 2)]) });

function search(query: string, options?: MemorySearchOptions) {
  memory.embedder.vectors.set(query, [1, 0]);
  return memory.service.searchMemories(USER, query, options);
}

it('takes Latin words first, then pairs of ideographs', () => {
  // The lone letter and the kana drop out, the repeated word counts once whatever its case, three
  // ideographs give two overlapping pairs, and a single one stands for itself.
  expect(keywordTerms('喜欢喝 Node.js a 茶 node.js かな')).toEqual(['node.js', '喜欢', '欢喝', '茶']);
});

// The base model has floors of 0.25 and, for Chinese, 0.5. So 0.625 gives 0.375 / 0.75 = 0.5, and
// 0.85 gives 0.8, to which half of the words adds 0.2 * 0.5. In the last case 0.45 would pass the
// lower floor, but the Chinese content raises it to 0.5.
it.each([
  ['meaning above the noise', 'other', at(0.625), 0.5],
  ['meaning and half of the words', 'coffee beans', at(0.85), 0.9],
  ['no words that stand anywhere', 'how is the coffee', at(0), 1],
  ['a quarter of the meaning of Chinese with the base model', '跑步', at(1), 0.25],
  [
    'only the words beside a vector of another model',
    'coffee beans',
    { ...at(1), embedding_model: 'x' },
    0.5,
  ],
  ['nothing of noise', 'other', at(0.3), undefined],
  ['nothing of the higher noise of Chinese', '跑步', at(0.55), undefined],
  ['nor of a memory in Chinese', 'other', { ...at(0.45), content: '我喜欢跑步' }, undefined],
])('counts %s', async (_name, query, row, relevance) => {
  memory.insert({ content: 'Likes Coffee', ...row });
  const [found] = await search(query);
  expect(found?.vecScore).toEqual(relevance && expect.closeTo(relevance));
});

it('trusts the multilingual model with Chinese', async () => {
  await memory.service.setActiveModel(MODEL_IDS.multilingual);
  memory.insert({ ...at(0.65), embedding_model: MODEL_IDS.multilingual });
  // (0.65 - 0.3) / 0.7 = 0.5, with no cut in weight.
  expect((await search('跑步'))[0]?.vecScore).toBeCloseTo(0.5);
});

it('ranks by relevance, age, importance and source', async () => {
  const old = (days: number) => ({ updated_at: Date.now() - days * DAY_MS });
  memory.insert({ ...at(1), ...old(90), source: 'user_todo', importance_score: 0.2 });
  memory.insert({
    ...at(0.925),
    ...old(365),
    memory_layer: 'profile',
    source: 'user_manual',
    importance_score: 0,
  });
  // Row 2: 0.63 for relevance 0.9, and 0.1 each for a profile that does not age, the importance of
  // its layer in place of 0, and its source. Row 1: 0.7 + 0.05 + 0.02 + 0.06.
  expect(await search('other')).toMatchObject([
    { id: 2, score: expect.closeTo(0.93) },
    { id: 1, score: expect.closeTo(0.83) },
  ]);
});

it('stops at the budget, but always gives the best', async () => {
  memory.insert({ ...at(1), content: 'x'.repeat(5000) });
  memory.insert(at(0.9));
  expect(await search('other')).toMatchObject([{ id: 1 }]);
  // The long text costs 2500 tokens, which leaves 4 for the second.
  expect(await search('other', { maxTokens: 2504 })).toHaveLength(2);
});

it('keeps to user, state, layers and category, and counts only real use', async () => {
  const wanted = { category: 'work', memory_layer: 'episodic' };
  const others = [
    { user_id: 'plugin' },
    { superseded_by: -1 },
    { category: 'x' },
    { memory_layer: 'profile' },
  ];
  for (const row of [{ source_key: 'note:1' }, ...others]) memory.insert({ ...wanted, ...row });
  const options = { category: 'work', layers: ['episodic', 'semantic'], threshold: 0 } as const;
  await search('other', { ...options, touch: false });
  await search('other', options);
  // Without the threshold of 0 nothing is relevant enough, so this search counts as no hit.
  await search('other');
  expect(await search('other', { ...options, touch: false, exceptSource: 'note:1' })).toEqual([]);
  expect(memory.column('access_count')).toEqual([1, 0, 0, 0, 0]);
  expect((await memory.service.getStats(USER)).metrics).toMatchObject({
    searches: 4,
    hits: 2,
    hit_rate: '50%',
  });
});
