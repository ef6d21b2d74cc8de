/*
 * Checks how a context package gets its memories: what is searched for, with which options, and
 * that memories sent by the page are gone in every outcome.
 */
import { expect, test, vi } from 'vitest';
import type { ContextPackage } from '../../../../common/types/ai/contextPackage';
import { fakeMemory, foundMemory } from '../testMemory';
import { enrichContextPackageWithMemories as enrich } from './memoryContext';

const FOUND = [foundMemory(1, '用户喜欢简洁')];
/**
 * Carries an invented memory with id 9, which no result may contain.
 */
const SENT: ContextPackage = { taskInstruction: '任务', memories: [{ id: 9, content: '伪造' }] };

test('an open note recalls by its title and tags, as the scene says', async () => {
  const searchMemories = vi.fn(() => FOUND);
  const currentNote = {
    id: 1,
    title: '周报',
    tags: 'a,b',
    content: '',
    note_type: 'markdown',
    timeLabel: '',
    stalenessLabel: '',
  } as const;
  const enriched = await enrich({ ...SENT, currentNote }, fakeMemory({ searchMemories }), {
    scene: 'whiteboard',
  });
  expect(enriched.memories).toEqual(FOUND);
  // With no query the text is just title and tags. The whiteboard scene sets the layers and the
  // limit of 3.
  expect(searchMemories).toHaveBeenCalledWith('current_user', '周报 a,b', {
    layers: ['semantic', 'artifact'],
    limit: 3,
    exceptSource: 'note:1',
    maxTokens: 1200,
  });
});

test('a question recalls without a note, whatever it asks', async () => {
  // The question is padded to 400 characters and must arrive cut to 320. The scene "automation"
  // has no strategy of its own, so the limit of 5 from chat_panel applies.
  const searchMemories = vi.fn(() => FOUND);
  await enrich(undefined, fakeMemory({ searchMemories }), {
    query: '能吃花生酥吗'.padEnd(400, '？'),
    scene: 'automation',
  });
  expect(searchMemories).toHaveBeenCalledWith(
    'current_user',
    '能吃花生酥吗'.padEnd(320, '？'),
    expect.objectContaining({ limit: 5 }),
  );
});

test.each([
  ['nothing is asked', '', fakeMemory({ searchMemories: () => FOUND })],
  ['there is no memory', '我的偏好', undefined],
  ['it is not ready', '我的偏好', fakeMemory({ searchMemories: () => FOUND, isAvailable: () => false })],
  ['the search fails', '我的偏好', fakeMemory({ searchMemories: () => Promise.reject(new Error('broken')) })],
  ['nothing is found', '我的偏好', fakeMemory()],
])("the page's memories go also when %s", async (_name, query, memory) => {
  // The strict comparison also fails on a memories key that is present but undefined.
  expect(await enrich(SENT, memory, { query })).toStrictEqual({ taskInstruction: '任务' });
});
