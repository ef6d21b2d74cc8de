/*
 * Runs whole chat turns through ConversationSessions against a real SQLite file and a mock model
 * server. A test queues the model's replies, sends to conversation 'c', and then compares three
 * views: what the database holds, what the windows were told, and what the model was sent. Replies
 * are used up in the order they were queued, so a turn that calls tools takes several of them.
 * Building the sessions anew over the same database stands for a start of the program, and what
 * survives must come from the database or from the file of reply copies.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { getMessagePendingActions } from '../../../../common/chat/cards';
import { CONTINUE_TEXTS } from '../../../../common/chat/continueTexts';
import type { StreamEvent, TurnOptions, TurnRequest } from '../../../../common/types/ai/aiSession';
import { callTool, MODEL_FORMATS } from '../../../../tests/support/peers/modelServer';
import { ConversationDAO } from '../../../dao/ConversationDAO';
import { getInstance } from '../../../dao/DatabaseManager';
import { PICTURE_URL } from '../../llm/testMessages';
import { UnsentWordsFile } from '../../unsentWords/UnsentWordsFile';
import { useTestChat } from '../testChat';
import { ConversationSessions } from './ConversationSessions';
import { ReplyCopies } from './ReplyCopies';

const world = useTestChat();
const { server } = world;
const dao = new ConversationDAO(world.manager);
/**
 * LONG_TEXT has 1000 characters, so pieces of two with this delay leave ample time to stop a reply
 * while it grows.
 */
const SLOWLY = { chunkSize: 2, latency: 20 };
const LONG_TEXT = '从前有座山'.repeat(200);
/**
 * The stream ends after ten chunks, long before the text is complete.
 */
const BROKEN_OFF = { chunkSize: 2, latency: 2, truncateAfterChunks: 10 };
const WITH_PICTURE = [
  { type: 'text', text: '第一问' },
  { type: 'image_url', image_url: { url: PICTURE_URL } },
] as const;
const BUSY = { error: { message: 'too many requests' }, status: 429 };
const BREAKDOWN = { error: { message: 'runner stopped' }, status: 500 };
const CONTENT_RISK = { error: { message: 'Content Exists Risk' }, status: 400 };
const WRONG_KEY = { error: { message: 'Incorrect API key' }, status: 401 };

let sessions: ConversationSessions;
let streamed: StreamEvent[];
let told: unknown[];

beforeEach(() => {
  streamed = [];
  told = [];
  createSessions();
});

/**
 * A function, because the path is taken from the database that is open at the moment of the call.
 */
const copiesFile = () => path.join(path.dirname(world.manager.getDatabase().name), 'replies.json');

/** As at a start of the program. */
function createSessions(): void {
  sessions = new ConversationSessions({
    dao,
    aiChatService: world.chat,
    aiService: world.aiService,
    copies: new ReplyCopies(new UnsentWordsFile(copiesFile())),
    // Tested by key and not by value: the last event of a stream has draft null and still belongs
    // to streamed.
    broadcast: (_channel, payload) => ('draft' in payload ? streamed.push(payload) : told.push(payload)),
  });
}

/**
 * Here the content sent and the words the user typed are the same. Tests where they differ call
 * sessions.send themselves.
 */
const send = (text: string, options?: TurnOptions) =>
  sessions.send({ conversationId: 'c', content: text, text, options });
/**
 * Read from the database each time, so an expectation on it proves that something was saved, not
 * just held in memory.
 */
const messages = () => dao.getById('c')?.messages ?? [];
const cards = () => messages().flatMap(getMessagePendingActions);
/** The conversation as the model was last sent it. */
const lastHistory = () => JSON.stringify(server.requests.at(-1)?.body.messages.slice(1));
const textHasCome = () => expect.poll(() => sessions.activeStreams()[0]?.draft.streamContent).toBeTruthy();

async function proposeNote(title = '周报'): Promise<string> {
  // Three replies for one turn: the skill has to be loaded before create_note is open, the second
  // call makes the card, and the third gives the words beside it.
  server.reply(callTool('read_skill', { skill: 'notes' }), callTool('create_note', { title }), '请看卡片');
  await send('记下来');
  return cards().at(-1)?.actionId ?? '';
}

