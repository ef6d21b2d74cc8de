/*
 * Follows the assistant's memory through its life: a failed start without a model, recovery,
 * remembering and undoing, a change of model and an exit during indexing. One program, one model
 * hub and one scripted model server serve all three tests, and each test needs the state that the
 * one before it leaves. Answers are read over the bridge, mostly by polling, because loading and
 * indexing go on in the background.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ListedMemory } from '../../../common/types/ai/memory';
import type { MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import { MODEL_IDS, ModelHub } from '../../support/models/ModelHub';
import { callTool } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { BridgeConversation } from '../../support/screens/assistant';
import { waitFor } from '../../support/waitFor';

const OWNER = { userId: 'current_user' };
const server = useModelServer();
const hub = new ModelHub();
let program: Program;
let chat: BridgeConversation;

const status = () => chat.ask<MemoryEngineStatus>('mem0.status');

async function remembered(): Promise<string[]> {
  const list = { ...OWNER, options: { layer: 'profile' } };
  const { memories } = await chat.ask<{ readonly memories: ListedMemory[] }>('mem0.get', list);
  return memories.map(({ content }) => content);
}

beforeAll(async () => {
  await hub.start();
  // Set before the program starts, so that its very first download meets the error.
  hub.fault = () => 503;
  program = await startProgram({ env: { ZEZAR_MODEL_HOSTS: hub.url } });
  chat = new BridgeConversation(program.page);
  await chat.ask('ai.saveConfig', server.config());
});

afterAll(async () => {
  await program.stop();
  await hub.stop();
});

it('runs on without its model, and gets ready at the next try', async () => {
  await expect.poll(status).toMatchObject({ state: 'failed', error: '下载失败：HTTP 503' });
  // Written while the engine is down. The search below finds it all the same, once an index run
  // has caught up.
  await chat.ask('todos.create', { content: 'Buy espresso beans' });
  await program.page.evaluate(
    'told = []; void appBridge.mem0.onStatusChanged((now) => told.push(now.state))',
  );

  hub.fault = () => undefined;
  expect(await chat.ask('mem0.retryInit')).toEqual({ success: true });
  // The listener was set before the retry, so both states are recorded, and they must follow each
  // other directly.
  expect(await program.page.evaluate('told.join()')).toContain('loading,ready');
  await expect.poll(async () => (await status()).lastIndexedAt).not.toBeNull();
  expect(await chat.ask('mem0.search', { ...OWNER, query: 'coffee' })).toMatchObject({
    results: [{ source: 'user_todo' }],
  });
});

it('keeps what one conversation said for the next, warns of a similar memory, and undoes', async () => {
  // The first reply answers the user, the second is the list of memory operations drawn from the
  // conversation.
  server.reply(
    '好的。',
    JSON.stringify({ operations: [{ op: 'add', layer: 'profile', content: '用户只喝黑咖啡' }] }),
  );
  await chat.send('请记住我只喝黑咖啡', { scene: 'chat_panel' });
  // The updates are attached to the message after the answer, so they have to be waited for.
  const updates = await waitFor(
    'the memory',
    async () => (await chat.messages()).find((message) => message.role === 'assistant')?.memoryUpdates,
  );

  const next = new BridgeConversation(program.page, 'next');
  server.reply(
    callTool('read_skill', { skill: 'memory' }),
    callTool('add_memory', { content: '用户喝黑咖啡不加糖', category: 'preference' }),
    '请确认。',
  );
  await next.send('咖啡不加糖');
  // Requests 0 and 1 used up the two replies of the first conversation, so number 2 is the first
  // of the new one. The memory must already be in it, before any tool is called.
  expect(server.requests[2]?.text).toContain('用户只喝黑咖啡');
  const card = await next.lastCard();
  expect(card.memoryReview?.candidates).toContainEqual(
    expect.objectContaining({ content: '用户只喝黑咖啡' }),
  );
  // The new memory resembles an old one, so it is held back on a card that shows the old one. Only
  // the confirmation stores it.
  await next.confirm(card);
  expect(await remembered()).toEqual(['用户喝黑咖啡不加糖', '用户只喝黑咖啡']);

  // Takes back what the first conversation added, which is one entry. The later memory, confirmed
  // in the other conversation, must stay.
  expect(await chat.ask('mem0.revertChanges', updates)).toEqual({ success: true, reverted: 1 });
  expect(await remembered()).toEqual(['用户喝黑咖啡不加糖']);
});

it('moves to the second model, and quits cleanly in the middle of an index run', async () => {
  expect(await chat.ask('mem0.downloadModel', { modelId: MODEL_IDS.multilingual })).toEqual({
    success: true,
  });
  // The new model counts as in use only when no reindexing is left, since the search below depends
  // on it.
  await expect.poll(status).toMatchObject({ activeModel: MODEL_IDS.multilingual, reindex: null });
  expect(await chat.ask('mem0.search', { ...OWNER, query: 'latte' })).toMatchObject({
    results: { length: 2 },
  });

  await program.page.evaluate(`(async () => {
    await Promise.all(Array.from({ length: 100 }, (_, n) => appBridge.todos.create({ content: 'Task number ' + n })));
    void appBridge.mem0.migrateHistorical();
  })()`);
  await program.stop();
  expect(await program.exitCode).toBe(0);
});
