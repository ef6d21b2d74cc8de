/*
 * Runs the chat session hook against a fake core and follows whole exchanges: sending, stopping,
 * refusal, confirming cards and streams already growing. Each case opens conversation 'a', which
 * the core pushes into the store, and then looks at what the hook returns, what the core was asked
 * and which alerts appeared. Answers that a case holds back let it look at the state in between.
 * The last case tests the holding of the active tool by itself, with a fake clock.
 */
import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { emptyDraft } from '../../../common/chat/draft';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { startFakeCore } from '../../api/fakeCore';
import { useAiSessionSync } from '../../store/useAiSessionSync';
import { useStore } from '../../store/useStore';
import { testCard } from '../cards/testCard';
import { useAiChatSession } from './useAiChatSession';
import { useHeldActiveTool } from './useHeldActiveTool';

const BUSY = '这个对话正在生成，请等它结束或先停止';
const HEAD = { id: 'a', title: '', noteId: null, source: 'general', createdAt: 1, updatedAt: 1 } as const;

// The store is shared by all cases, so it goes back to its initial state after the hook is
// unmounted; otherwise conversations and streams would leak into the next case.
afterEach(() => {
  cleanup();
  useStore.setState(useStore.getInitialState());
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Mounts the hook on conversation 'a'. The given answers are spread last and so override the
 * default one for cancelling, and show() rerenders the same hook with another conversation id.
 */
function open(answers: Parameters<typeof startFakeCore>[0], messages: readonly DisplayMessage[] = []) {
  const core = startFakeCore({ 'ai:session-cancel': () => ({ success: true }), ...answers });
  const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
  const { result, rerender } = renderHook(
    (conversationId: string) => {
      useAiSessionSync();
      return useAiChatSession({ conversationId, noteId: null, scene: 'chat_panel', requestPrefix: 'aichat' });
    },
    { initialProps: 'a' },
  );
  // Pushed only after mounting, when the sync hook is in place to take it into the store.
  act(() => core.push('ai:session-conversation', { conversation: { ...HEAD, messages } }));
  return { core, alert, result, show: rerender };
}

it('sends nothing after a stop during the preparation, and gives the message back', async () => {
  let answerTodos = () => {};
  const { core, alert, result } = open({
    'todo:getAll': () =>
      new Promise((resolve) => {
        answerTodos = () => resolve({ success: true, data: [] });
      }),
  });
  const onReturned = vi.fn();
  act(() => void result.current.send({ text: '看看我的待办', onReturned }));
  expect(result.current.loading).toBe(true);
  // One request is already out for this conversation, so a second send is turned down.
  expect(await result.current.send({ text: '再问' })).toBe(false);

  act(result.current.cancel);
  expect(result.current.loading).toBe(false);
  // The preparation completes only after the stop, and must then notice that its request was
  // cancelled.
  answerTodos();
  await waitFor(() => expect(onReturned).toHaveBeenCalledOnce());
  expect(core.asked('ai:session-send')).toEqual([]);
  expect(alert).not.toHaveBeenCalled();
});

// The requestId in the answer tells the two failures apart: without one the message was never
// taken on, so the user is told and gets it back; with one the turn had begun, and neither
// happens.
it.each([
  { what: 'a refusal', requestId: undefined, shown: 'a', notices: 1, returns: 1 },
  {
    what: 'a refusal in a conversation that was left',
    requestId: undefined,
    shown: 'b',
    notices: 1,
    returns: 1,
  },
  { what: 'a turn that failed', requestId: 'r', shown: 'a', notices: 0, returns: 0 },
])('after $what: $notices notices, $returns returns', async ({ requestId, shown, notices, returns }) => {
  const { alert, result, show } = open({
    'ai:session-send': () => ({ success: false, error: BUSY, requestId }),
  });
  const onReturned = vi.fn();
  const sending = result.current.send({ text: '你好', onReturned });
  // The switch comes while the send is still in progress. For 'a' it changes nothing.
  show(shown);
  await act(() => sending);
  expect(alert.mock.calls).toEqual(Array(notices).fill([BUSY]));
  expect(onReturned).toHaveBeenCalledTimes(returns);
  expect(result.current.loading).toBe(false);
});

it('shows a question until it is recorded or refused, and never twice', async () => {
  let refuse = () => {};
  const { core, result } = open({
    'ai:session-send': () =>
      new Promise((resolve) => {
        refuse = () => resolve({ success: false, error: BUSY });
      }),
  });
  const sending = result.current.send({ text: '你好' });
  const question = { role: 'user', content: '你好' } as const;
  // The preparation is asynchronous, so the request reaches the core some time after send() is
  // called.
  await waitFor(() => expect(core.asked('ai:session-send')).toHaveLength(1));
  // The store holds no question yet, and this one is appended from the outgoing request.
  expect(result.current.messages).toEqual([question]);
  // Now one user message is stored against zero before the request, so the appended copy is
  // dropped.
  act(() => core.push('ai:session-conversation', { conversation: { ...HEAD, messages: [question] } }));
  expect(result.current.messages).toEqual([question]);
  // With the count back at zero the question is appended again, until the refusal ends its
  // request.
  act(() => core.push('ai:session-conversation', { conversation: { ...HEAD, messages: [] } }));
  refuse();
  await act(() => sending);
  expect(result.current.messages).toEqual([]);
});

it('takes a word for a yes to each card in turn, and sends it to nobody', async () => {
  const cards = [testCard('add_memory'), testCard('schedule_task')];
  const { core, result, show } = open(
    {
      'ai:session-action-begin': (_conversation, id) => ({ success: true, action: testCard(id) }),
      'ai:execute-pending-action': (id) => ({ success: true, action: testCard(id), result: {} }),
      'ai:session-action-finish': () => ({ success: true }),
    },
    [{ role: 'assistant', content: '', actions: cards }],
  );
  expect(result.current.awaitingConfirm).toBe(true);
  const confirming = result.current.send({ text: '好的。' });
  // Leaving in the middle must not redirect the remaining cards: both are still begun for 'a'.
  show('b');
  await act(() => confirming);
  const run = ['ai:session-action-begin', 'ai:execute-pending-action', 'ai:session-action-finish'];
  // The first request lies outside the runs. The second card begins only after the first has
  // finished, as the order of channels shows.
  expect(core.requests.slice(1).map(({ channel }) => channel)).toEqual([...run, ...run]);
  expect(core.asked('ai:session-action-begin')).toEqual(cards.map(({ actionId }) => ['a', actionId]));
});

// Executing and dismissing are both refused. A card that still waits gives a notice for each, a
// running one gives a single notice.
it.each([
  ['still waits', undefined, 2],
  ['has been begun by another click', 'running', 1],
] as const)('tells of a refused yes while the card %s', async (_state, status, notices) => {
  const card = testCard('create_todos', { status });
  const refusal = { success: false, error: '磁盘已满' } as const;
  const { alert, result } = open(
    { 'ai:session-action-begin': () => refusal, 'ai:session-action-dismiss': () => refusal },
    [{ role: 'assistant', content: '', actions: [card] }],
  );
  await act(() => result.current.executeAction(card));
  act(() => result.current.dismissAction(card));
  await waitFor(() => expect(alert.mock.calls).toEqual(Array(notices).fill(['操作失败：磁盘已满'])));
});

it('shows a reply that was growing before the window opened, until it ends', async () => {
  const stream = { conversationId: 'a', requestId: 'r', draft: { ...emptyDraft(), streamContent: '正在' } };
  // The stream comes from the answer to the query for active streams, not from a push, as when a
  // window opens in the middle of a reply.
  const { core, result, show } = open({
    'ai:session-active-streams': () => ({ success: true, data: [stream] }),
  });
  await waitFor(() => expect(result.current).toMatchObject({ loading: true, streamContent: '正在' }));
  // Seen from 'b', the same stream counts as a background one.
  show('b');
  expect(result.current).toMatchObject({ loading: false, streamContent: '', backgroundStreamingId: 'a' });
  // A null draft marks the end of a stream.
  act(() => core.push('ai:session-stream', { ...stream, draft: null }));
  expect(result.current.backgroundStreamingId).toBeNull();
});

it('shows a quick tool for a second and a half', () => {
  vi.useFakeTimers();
  const { result, rerender } = renderHook<string | null, string | null>(useHeldActiveTool, {
    initialProps: 'read_note',
  });
  // The hold counts from the tool's start, not its end: 200 ms at work leave 1300, so it is still
  // there at 1499 and gone at 1500.
  act(() => vi.advanceTimersByTime(200));
  rerender(null);
  act(() => vi.advanceTimersByTime(1299));
  expect(result.current).toBe('read_note');
  act(() => vi.advanceTimersByTime(1));
  expect(result.current).toBeNull();
});
