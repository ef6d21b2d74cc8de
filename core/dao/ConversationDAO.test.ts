import { expect, test } from 'vitest';
import { ConversationDAO } from './ConversationDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();
const conversations = new ConversationDAO(manager);

const hello = { role: 'user', content: 'Hello' } as const;
const turn = { messages: [hello], transcript: [{ role: 'user', content: [{ type: 'text' }] }] };

test('metadata changes leave alone what was said', () => {
  const created = conversations.upsert({ id: 'c', title: 'First', noteId: 42, createdAt: 5, updatedAt: 6 });
  expect(created).toEqual({
    id: 'c',
    title: 'First',
    noteId: '42',
    source: 'note',
    messages: [],
    createdAt: 5,
    updatedAt: 6,
  });
  conversations.saveSession('c', turn);

  const changed = conversations.upsert({ id: 'c', createdAt: 7, updatedAt: 8 });
  expect(changed).toEqual({
    id: 'c',
    title: '',
    noteId: null,
    source: 'general',
    messages: [hello],
    createdAt: 5,
    updatedAt: 8,
  });
  expect(conversations.getById('c', { withTranscript: true })?.transcript).toEqual(turn.transcript);
});

test('a conversation needs an id', () => {
  expect(() => conversations.upsert({ id: '', title: 'x' })).toThrow('conversation.id is required');
  expect(conversations.getHeads()).toEqual([]);
});

test.each([
  { given: {}, title: 'Old', transcript: turn.transcript },
  { given: { transcript: null, title: null }, title: 'Old', transcript: [] },
  { given: { transcript: [1], title: '' }, title: '', transcript: [1] },
])('a turn with $given leaves the title "$title" and the transcript $transcript', (expected) => {
  conversations.upsert({ id: 'c', title: 'Old' });
  conversations.saveSession('c', turn);

  const saved = conversations.saveSession('c', { messages: [], updatedAt: 9, ...expected.given });
  const { title, transcript } = expected;
  expect(saved).toMatchObject({ title, transcript, messages: [], updatedAt: 9 });
  expect(conversations.getById('c', { withTranscript: true })).toEqual(saved);
});

test('a turn of an unknown conversation creates nothing', () => {
  expect(conversations.saveSession('c', turn)).toBeNull();
  expect(conversations.getById('c')).toBeNull();
});

test('a turn that cannot be written leaves the stored one', () => {
  conversations.upsert({ id: 'c' });
  conversations.saveSession('c', turn);

  expect(() => conversations.saveSession('c', { messages: [], transcript: [1n] })).toThrow(/BigInt/);
  expect(conversations.getById('c')?.messages).toEqual([hello]);
});

test('a conversation that cannot be read has no messages, and a new one no transcript', () => {
  for (const [id, messages] of Object.entries({ broken: '[{', record: '{"a":1}', empty: '' })) {
    conversations.upsert({ id });
    manager.getDatabase().prepare('UPDATE ai_conversations SET messages = ? WHERE id = ?').run(messages, id);
    expect(conversations.getById(id, { withTranscript: true })).toMatchObject({
      messages: [],
      transcript: null,
    });
  }
});

test('the list begins with the latest and carries no transcripts', () => {
  for (const [id, updatedAt] of Object.entries({ old: 1, new: 3, middle: 2 })) {
    conversations.upsert({ id });
    conversations.saveSession(id, { ...turn, updatedAt });
  }
  const list = conversations.getHeads();
  expect(list.map(({ id }) => id)).toEqual(['new', 'middle', 'old']);
  expect(list[0]).not.toHaveProperty('transcript');
});

test('deleting counts what was there', () => {
  for (const id of ['a', 'b', 'c']) conversations.upsert({ id });

  expect(conversations.delete('a')).toBe(true);
  expect(conversations.delete('a')).toBe(false);
  expect(conversations.deleteMany(['b', '', 'a'])).toBe(1);
  expect(conversations.deleteMany()).toBe(0);
  expect(conversations.getHeads().map(({ id }) => id)).toEqual(['c']);
});
