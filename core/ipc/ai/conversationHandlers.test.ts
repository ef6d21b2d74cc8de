/*
 * Runs the conversation channels through the real service and DAO against a test database, so each
 * check covers the way from a page's request to the stored row and back. Before each test 'old' is
 * stored with a note, one message and a transcript, and 'new' with none of these. The cases then
 * read, change and delete the two, and the last one takes the table away.
 */
import { beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { ConversationDAO } from '../../dao/ConversationDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { ConversationService } from '../../services/conversations/ConversationService';
import type { ServiceTable } from '../../services/serviceTable';
import { useTestPages } from '../testPages';
import { registerConversationHandlers } from './conversationHandlers';

const manager = useTestDatabase();
const stored = new ConversationDAO(manager);
const services: ServiceTable = {};
const { ask } = useTestPages(() => registerConversationHandlers(services));

const SAID: readonly DisplayMessage[] = [{ role: 'user', content: '你好' }];

beforeEach(() => {
  services.conversationService = new ConversationService(stored);
  stored.upsert({ id: 'old', title: '旧', noteId: 7, createdAt: 1, updatedAt: 1 });
  stored.upsert({ id: 'new', title: '新', createdAt: 2, updatedAt: 2 });
  // Saved under the time 1, so 'old' still comes after 'new' in the list.
  stored.saveSession('old', { messages: SAID, transcript: [{ role: 'system' }], updatedAt: 1 });
});

// The note given as the number 7 reads back as '7'. No source was given: it is 'note' for the
// conversation with a note and 'general' for the other. The list counts messages where a single
// conversation carries them. Of the four ids in the first delete-many, only the two that exist are
// counted.
it.each<[RequestChannel, unknown[], unknown]>([
  [
    'conversation:get-all',
    [],
    success([
      {
        id: 'new',
        title: '新',
        noteId: null,
        source: 'general',
        messageCount: 0,
        createdAt: 2,
        updatedAt: 2,
      },
      { id: 'old', title: '旧', noteId: '7', source: 'note', messageCount: 1, createdAt: 1, updatedAt: 1 },
    ]),
  ],
  [
    'conversation:get',
    ['old'],
    success({
      id: 'old',
      title: '旧',
      noteId: '7',
      source: 'note',
      messages: SAID,
      createdAt: 1,
      updatedAt: 1,
    }),
  ],
  ['conversation:get', ['none'], success(null)],
  ['conversation:save', [{ title: '无名' }], failure('conversation.id 缺失')],
  ['conversation:save', [], failure('conversation.id 缺失')],
  ['conversation:delete', ['old'], success({ id: 'old', deleted: true })],
  ['conversation:delete', ['none'], success({ id: 'none', deleted: false })],
  ['conversation:delete-many', [['old', '', 'none', 'new']], success({ count: 2 })],
  ['conversation:delete-many', [], success({ count: 0 })],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('saves the title, the note and the source; what was said stays', async () => {
  const page = {
    id: 'old',
    title: '改名',
    noteId: null,
    source: 'task-planning',
    messages: [],
    updatedAt: 5,
  };
  // The page also sends an empty message list, an empty transcript and the creation time 5. None
  // of them is taken over: the stored message and the time 1 remain, while updatedAt becomes 5 and
  // the note is cleared.
  expect(await ask('conversation:save', { ...page, transcript: [], createdAt: 5 })).toEqual(
    success({ ...page, messages: SAID, createdAt: 1 }),
  );
  // Read through the DAO, because the answer to the page holds no transcript.
  expect(stored.getById('old', { withTranscript: true })?.transcript).toEqual([{ role: 'system' }]);
});

it('creates a conversation without messages', async () => {
  // Messages are dropped for a new conversation too, not just for one that already has some.
  expect(await ask('conversation:save', { id: 'next', messages: SAID })).toEqual(
    success(expect.objectContaining({ id: 'next', title: '', source: 'general', messages: [] })),
  );
});

it('answers and logs what the database has to say', async () => {
  // Without its table each statement fails for real, so no error has to be faked.
  manager.getDatabase().exec('DROP TABLE ai_conversations');
  const answers = [
    await ask('conversation:get-all'),
    await ask('conversation:save', { id: 'x' }),
    await ask('conversation:delete', 'x'),
    await ask('conversation:delete-many', ['x']),
  ];
  // The table's name in the text shows that the database's own message reaches the page.
  for (const answer of answers) expect(answer).toEqual(failure(expect.stringContaining('ai_conversations')));
  for (const action of ['获取', '保存', '删除', '批量删除']) {
    expect(console.error).toHaveBeenCalledWith(`${action} AI 会话失败:`, expect.any(Error));
  }
});
