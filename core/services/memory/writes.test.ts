import { describe, expect, it } from 'vitest';
import { USER, useMemory } from './testMemory';

const memory = useMemory();
const add = (...args: [string, object?]) => memory.service.addMemory(USER, ...args);
const listed = async () => (await memory.service.getMemories(USER)).map(({ content }) => content);

describe('adding', () => {
  it.each([
    ['  hi  ', 'too_short'],
    ['好的', 'too_short'],
    ['2025-03-07', 'no_semantic_value'],
    ['？！……。', 'no_semantic_value'],
  ])('refuses %s', async (text, reason) => {
    expect(await add(text)).toEqual({ success: false, blocked: true, reason });
  });

  it('finds the layer, cuts to its length and keeps an emoji whole', async () => {
    await add('x'.repeat(1200), { memoryLayer: 'constructor' });
    await add(`${'x'.repeat(499)}😀`, { category: 'habit', metadata: { source: 'ai_auto' } });
    expect(memory.column('content')).toEqual([`${'x'.repeat(1000)}...`, `${'x'.repeat(499)}...`]);
    expect(memory.column("memory_layer || ' ' || source")).toEqual([
      'semantic user_manual',
      'profile ai_auto',
    ]);
  });

  it('folds the same text, also at the same moment, but only among the free ones of its layer', async () => {
    await memory.service.upsertSourceMemory(USER, 'note:1', 'Black coffee', { memoryLayer: 'semantic' });
    await add('Black coffee', { memoryLayer: 'profile' });
    const answers = await Promise.all([add('Black coffee'), add('black  COFFEE!')]);
    expect(answers).toMatchObject([{ id: 3 }, { id: 3, deduplicated: true }]);
    expect(memory.column('access_count')).toEqual([0, 0, 1]);
  });

  it('keeps different rows of emoji apart', async () => {
    await add('😀😀😀');
    await add('🍎🍎🍎');
    expect(await listed()).toHaveLength(2);
  });

  it.each([
    ['我喜欢喝黑咖啡，不加糖', [1, 0.4], 1],
    ['我喜欢喝黑咖啡，不加糖', [1, 0.5], 2],
    ['我爸喜欢喝黑咖啡', [1, 0], 2],
    ['我喜欢早上跑步', [1, 0], 2],
  ])('needs both a near vector and near wording to replace: %s %j', async (text, vector, count) => {
    memory.embedder.vectors.set('我喜欢喝黑咖啡', [1, 0]).set(text, vector);
    await add('我喜欢喝黑咖啡');
    await add(text);
    expect(await listed()).toHaveLength(count);
    expect(memory.column('superseded_by')).toEqual([count === 1 ? 2 : null, null]);
  });

  it.each([
    ['My daughter is allergic to peanuts', 'My son is allergic to peanuts'],
    ['My son is allergic to peanuts and milk', 'My son is allergic to peanuts'],
    ['Ben owes Anna fifty dollars', 'Anna owes Ben fifty dollars'],
    ['I write my tools in C++', 'I write my tools in C#'],
    ['The mortgage rate is 3.5 %', 'The mortgage rate is 35 %'],
    ['The freezer is set to 18 degrees', 'The freezer is set to -18 degrees'],
    ['The rent is $500 a month', 'The rent is €500 a month'],
    ['妈妈的生日是五月三号', '爸爸的生日是五月三号'],
  ])('keeps "%s" beside "%s"', async (older, newer) => {
    memory.embedder.vectors.set(older, [1, 0]).set(newer, [1, 0]);
    await add(older);
    await add(newer);
    expect(await listed()).toHaveLength(2);
  });

  it('evicts by source, importance, use and age', async () => {
    const profile = { memory_layer: 'profile', source: 'ai_auto', importance_score: 0.9, created_at: 9 };
    const inOrderOfGoing = [
      { importance_score: 0.2, access_count: 9 },
      { created_at: 1 },
      {},
      { access_count: 1, created_at: 0 },
      { source: 'user_manual', importance_score: 0.1 },
    ];
    for (let count = 0; count < 45; count++) memory.insert({ ...profile, source: 'user_manual' });
    const ids = inOrderOfGoing.toReversed().map((row) => memory.insert({ ...profile, ...row }));
    for (const id of ids.toReversed()) {
      await add(`preference ${id}`, { memoryLayer: 'profile' });
      expect(memory.column('id')).toHaveLength(50);
      expect(memory.column('id')).not.toContain(id);
    }
  });
});