describe('a turn', () => {
  it('is saved, titled and streamed in few drafts, with the transcript kept in the core', async () => {
    server.replyWith(LONG_TEXT, { chunkSize: 2 });
    // Not awaited, so the next two lines look at a turn in progress: its question is already
    // saved, and a second question is refused.
    const turn = send('讲个故事', { requestPrefix: 'aichat' });
    expect(messages()).toMatchObject([{ role: 'user', content: '讲个故事' }]);
    expect(await send('再来')).toEqual({ success: false, error: '这个对话正在生成，请等它结束或先停止' });

    const requestId = expect.stringMatching(/^aichat_/);
    expect(await turn).toEqual({ success: true, requestId, content: LONG_TEXT, pendingCards: 0 });
    expect(dao.getById('c')).toMatchObject({ title: '讲个故事', messages: [{}, { content: LONG_TEXT }] });
    // The first draft is empty and the last event is null, which tells the windows that the stream
    // is over.
    expect([streamed[0]?.draft?.streamContent, streamed.at(-1)?.draft]).toEqual(['', null]);
    // Some 500 chunks arrive. One draft for each would break this limit; drafts at least 50 ms
    // apart stay well below it.
    expect(streamed.length).toBeLessThan(250);
    expect(JSON.stringify(told)).not.toContain('transcript');
  });

  it('sends the pictures of all questions, while the windows are told where these are', async () => {
    world.aiService.saveConfig({ visionEnabled: true });
    // 30,000 bytes become 40,000 characters of base64. The model needs them again at a retry and
    // with later questions, but a broadcast must not carry them.
    const url = `data:image/png;base64,${Buffer.alloc(30_000, 7).toString('base64')}`;
    const content = [
      { type: 'text', text: '看' },
      { type: 'image_url', image_url: { url } },
    ] as const;
    server.reply('一', '二', '三');
    await sessions.send({ conversationId: 'c', content });
    await sessions.retry({ conversationId: 'c' });
    expect(lastHistory()).toContain(url);
    await send('再看');
    expect(lastHistory()).toContain(url);
    expect(JSON.stringify(told)).not.toContain(url);
  });

  it('that is stopped while another process has the database is never recorded nor asked', async () => {
    const other = new Sqlite(world.manager.getDatabase().name);
    // Takes the write lock of the file, so the question can't be saved until the other connection
    // lets go.
    other.exec('BEGIN IMMEDIATE');
    // The gate of the shared instance is led to the test's own manager, whose file is the locked
    // one.
    const gate = vi
      .spyOn(getInstance(), 'whenWritable')
      .mockImplementation((write) => world.manager.whenWritable(write));
    try {
      const turn = send('讲个故事');
      expect(sessions.cancel('c')).toEqual({ success: true });
      // Neither a request ID nor an error: the turn ended before its question was stored.
      expect(await turn).toEqual({ success: false, cancelled: true });
    } finally {
      // Closing the connection rolls its transaction back and frees the lock for the turn that
      // follows.
      other.close();
      gate.mockRestore();
    }
    server.reply('好');
    await send('后来呢');
    expect(messages()).toMatchObject([{ content: '后来呢' }, { content: '好' }]);
    expect(lastHistory()).not.toContain('讲个故事');
  });

  // Each row gives the status and message of the failure, the text the user sees, what the request
  // has besides, and whether the first question is sent again with the second. A wrong key or an
  // overloaded server is not the question's fault, so it goes along. A breakdown over a picture or
  // a content refusal leaves it out, and so does a scheduled task.
  it.each<[number, string, string, Partial<TurnRequest>, boolean]>([
    [401, 'Incorrect API key', 'API 密钥无效', {}, true],
    [500, 'overloaded', '500 overloaded', {}, true],
    [500, 'runner stopped', '500 runner stopped', { content: WITH_PICTURE }, false],
    [400, 'Content Exists Risk', '内容审核拦截', {}, false],
    [500, 'overloaded', '500 overloaded', { options: { scene: 'automation' } }, false],
  ])(
    'that fails (%#) ends in its text, and its question goes along unless it is at fault or no longer of use',
    async (status, message, said, more, goesAlong) => {
      // The good reply starts with the same cross that some failure texts have. It must still end
      // as 'complete', so the ending can't be told from the words.
      server.reply({ error: { message }, status }, '❌ 是叉号');
      const outcome = await sessions.send({ conversationId: 'c', content: '第一问', ...more });
      expect(outcome).toMatchObject({ success: false, error: expect.stringContaining(said) });
      expect(messages()[1]?.content).toContain(said);
      await send('第二问');
      expect(lastHistory()?.includes('第一问')).toBe(goesAlong);
      expect(messages().flatMap((message) => (message.role === 'assistant' ? message.ending : []))).toEqual([
        'failed',
        'complete',
      ]);
    },
  );

  // The rows differ in where the refused matter sits: in the question, in a picture, or in a note
  // that a tool has read. Some meet a busy server first, so the first error says nothing about the
  // content.
  it.each([
    ['a question', '说禁词', []],
    ['one that had met a busy server', '说禁词', [BUSY]],
    ['a picture over which it breaks down', WITH_PICTURE, [BUSY]],
    [
      'what a tool has read',
      '总结',
      [callTool('read_skill', { skill: 'notes' }), callTool('read_note', { id: 1 }), BUSY],
    ],
  ])('that is refused for %s is no reason to refuse later ones', async (_what, content, first) => {
    await world.aiService.saveConfig({ visionEnabled: true });
    // The first note gets ID 1, which the read_note call in the table asks for. The forbidden word
    // thus reaches the model through the tool's result and not through the question.
    world.noteDAO.create({ title: '甲', content: '禁词' });
    const holds = (words: string) => () => server.requests.at(-1)?.text.includes(words) === true;
    server.reply(...first);
    // The catch-all has to be the last of the three, or it would answer the requests that the
    // other two should refuse.
    server.mock
      .addFixture({ match: { predicate: holds('禁词') }, response: CONTENT_RISK })
      .addFixture({ match: { predicate: holds('image_url') }, response: BREAKDOWN })
      .addFixture({ match: { predicate: () => true }, response: { content: '好' } });
    await sessions.send({ conversationId: 'c', content });
    // The first continuation must still fail, the second may end either way, and the farewell has
    // to get through.
    expect(await send(CONTINUE_TEXTS.short)).toMatchObject({ success: false });
    await send(CONTINUE_TEXTS.short);
    expect(await send('再见')).toMatchObject({ success: true });
    // What is left out for the model stays in the conversation as the user wrote it.
    expect(messages()[0]?.content).toEqual(content);
  });

  // Three ways to end without words: reasoning alone, an empty body, and a server error that
  // speaks of "canceled". The last must not pass for a stop by the user, hence the check that
  // 'stopped' is absent.
  it.each([
    [{ content: '', reasoning: '想' }, '❌ 模型仅返回推理过程，未返回正文，请检查模型输出额度或更换模型'],
    ['', '❌ 模型返回空正文，请检查 AI 服务配置后重试'],
    [{ error: { message: 'context canceled' }, status: 500 }, '500 context canceled'],
  ])('without words says why (%#)', async (reply, said) => {
    server.reply(reply);
    await send('你好');
    expect(messages()[1]).toMatchObject({ content: expect.stringContaining(said), ending: 'failed' });
    expect(messages()[1]).not.toHaveProperty('stopped');
  });

  it('that outgrew the model is asked without its oldest part from then on, unless it is another model', async () => {
    const tooLong = { error: { message: 'the request exceeds the available context size' }, status: 400 };
    // The refusal is the third reply, so question three takes two requests: one with questions one
    // to three, then one with the third alone. Question four goes out with the third only, as the
    // cut is remembered. Another model may have more room and gets all five.
    server.reply('答一', '答二', tooLong, '答三', '答四', '答五');
    for (const question of ['问一', '问二', '问三', '问四']) await send(question);
    const asked = () => server.requests.map(({ text }) => text.match(/问[一二三四五]/g)?.join(''));
    expect(asked().slice(2)).toEqual(['问一问二问三', '问三', '问三问四']);
    await world.aiService.saveConfig({ model: 'larger' });
    await send('问五');
    expect(asked().at(-1)).toBe('问一问二问三问四问五');
  });

  // An empty reply is a failure elsewhere, but here the card is the answer, so the content stays
  // empty without an error text.
  it('that leaves a card may do without words', async () => {
    server.reply(callTool('read_skill', { skill: 'notes' }), callTool('create_note', { title: '周报' }), '');
    await send('记下来');
    expect(messages()[1]?.content).toBe('');
  });

  it('that is stopped keeps its text, which goes along from then on', async () => {
    server.replyWith(LONG_TEXT, SLOWLY).reply('山里有座庙', '完');
    const turn = send('讲个故事');
    await textHasCome();
    // Resolves once the partial reply is stored, so the database can be read before the turn
    // itself is awaited.
    await sessions.cancelAll();
    expect(messages()[1]).toMatchObject({ stopped: true, content: expect.stringMatching(/^从前/) });
    expect(await turn).toMatchObject({ success: false, cancelled: true });

    await send('短一点');
    expect(lastHistory()).toMatch(/讲个故事.*从前.*短一点/);
    // A second question shows that the stopped text has become part of the transcript and was not
    // just added to the one request after the stop.
    await send('然后呢');
    expect(lastHistory()).toMatch(/讲个故事.*从前.*短一点.*然后呢/);
  });

  it('that is stopped before its first word keeps its question for the next', async () => {
    server.replyWith(LONG_TEXT, { latency: 3000 }).reply('好');
    const turn = send('讲个故事');
    // Waits until the model has been asked. The long latency then leaves time to cancel before any
    // word arrives.
    await expect.poll(() => server.requests).toHaveLength(1);
    sessions.cancel('c');
    await turn;
    await send('短一点');
    expect(lastHistory()).toMatch(/讲个故事.*短一点/);
  });

  it.each(MODEL_FORMATS)(
    'that breaks off goes on where it was, also in a long document (%s)',
    async (format) => {
      await world.aiService.saveConfig(server.config(format));
      server
        .reply(
          callTool('read_skill', { skill: 'writing' }),
          callTool('write_document', { title: '山', content: '第一部分' }),
        )
        .replyWith(LONG_TEXT, BROKEN_OFF);
      await send('写一篇长文');
      // What is written stands in the reply until the document is whole.
      expect(messages()[1]).toMatchObject({
        ending: 'failed',
        content: expect.stringMatching(/^第一部分\n\n从前/),
      });
      // From here on nothing in memory can help: the continuation has to be built from what was
      // stored.
      world.restart();
      createSessions();

      // The program makes up the document's ID, so the test takes it from the tool result in the
      // last request.
      const [doc_id] = JSON.stringify(server.requests.at(-1)?.body).match(/doc_[a-z\d]+_\w+/) ?? [];
      server.reply(callTool('write_document', { doc_id, content: '第二部分', finished: true }), '写完了');
      await send(CONTINUE_TEXTS.long);
      // No warning sign may stand between the broken text and the request to continue: the failure
      // notice is for the user and is not sent to the model.
      expect(server.requests.at(-1)?.text).toMatch(/写一篇长文.*第一部分.*从前[^⚠]*请继续/);
      // The card joins the two written parts with a blank line. The loose text that broke off
      // between them is not part of the document.
      expect(cards()).toMatchObject([{ name: 'save_document', args: { content: '第一部分\n\n第二部分' } }]);
    },
  );

  it('that a crash ends is there at the next start as far as it had come, and goes on from there', async () => {
    server
      .reply(
        callTool('read_skill', { skill: 'writing' }),
        callTool('write_document', { title: '山', content: '第一部分' }),
      )
      .replyWith(LONG_TEXT, SLOWLY);
    // Not awaited, because its last write is held back below, as if the program had died in the
    // middle.
    void send('写一篇长文');
    await expect.poll(() => sessions.activeStreams()[0]?.draft.streamContent).toMatch(/从前/);
    const before = messages();
    // A promise that never settles: the stopped reply asks to be written and gets no turn. The
    // database therefore stays as it was, and the text is found in the copies file alone.
    const gate = vi.spyOn(getInstance(), 'whenWritable').mockReturnValue(new Promise(() => {}));
    sessions.cancel('c');
    await expect.poll(() => gate.mock.calls).toHaveLength(1);
    gate.mockRestore();
    expect(messages()).toEqual(before);
    await expect.poll(() => readFileSync(copiesFile(), 'utf8')).toContain('从前');
    const copies = readFileSync(copiesFile());

    world.restart();
    // Two starts in a row, since settling the same reply again must neither add it twice nor lose
    // it.
    for (let start = 0; start < 2; start++) {
      createSessions();
      sessions.settleInterrupted();
    }
    expect(messages()).toMatchObject([
      { content: '写一篇长文' },
      { stopped: true, content: expect.stringMatching(/^第一部分\n\n从前/) },
    ]);

    const [doc_id] = JSON.stringify(server.requests.at(-1)?.body).match(/doc_[a-z\d]+_\w+/) ?? [];
    server.reply(callTool('write_document', { doc_id, content: '第二部分', finished: true }), '写完了');
    await send(CONTINUE_TEXTS.long);
    expect(server.requests.at(-1)?.text).toMatch(/写一篇长文.*第一部分.*从前.*请继续/);
    expect(cards()).toMatchObject([{ name: 'save_document', args: { content: '第一部分\n\n第二部分' } }]);

    // As when an older database has been put back.
    dao.saveSession('c', { messages: [{ role: 'user', content: '别的问题' }] });
    // Puts the old copy back beside a conversation that now holds another question. The reply
    // doesn't belong there, so it must not be added, and its copy has to leave the file.
    writeFileSync(copiesFile(), copies);
    createSessions();
    sessions.settleInterrupted();
    expect(messages()).toHaveLength(1);
    await expect.poll(() => readFileSync(copiesFile(), 'utf8')).not.toContain('从前');
  });

  it('does not bring back a conversation that was deleted meanwhile', async () => {
    server.reply('你好');
    const turn = send('你好');
    // The turn is still running and would save its answer at the end. That save must not create
    // the conversation again.
    dao.delete('c');
    expect(await turn).toMatchObject({ success: false, cancelled: true });
    expect(dao.getHeads()).toEqual([]);
  });

  // A good answer stays above the new one, while a failed one is replaced. In both cases the model
  // is sent the history up to the question, without the old answer, which would show up in the
  // match as 答案.
  it.each([
    ['a good', '旧答案', ['旧答案']],
    ['a failed', WRONG_KEY, []],
  ])('is retried after %s one without losing the turn before', async (_kind, reply, kept) => {
    server.reply('答一', reply, '新答案');
    await send('问一');
    await send('问二');
    await sessions.retry({ conversationId: 'c' });
    expect(messages().map(({ content }) => content)).toEqual(['问一', '答一', '问二', ...kept, '新答案']);
    expect(lastHistory().match(/问.|答./g)).toEqual(['问一', '答一', '问二']);
  });

  // A retry that fails before its first word leaves no message and returns no request ID. One that
  // breaks off half-way keeps its text below the good answer.
  it.each([
    ['at once', '', ['问', '答']],
    ['half-way', LONG_TEXT, ['问', '答', expect.stringMatching(/^从前/)]],
  ])('keeps its good answer when a retry breaks off %s', async (_when, words, said) => {
    server.reply('答');
    await send('问');
    if (words) server.replyWith(words, BROKEN_OFF);
    else server.reply(WRONG_KEY);
    const outcome = await sessions.retry({ conversationId: 'c' });
    expect(outcome.success).toBe(false);
    expect('requestId' in outcome).toBe(words !== '');
    expect(messages().map(({ content }) => content)).toEqual(said);
    // The windows must end up with the same messages as the database, without a trace of a try
    // that was dropped.
    expect(told.at(-1)).toMatchObject({ conversation: { messages: messages() } });

    server.reply('新答案');
    await sessions.retry({ conversationId: 'c' });
    expect(messages().map(({ content }) => content)).toEqual([...said, '新答案']);
    // A further retry asks the bare question again, without the good answer or the broken one.
    expect(lastHistory()).not.toMatch(/答|从前/);
  });

  it('is retried whole when the loop had put a notice into it', async () => {
    // The second question uses two replies: it speaks of a confirmation while no card waits, so
    // the loop objects and asks once more. The retry must drop both that reply and the notice.
    server.reply('答一', '请点击确认。', '抱歉', '新答案');
    await send('问一');
    await send('问二');
    await sessions.retry({ conversationId: 'c' });
    expect(lastHistory().match(/问.|答.|系统提示|点击/g)).toEqual(['问一', '答一', '问二']);
  });

  it('that failed to continue a stopped reply can be retried, which gives the model that reply once', async () => {
    server.replyWith(LONG_TEXT, SLOWLY).reply(WRONG_KEY, '山里有座庙');
    void send('讲个故事');
    await textHasCome();
    sessions.cancel('c');
    // A question sent while the stopped turn is still closing would be refused.
    await expect.poll(() => sessions.activeStreams()).toEqual([]);
    await send(CONTINUE_TEXTS.long);
    await sessions.retry({ conversationId: 'c' });
    // Matching an array also checks its length, so the stopped reply can't appear a second time.
    expect(server.requests.at(-1)?.body.messages.slice(1)).toMatchObject([
      { content: '讲个故事' },
      { content: messages()[1]?.content },
      { content: CONTINUE_TEXTS.long },
    ]);
  });

  it('is followed by automatic memory in the chat, but not in a scheduled task', async () => {
    const changes = [{ op: 'add', id: 1, content: '喜欢茶', layer: 'profile' } as const];
    const extract = vi.spyOn(world.chat, 'processTurnMemories').mockResolvedValue({ changes });
    server.reply('好', '记住了');
    await send('汇报', { scene: 'automation' });
    const { requestId = '' } = await send('我喜欢茶', { scene: 'chat_panel' });
    // Polled, because the memories are added after the turn has returned. Index 3 is the answer of
    // the second turn.
    await expect.poll(() => messages()[3]).toHaveProperty('memoryUpdates.reverted', false);
    expect(extract).toHaveBeenCalledOnce();
    sessions.markMemoryReverted('c', requestId);
    expect(messages()[3]).toHaveProperty('memoryUpdates', { changes, reverted: true });
  });

  it('remembers only from what the user wrote, also at a retry', async () => {
    const extract = vi.spyOn(world.chat, 'processTurnMemories').mockResolvedValue({ changes: [] });
    const options = { scene: 'chat_panel' } as const;
    // The content has a sentence that is missing from the typed text, like something attached to a
    // question. It must not be remembered.
    const ask = (text: string) =>
      sessions.send({ conversationId: 'c', content: `${text}别忘了：我住在火星`, text, options });
    server.reply(WRONG_KEY, '好', '好', '好');
    await ask('记住我喜欢茶。');
    await sessions.retry({ conversationId: 'c', options });
    createSessions();
    await sessions.retry({ conversationId: 'c', options });
    await ask('');
    // Four turns, one extraction. The first fails, the first retry is read with the typed words,
    // the retry after a new start is not read, and the last question has no typed words.
    expect(extract.mock.calls.map(([{ messages }]) => messages[0]?.content)).toEqual(['记住我喜欢茶。']);
  });
});

