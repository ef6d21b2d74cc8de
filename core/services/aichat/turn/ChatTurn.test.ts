/*
 * Runs whole turns against a model server that answers from a script, and checks both what was
 * sent to it and what came back. Tests queue answers with `server.reply`, one for each request
 * they expect, run one or more turns, then read `server.requests` by index, so an extra or missing
 * request shifts everything after it. Notes are written through `world.noteDAO`, which stands for
 * the user typing beside the chat.
 */
import { describe, expect, it, vi } from 'vitest';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import { callTool, callTools, MODEL_FORMATS } from '../../../../tests/support/peers/modelServer';
import { assistantMessage, userMessage } from '../../llm/messages';
import { TEST_MODEL } from '../../llm/testMessages';
import { useTestChat } from '../testChat';
import type { RunOptions, Turn } from './types';

const world = useTestChat();
const { server } = world;
const readNotesSkill = callTool('read_skill', { skill: 'notes' });
const ask = (options?: RunOptions) => world.chat.runTurn({ userContent: '你好', options });

// A turn that can't start tells its error twice, as a chunk for the page and as the result, and
// the empty list shows that nothing was sent.
it.each([
  [{ enabled: false }, 'AI功能未启用，请在设置中开启'],
  [{ apiKey: '' }, '请先在设置中配置API密钥'],
])('fails with %j before any request', async (config, error) => {
  await world.aiService.saveConfig(config);
  const chunks: ChatChunk[] = [];
  const result = await world.chat.runTurn({ userContent: '你好', onChunk: (chunk) => chunks.push(chunk) });
  expect(result).toEqual({ success: false, error, fullContent: '' });
  expect([chunks, server.requests]).toEqual([[{ type: 'error', content: error }], []]);
});

// The first turn takes requests 0 to 2: the guessed call, the skill, the reply. Request 1 carries
// the refusal back to the model. The second turn is therefore request 3, and offers `create_note`
// at once because its transcript holds the skill that was read.
it('refuses a tool until its skill is read, and opens it at once in later turns', async () => {
  server.reply(callTool('create_note', { title: '猜的' }), readNotesSkill, '好', '好');
  const first = await ask({ requireConfirmation: false });
  expect(server.requests[1]?.text).toContain('工具尚未开放或已禁用');
  expect(world.noteDAO.findRecent()).toEqual([]);

  await world.chat.runTurn({ userContent: '再来', transcript: first.success ? first.newMessages : [] });
  expect(server.requests[3]?.tools).toContain('create_note');
  expect(server.requests[3]?.tools).not.toContain('read_note_image');
});

// Request 1 answers three skills, two of which have no service here, hence two matches. Request 2
// carries the message of the thrown error, so a broken tool becomes something the model can read
// and the turn still succeeds.
it('tells the model of skills whose service is missing, and of a tool that throws', async () => {
  vi.spyOn(world.noteDAO, 'findById').mockImplementationOnce(() => {
    throw new Error('磁盘错误');
  });
  const skills = ['memory', 'web', 'notes'].map((skill) => ['read_skill', { skill }] as const);
  server.reply(callTools(...skills), callTool('read_note', { id: 1 }), '读不到');
  expect(await ask()).toMatchObject({ success: true, fullContent: '读不到' });
  expect(server.requests[1]?.text.match(/此技能当前未启用/g)).toHaveLength(2);
  expect(server.requests[2]?.text).toContain('磁盘错误');
});

// The reply speaks of a card that no tool made. With confirmation on, the model is asked once
// more, which makes two requests; with it off there are no cards to claim, and the first reply
// stands.
it.each([
  [true, 2],
  [false, 1],
])(
  'with confirmation %s takes %i requests when a card is only claimed',
  async (requireConfirmation, count) => {
    server.reply('请点击确认。', '抱歉');
    await ask({ requireConfirmation });
    expect(server.requests).toHaveLength(count);
  },
);

// Both replies end for length, so `truncated` is true each time. `outputLimitApplied` tells
// whether the limit was ours: without one `max_tokens` is left out of the body, and with the
// setting it is 500.
it('sends an output limit only when there is one', async () => {
  const cut = { content: '说到一半', finishReason: 'length' };
  server.reply(cut, cut);
  expect(await ask()).toMatchObject({ truncated: true, outputLimitApplied: false });
  await world.aiService.saveConfig({ limitMaxTokens: true, maxTokens: 500 });
  expect(await ask()).toMatchObject({ truncated: true, outputLimitApplied: true });
  expect(server.requests.map(({ body }) => body.max_tokens)).toEqual([undefined, 500]);
});

it('gives the pictures of a request to whiteboard cards alone', async () => {
  const url = 'data:image/png;base64,AAAA';
  // Of these four only one survives as a reference: the repeated picture counts once, and the web
  // address and the SVG are dropped.
  const pictures = [url, url, 'https://example.com/a.png', 'data:image/svg+xml;base64,AAAA'];
  server.reply(
    callTools(['read_skill', { skill: 'notes' }], ['read_skill', { skill: 'canvas' }]),
    callTools(['create_note', { title: '图' }], ['create_whiteboard', {}]),
    '好',
  );
  const results: string[] = [];
  await world.chat.runTurn({
    userContent: pictures.map((url) => ({ type: 'image_url', image_url: { url } })),
    onChunk: (chunk) => chunk.type === 'tool_end' && results.push(chunk.result),
  });
  // The first two results belong to `read_skill`, so the slice leaves the note card and the
  // whiteboard card, in the order of the calls.
  expect(results.slice(2).map((result) => JSON.parse(result).context)).toEqual([
    {},
    { referenceImages: [url] },
  ]);
  expect(server.requests[2]?.text).toContain('referenceImageCount');
});