it('keeps one memory for a source, and makes a vector only for new text', async () => {
  const upsert = (text: string, hash: string) =>
    memory.service.upsertSourceMemory(USER, 'note:1', text, { metadata: { hash } });
  memory.insert({ source_key: 'note:1', content: 'stale', updated_at: 1 });
  const id = memory.insert({ source_key: 'note:1', content: 'first text', updated_at: 2 });

  expect(await upsert('first text', 'a')).toEqual({ success: true, id, unchanged: true });
  expect(memory.column('updated_at || metadata')).toEqual(['2{"hash":"a"}']);
  expect(await upsert('second text', 'b')).toEqual({ success: true, id, updated: true });
  expect(await upsert('no', 'c')).toEqual({ success: false, blocked: true });
  expect(memory.embedder.texts).toEqual(['second text']);
  expect(memory.service.getSourceIndex(USER, 'note:').get('note:1')?.metadata).toEqual({ hash: 'b' });
});

it('edits in place, and keeps layer, source and metadata', async () => {
  await add('likes tea', { category: 'preference', source: 'ai_auto', metadata: { kept: 1 } });
  await memory.service.updateMemory(1, 'likes coffee', { source: 'user_manual' });
  expect(await memory.service.getMemories(USER)).toMatchObject([
    { id: 1, content: 'likes coffee', memory_layer: 'profile', source: 'ai_auto', metadata: { kept: 1 } },
  ]);
  expect(await memory.service.updateMemory(9, 'nothing')).toEqual({ success: false, updated: false });
  const refused = await memory.service.updateMemory(1, 'x'.repeat(504));
  expect(refused).toMatchObject({ success: false, error: expect.stringContaining('最多 500 个字') });
  expect(memory.column('content')).toEqual(['likes coffee']);
});

describe('undoing', () => {
  it('goes back along a chain of changes', async () => {
    const { service } = memory;
    await add('lives in Hangzhou');
    await service.supersedeMemory(USER, 1, 'lives in Shanghai');
    await service.supersedeMemory(USER, 2, 'lives in Beijing');
    expect(service.softDeleteMemory(3)).toEqual({ previousContent: 'lives in Beijing' });
    await add('has a cat');

    const undone = service.revertChanges([
      { op: 'update', id: 2, previousId: 1 },
      { op: 'update', id: 3, previousId: 2 },
      { op: 'delete', id: 3 },
      { op: 'add', id: 4 },
    ]);
    expect(undone).toEqual({ reverted: 4 });
    expect(await listed()).toEqual(['lives in Hangzhou']);
  });

  it('keeps the new version when the old one is gone', async () => {
    await add('lives in Hangzhou');
    await memory.service.supersedeMemory(USER, 1, 'lives in Shanghai');
    await memory.service.deleteMemory(1);
    expect(memory.service.revertChanges([{ op: 'update', id: 2, previousId: 1 }])).toEqual({ reverted: 0 });
    expect(await listed()).toEqual(['lives in Shanghai']);
  });

  it('does not replace a memory that was deleted meanwhile', async () => {
    await add('lives in Hangzhou');
    memory.embedder.onRequest = () => memory.service.softDeleteMemory(1);
    expect(await memory.service.supersedeMemory(USER, 1, 'lives in Shanghai')).toBeNull();
    expect(await listed()).toEqual([]);
  });
});