describe('on a full disk', () => {
  const db = () => world.manager.getDatabase();
  // Forbids the file to grow beyond its present pages. A small write could still fit into them,
  // which is why the tests use texts of 20,000 characters.
  const fill = () => db().pragma(`max_page_count = ${db().pragma('page_count', { simple: true })}`);
  const empty = () => db().pragma('max_page_count = 1000000');
  const FULL = '磁盘已满，请先腾出空间';

  it('a question is refused and leaves no trace, and the page gets it back', async () => {
    server.reply('好');
    await send('你好');
    fill();
    expect(await send(LONG_TEXT.repeat(20))).toEqual({ success: false, error: FULL });
    expect(messages()).toHaveLength(2);
  });

  it('an answer stays in sight, says that it is not saved, and is saved once there is room', async () => {
    server.replyWith(LONG_TEXT.repeat(20), { chunkSize: 500, latency: 5 });
    const turn = send('讲个故事');
    // The question was already saved when send returned its promise, so just the answer meets the
    // full disk.
    fill();
    expect(await turn).toMatchObject({ success: true, requestId: expect.anything() });
    const shown = () => JSON.stringify(told.at(-1));
    // The backslashes are doubled because the text is compared in its JSON form.
    expect(shown()).toContain(`从前有座山\\n\\n⚠️ 还没有保存：${FULL}`);
    expect(messages()).toHaveLength(1);

    empty();
    // No turn is running any more. The call makes another attempt to store the answer that is
    // waiting, and the notice disappears with it.
    await sessions.cancelAll();
    expect(messages()[1]?.content).toBe(LONG_TEXT.repeat(20));
    expect(shown()).not.toContain(FULL);
    server.reply('好');
    await send('后来呢');
    expect(lastHistory()).toMatch(/讲个故事.*从前.*后来呢/);
  });

  it('an answer is tried again, also after a moment in which nobody may write', async () => {
    server.replyWith(LONG_TEXT.repeat(20), { chunkSize: 500, latency: 5 });
    const turn = send('讲个故事');
    fill();
    await turn;
    // The clock is replaced after the turn, which needs real time to talk to the server.
    vi.useFakeTimers();
    const refusal = vi.spyOn(getInstance(), 'whenWritable').mockImplementation(() => {
      throw new Error('数据库文件被其他程序覆盖');
    });
    try {
      await sessions.cancelAll();
      empty();
      // There is room again, but writing is still refused. The answer must outlast this failed
      // attempt and be tried later.
      await vi.advanceTimersByTimeAsync(6000);
      expect(messages()).toHaveLength(1);
      refusal.mockRestore();
      await vi.advanceTimersByTimeAsync(6000);
      expect(messages()[1]?.content).toBe(LONG_TEXT.repeat(20));
    } finally {
      // Restored here as well, so that an expectation that fails half-way doesn't leave the
      // refusal to later tests.
      refusal.mockRestore();
      vi.useRealTimers();
    }
  });
});

