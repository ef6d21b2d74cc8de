import { beforeEach, expect, it, vi } from 'vitest';
import type { ActionExecution } from '../../../common/types/ai/actionExecution';
import type { ServiceTable } from '../../services/serviceTable';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerActions } from './actions';
import { IDLE_CHAT } from './testAssistant';

const services: ServiceTable = {};
const pages = useTestPages(() => registerActions(services));
const { ask, askFromOther } = pages;

const ACTION = {
  id: 'a',
  label: '创建笔记',
  name: 'create_note',
  args: { content: '我的日记' },
  context: null,
};
const DONE: ActionExecution = { success: true, action: ACTION, result: { note_id: 7 } };
const GONE = { success: false, error: '待确认操作不存在或已过期' } as const;

const START = { type: 'step_start', stepId: 's', title: '写作' } as const;

/** Ends the action that runs. */
let finish: () => void;

beforeEach(() => {
  services.aiChatService = createStandIn({
    ...IDLE_CHAT,
    executePendingAction: async (actionId, _overrides, fallback, { onChunk, abortSignal }) => {
      if (actionId !== 'a' && !fallback) return GONE;
      onChunk?.(START);
      // Not a step, so the handler has to keep this chunk from the page.
      onChunk?.({ type: 'content', content: '好' });
      await new Promise<void>((resolve) => {
        finish = resolve;
        abortSignal?.addEventListener('abort', () => resolve());
      });
      return abortSignal?.aborted ? { success: false, error: '已取消' } : DONE;
    },
    consumePendingAction: async (actionId, fallback) =>
      actionId === 'a' || fallback ? { success: true, action: ACTION } : GONE,
  });
});

it('executes an action and tells its steps to the window that asked', async () => {
  const execution = askFromOther('ai:execute-pending-action', 'a');
  expect(pages.pushed('ai:action-progress')).toEqual([[1, { actionId: 'a', chunk: START }]]);
  finish();
  expect(await execution).toEqual(DONE);
  expect(console.log).toHaveBeenCalledWith('[AIChatService]', 'execute-pending-action', {
    actionId: 'a',
    name: 'create_note',
    success: true,
    noteId: 7,
  });
});

it.each(['ai:execute-pending-action', 'ai:consume-pending-action'] as const)(
  'changes no note while a window holds what cannot be saved: %s',
  async (channel) => {
    const flush = vi.fn().mockRejectedValue(new Error('磁盘已满'));
    pages.recording.pages.globals.set('__flushEditorSaves', flush);
    const card = { name: 'update_whiteboard', args: {}, context: null };
    // Execution takes overrides before the fallback, so the card stands one place later there.
    const given = channel === 'ai:execute-pending-action' ? ['a', null, card] : ['a', card];
    expect(await ask(channel, ...given)).toEqual({
      success: false,
      error: expect.stringContaining('磁盘已满'),
    });
    // A failed save in one window doesn't keep the others from being asked.
    expect(flush).toHaveBeenCalledTimes(pages.windows.length);
  },
);

it('stops an action for the window that executes it, and for no other', async () => {
  const execution = ask('ai:execute-pending-action', 'a');
  // Runs are found by window and id together, so the same id from another window matches nothing
  // and the action goes on.
  expect(await askFromOther('ai:cancel-pending-action', 'a')).toEqual({ success: false });
  expect(await ask('ai:cancel-pending-action', 'a')).toEqual({ success: true });
  expect(await execution).toEqual({ success: false, error: '已取消' });
  // The run left the set when its work ended, so a second stop finds nothing.
  expect(await ask('ai:cancel-pending-action', 'a')).toEqual({ success: false });
});

it('hands an action over to the page', async () => {
  expect(await ask('ai:consume-pending-action', 'a')).toEqual({ success: true, action: ACTION });
  expect(await ask('ai:consume-pending-action', 'b', ACTION)).toEqual({ success: true, action: ACTION });
  expect(await ask('ai:consume-pending-action', 'b')).toEqual(GONE);
  expect(console.log).toHaveBeenCalledWith('[AIChatService]', 'consume-pending-action', {
    actionId: 'b',
    success: false,
    error: GONE.error,
  });
  expect(await ask('ai:execute-pending-action', 'b')).toEqual(GONE);
});

it('answers and logs what the assistant throws', async () => {
  // Without the overrides from beforeEach both methods fail, and the error has to come back as an
  // answer.
  services.aiChatService = createStandIn(IDLE_CHAT);
  for (const request of ['execute', 'consume'] as const) {
    const answer = await ask(`ai:${request}-pending-action`, 'a');
    expect(answer).toEqual({ success: false, error: '模型没有响应' });
    expect(console.error).toHaveBeenLastCalledWith(
      '[AIChatService]',
      `${request}-pending-action failed`,
      expect.any(Error),
    );
  }
});
