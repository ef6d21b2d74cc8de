import { beforeEach, describe, expect, it } from 'vitest';
import type { ServiceTable } from '../../services/serviceTable';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerGeneration } from './generation';
import { IDLE_CHAT, IDLE_SERVICE } from './testAssistant';

const services: ServiceTable = {};
const { ask, askFromOther } = useTestPages(() => registerGeneration(services));

const STOPPED = { success: false, error: '已停止生成' };
const GREETING = [{ role: 'user', content: '你好' }];

/** What the model is working on. Each piece ends when a test says so, or when it is stopped. */
let work: { readonly finish: () => void }[];

function toWork(signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    work.push({ finish: resolve });
    signal?.addEventListener('abort', () => resolve());
  });
}

beforeEach(() => {
  work = [];
  services.aiService = createStandIn({
    ...IDLE_SERVICE,
    chat: async (messages, { signal, temperature }) => {
      await toWork(signal);
      if (signal?.aborted) return { success: false, error: '已停止生成' };
      // One message at temperature 1 gives '1 1', at temperature 2 '1 2', which tells the answers
      // of the two windows apart.
      const content = `${messages.length} ${temperature}`;
      return { success: true, data: { content, usage: null, finishReason: 'stop' } };
    },
  });
  services.aiChatService = createStandIn({
    ...IDLE_CHAT,
    composeCanvas: async ({ request, abortSignal }) => {
      await toWork(abortSignal);
      abortSignal?.throwIfAborted();
      return { title: request };
    },
  });
});

describe('a chat request', () => {
  const chat = (options?: object) => ask('ai:chat', GREETING, options);

  it('runs once under its id, in each window', async () => {
    const first = chat({ requestId: 'r', temperature: 1 });
    const elsewhere = askFromOther('ai:chat', GREETING, { requestId: 'r', temperature: 2 });
    // Refused while the first still waits, although the other window could use the same id.
    expect(await chat({ requestId: 'r' })).toEqual({ success: false, error: '请求正在执行' });

    for (const { finish } of work) finish();
    expect(await first).toMatchObject({ success: true, data: { content: '1 1' } });
    expect(await elsewhere).toMatchObject({ success: true, data: { content: '1 2' } });

    const again = chat({ requestId: 'r' });
    // Finished entries stay in the list, so the newest request is the last one.
    work.at(-1)?.finish();
    expect(await again).toMatchObject({ success: true });
  });

  it('can be stopped by its own window alone', async () => {
    const first = chat({ requestId: 'r' });
    const elsewhere = askFromOther('ai:chat', GREETING, { requestId: 'r' });
    expect(await ask('ai:cancel-chat', 'r')).toEqual({ success: true });
    expect(await first).toEqual(STOPPED);
    // The second entry belongs to the other window. The stop didn't reach it, so it has to be
    // finished by hand.
    work[1]?.finish();
    expect(await elsewhere).toMatchObject({ success: true });
  });

  it('cannot be stopped without an id', async () => {
    const nameless = chat();
    // The answer is a success even though nothing was stopped; the nameless request goes on until
    // it is finished.
    expect(await ask('ai:cancel-chat')).toEqual({ success: true });
    work[0]?.finish();
    expect(await nameless).toMatchObject({ success: true });
  });

  it('answers what the model throws', async () => {
    services.aiService = createStandIn(IDLE_SERVICE);
    const failed = { success: false, error: '模型没有响应' };
    expect(await chat({ requestId: 'r' })).toEqual(failed);
    // The same error again, not the refusal of a running id: a request that fails gives its id
    // back.
    expect(await chat({ requestId: 'r' })).toEqual(failed);
  });
});

describe('a canvas', () => {
  const compose = (text: string) => ask('ai:compose-canvas', 'c', text);

  it('is answered with what the model drew', async () => {
    const canvas = compose('流程');
    work[0]?.finish();
    expect(await canvas).toEqual({ success: true, data: { title: '流程' } });
  });

  it('stays within reach when another one is asked for under the same id', async () => {
    // Unlike chat requests, canvases under one id run side by side.
    const [first, second, third] = [compose('1'), compose('2'), compose('3')];
    work[1]?.finish();
    expect(await second).toMatchObject({ success: true });
    // The second has ended by now, and the stop must still reach the older and the newer one.
    // Keeping a single run for each id would lose track of at least one of them.
    await ask('ai:cancel-chat', 'c');
    expect(await Promise.all([first, third])).toEqual([STOPPED, STOPPED]);
  });

  it('answers what goes wrong by itself', async () => {
    services.aiChatService = createStandIn(IDLE_CHAT);
    expect(await compose('')).toEqual({ success: false, error: '模型没有响应' });
  });
});