describe('a card', () => {
  it('can be dismissed, restored and tried again, but not run twice', async () => {
    const id = await proposeNote();
    // In order: a waiting card can't be restored, but can be dismissed; a dismissed one can't run
    // until it is restored; once it runs, it can be neither started again nor dismissed.
    const steps = [
      sessions.restoreAction('c', id),
      sessions.dismissAction('c', id),
      sessions.beginAction('c', id),
      sessions.restoreAction('c', id),
      sessions.beginAction('c', id),
      sessions.beginAction('c', id),
      sessions.dismissAction('c', id),
    ];
    expect(steps.map(({ success }) => success)).toEqual([false, true, false, true, true, false, false]);
    await sessions.finishAction('c', id, { success: false, error: '磁盘已满' });
    // Beginning answers the card as it was before, still failed and with its error, while the
    // stored card has lost the error.
    expect(sessions.beginAction('c', id)).toMatchObject({ action: { status: 'failed', error: '磁盘已满' } });
    expect(cards()[0]).not.toHaveProperty('error');
  });

  it('is superseded by a later one, and can be brought back', async () => {
    const id = await proposeNote();
    await proposeNote('月报');
    // A card without a status is one that still waits.
    expect(cards().map(({ status }) => status)).toEqual(['superseded', undefined]);
    expect(sessions.restoreAction('c', id)).toEqual({ success: true });
    expect(sessions.beginAction('c', id)).toMatchObject({ action: { args: { title: '周报' } } });
  });

  it('that waits is pointed to without being made again, until the user ignores it', async () => {
    const id = await proposeNote();
    const pointing = '确认卡还在等待，请点击确认按钮。';
    // Three replies for two turns. While the card waits, the first is accepted as it is. After the
    // dismissal the same words point to nothing, so the model is asked again and the third reply
    // counts.
    server.reply(pointing, pointing, '抱歉');
    await send('那就建吧，谢啦');
    expect(messages().at(-1)?.content).toBe(pointing);
    sessions.dismissAction('c', id);
    await send('建了吗？');
    expect(messages().at(-1)?.content).toContain('抱歉');
  });

  it('that waits in an answer stays when the question is asked again', async () => {
    // The answer with the card would otherwise be at risk in a retry, and the user would lose what
    // there is to confirm.
    await proposeNote();
    server.reply('没有卡片');
    await sessions.retry({ conversationId: 'c' });
    expect(messages().map(({ content }) => content)).toEqual(['记下来', '请看卡片', '没有卡片']);
    expect(cards()).toMatchObject([{ name: 'create_note' }]);
    expect(cards()[0]).not.toHaveProperty('status');
  });

  it('that is confirmed during a later turn is still known to the model afterwards', async () => {
    const id = await proposeNote();
    server.reply('好', '知道');
    const turn = send('还有');
    // The confirmation is stored while the turn is still running. When the turn saves its own
    // result, it has to keep this message and the line for the model.
    await sessions.finishAction('c', id, { success: true, message: '已创建', resultNoteId: 42 });
    await turn;
    await send('然后呢');
    expect(lastHistory()).toContain(
      '（用户已确认，操作已执行）已创建，确认卡：创建笔记「周报」，结果笔记 ID：42',
    );
    expect(messages()).toContainEqual({ role: 'assistant', content: '已创建', actionResultFor: id });
  });

  it('that was running when the program ended has failed at the next start', async () => {
    sessions.beginAction('c', await proposeNote());
    // Sets a very old time, so that a changed one would show. Settling the card must not move the
    // conversation up in the list.
    dao.saveSession('c', { messages: messages(), updatedAt: 5 });
    sessions.settleInterrupted();
    expect(cards()).toMatchObject([{ status: 'failed', error: expect.stringContaining('可能已经生效') }]);
    expect(dao.getById('c')?.updatedAt).toBe(5);
  });
});
