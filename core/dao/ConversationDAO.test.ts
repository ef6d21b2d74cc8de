/*
 * Checks which parts of a stored conversation each write of ConversationDAO may touch, and what
 * comes back when the stored text can't be read. Metadata goes in through upsert and turns through
 * saveSession, which needs the row that upsert has made. Results are compared with a fresh read,
 * and where the DAO would never write such a value the tests change the table directly. The last
 * test follows a picture out of the JSON, into its own table and back.
 */
import { expect, test } from 'vitest';
import { ConversationDAO } from './ConversationDAO';
import { useTestDatabase } from './testDatabase';

/**
 * The tests use the id "c" again and again and count whole lists, so they rely on an empty
 * database at the start of each.
 */
const manager = useTestDatabase();
const conversations = new ConversationDAO(manager);

const hello = { role: 'user', content: 'Hello' } as const;
const turn = { messages: [hello], transcript: [{ role: 'user', content: [{ type: 'text' }] }] };

test('metadata changes leave alone what was said', () => {
  // The number 42 comes back as the text "42", and since no source is given, having a note makes
  // it "note".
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

  // Metadata is replaced as a whole: the title and note left out here are reset, and the source
  // falls back to "general". Only created_at is missing from the update, so it stays 5 although 7
  // is given.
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

// A value left out reaches SQL as NULL, and coalesce keeps the old one. A transcript of null is
// written as an empty list before that, so it does replace. For the title, null and left out mean
// the same.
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

  // The messages alone could be written. The BigInt makes JSON.stringify throw while the
  // parameters are still being built, so the UPDATE never runs.
  expect(() => conversations.saveSession('c', { messages: [], transcript: [1n] })).toThrow(/BigInt/);
  expect(conversations.getById('c')?.messages).toEqual([hello]);
});

test('a conversation that cannot be read has no messages, and a new one no transcript', () => {
  // One text is cut off, one is valid JSON but no list. The transcript was never set, so it reads
  // as null and not as an empty list.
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
  // The order of insertion differs from the expected one, so only sorting by updated_at can pass.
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
  // Only "b" is still there to delete, so three ids count as one.
  expect(conversations.deleteMany(['b', '', 'a'])).toBe(1);
  expect(conversations.deleteMany()).toBe(0);
  expect(conversations.getHeads().map(({ id }) => id)).toEqual(['c']);
});

test('pictures are stored once, beside the text, and come back as they were', () => {
  // 1,000,000 bytes become 1,333,336 characters of base64. That is above the 10,000 from which a
  // picture is taken out, and makes the messages large enough for settlePictures to look at them.
  const data = Buffer.from('photo'.repeat(200_000)).toString('base64');
  const url = `data:image/png;base64,${data}`;
  const asked = { role: 'user', content: [{ type: 'image_url', image_url: { url } }] } as const;
  // The same picture stands in a card's arguments, where it must stay, and among its reference
  // images, where an address takes its place.
  const card = { args: { picture: url }, context: { referenceImages: [url] } };
  const messages = [asked, { role: 'assistant', content: `看 ${url}`, actions: [card] }] as never[];
  const transcript = [{ role: 'user', content: [{ type: 'image', mimeType: 'image/png', data }] }];
  const stands = expect.stringMatching(/^app:\/\/conversation-pictures\/\w{64}\.png$/);
  const count = () =>
    manager.getDatabase().prepare('SELECT count(*) FROM conversation_pictures').pluck().get();
  conversations.upsert({ id: 'c' });
  // As earlier versions stored them.
  manager
    .getDatabase()
    .prepare('UPDATE ai_conversations SET messages = ?, transcript = ?, updated_at = 5')
    .run(JSON.stringify(messages), JSON.stringify(transcript));
  conversations.settlePictures('c');

  const stored = conversations.getById('c', { withTranscript: true });
  expect(stored).toMatchObject({
    updatedAt: 5,
    messages: [
      { content: [{ image_url: { url: stands } }] },
      {
        content: `看 ${url}`,
        actions: [{ args: { picture: url }, context: { referenceImages: [stands] } }],
      },
    ],
    transcript: [{ content: [{ type: 'image', mimeType: 'image/png', data: stands }] }],
  });
  // Three places were replaced, but the name is the hash of the bytes, so they share one row.
  expect(count()).toBe(1);
  const [address = ''] = JSON.stringify(stored?.messages).match(/app:[^"]+/) ?? [];
  expect(conversations.pictures.open(address)).toBe(url);

  conversations.delete('c');
  expect(count()).toBe(0);
  // The pictures are taken out before the UPDATE finds no row. Their INSERT selects from
  // ai_conversations, so without the conversation it stores nothing.
  expect(conversations.saveSession('c', { messages })).toBeNull();
  expect(count()).toBe(0);
});