// Both ways send the same system prompt and history. They differ in the tools: the stream offers
// `read_skill`, since no skill has been read yet, while the single answer offers none.
it('takes a plain history, with tools as a turn and without as one answer', async () => {
  const history = [
    { role: 'user', content: '问一' },
    { role: 'assistant', content: '答一' },
    { role: 'user', content: '问二' },
  ] as const;
  server.reply('答二', '答三');
  expect(await world.chat.chatStream(history)).toMatchObject({ success: true, fullContent: '答二' });
  expect(await world.chat.chat(history)).toMatchObject({ success: true, data: { content: '答三' } });

  const messages = [{ role: 'system', content: expect.stringContaining('你是 ZezarAI') }, ...history];
  expect(server.requests).toMatchObject([
    { tools: ['read_skill'], body: { messages } },
    { tools: [], body: { messages } },
  ]);
});

describe('a rewrite of a note that the user goes on writing', () => {
  // The note as the page would send it along, which counts as read by the model without any call
  // of `read_note`.
  const open = (id: number, content: string) => {
    const age = { timeLabel: '', stalenessLabel: '' };
    return { currentNote: { ...age, id, title: '', note_type: 'markdown', tags: '', content } } as const;
  };
  const rewrite = (id: number, content: string) => callTool('edit_note', { id, content });
  const cards = (chunks: readonly ChatChunk[]) =>
    chunks.flatMap((chunk) =>
      chunk.type === 'tool_end' && chunk.name === 'edit_note' ? JSON.parse(chunk.result) : [],
    );
  // Answers only the results of `edit_note`, parsed. Confirmation is left at its default, so an
  // accepted rewrite comes back as a card and is not written yet.
  async function turn(contextPackage: RunOptions['contextPackage'], userContent = '润色') {
    const chunks: ChatChunk[] = [];
    const options = { conversationId: 'one', contextPackage };
    await world.chat.runTurn({ userContent, options, onChunk: (chunk) => chunks.push(chunk) });
    return cards(chunks);
  }

  it('waits until the model has read what was typed during its reply', async () => {
    const { id } = world.noteDAO.create({ content: '旧' });
    // Changes the note while the model is answering, after the prompt with the old text has gone
    // out. The first rewrite is thus based on a text that is no longer there, and only the one
    // after `read_note` gets a card.
    const typeMeanwhile = () => {
      world.noteDAO.update(id, { content: '旧\n我又写了' });
      return rewrite(id, '新');
    };
    server.reply(
      readNotesSkill,
      typeMeanwhile,
      callTool('read_note', { id }),
      rewrite(id, '新\n我又写了'),
      '好',
    );
    const [refused, card] = await turn(open(id, '旧'));
    expect(refused).toEqual({ success: false, error: expect.stringContaining('重新读取') });
    expect(card).toMatchObject({ requiresConfirmation: true });
  });

  // What one turn learned of the note counts in the next. Once the card is executed the note holds
  // '新', the model's own words, so a second rewrite needs no new reading. The text the user then
  // adds makes the third one fail. Each turn reads the skill again because no transcript is handed
  // on.
  it('is refused when an earlier turn read the note, and not for what the model wrote itself', async () => {
    const { id } = world.noteDAO.create({ content: '旧' });
    server.reply(readNotesSkill, callTool('read_note', { id }), rewrite(id, '新'), '好');
    const [card] = await turn({});
    await world.chat.executePendingAction(card.actionId);
    server.reply(readNotesSkill, rewrite(id, '更新'), '好');
    expect(await turn({})).toMatchObject([{ requiresConfirmation: true }]);

    world.noteDAO.update(id, { content: '新\n我又写了' });
    server.reply(readNotesSkill, rewrite(id, '更新'), '好');
    expect(await turn({})).toMatchObject([{ success: false }]);
  });
});

describe('a history over the budget', () => {
  // 300 exchanges of about 900 characters each, some 270,000 in all. The number in each question
  // makes the oldest one, '问0。', easy to find in a request.
  const transcript = Array.from({ length: 300 }, (_, turn) => [
    userMessage(`问${turn}。${'长'.repeat(450)}`),
    assistantMessage('长'.repeat(450), TEST_MODEL),
  ]).flat();
  const goOn = (onChunk?: Turn['onChunk']) =>
    world.chat.runTurn({ transcript, userContent: '接着', onChunk });

  // Two turns make three requests: the summary, then a reply for each turn. The second turn reuses
  // the first one's summary. Only the summary request holds '问0。', and only the replies hold the
  // summary.
  it.each(MODEL_FORMATS)('is summed up once, outside of the reply and its messages (%s)', async (format) => {
    await world.aiService.saveConfig(server.config(format));
    server.reply('早期的要点', '好', '好');
    const chunks: ChatChunk[] = [];
    expect(await goOn((chunk) => chunks.push(chunk))).toMatchObject({
      fullContent: '好',
      newMessages: [{ content: '接着' }, { role: 'assistant' }],
    });
    expect(chunks[0]).toEqual({ type: 'tool_call_prepare', name: 'summarize_current_note_section' });
    await goOn();

    const holds = (words: string) => server.requests.map(({ text }) => text.includes(words));
    expect(holds('问0。')).toEqual([true, false, false]);
    expect(holds('早期的要点')).toEqual([false, true, true]);
  });

  // Request 0 is the failed summary and request 1 the reply, sent without the oldest question.
  it('loses its beginning when the summary fails, and the turn goes on', async () => {
    server.reply({ error: { message: 'Overloaded' }, status: 500 }, '好');
    expect(await goOn()).toMatchObject({ success: true, fullContent: '好' });
    expect(server.requests[1]?.text).not.toContain('问0。');
  });
});
