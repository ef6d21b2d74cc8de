import { beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import type { PendingAction } from '../../../common/types/ai/conversation';
import type { AIChatService } from '../../services/aichat';
import type { ServiceTable } from '../../services/serviceTable';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerSessions } from './sessions';
import { IDLE_CHAT, IDLE_SESSIONS } from './testAssistant';

const services: ServiceTable = {};
const { ask } = useTestPages(() => registerSessions(services));

const CARD: PendingAction = {
  actionId: 'a',
  name: 'create_note',
  label: '创建笔记',
  summary: '',
  args: {},
  context: null,
};
const DRAFT = { streamContent: '你', toolCalls: [], steps: [], activeTool: null };
const STREAM = { conversationId: 'c', requestId: 'r', draft: DRAFT };
const isCard = (conversationId: string, actionId: string) => conversationId === 'c' && actionId === 'a';

const consumePendingAction = vi.fn<AIChatService['consumePendingAction']>();

beforeEach(() => {
  // This mock outlives a single test because it is made once for the module, so its calls are
  // cleared here.
  consumePendingAction.mockReset();
  services.aiChatService = createStandIn({ ...IDLE_CHAT, consumePendingAction });
  // The answers depend on the arguments, so a handler that swaps or drops one gets a refusal and
  // its row below fails.
  services.conversationSessions = createStandIn({
    send: async ({ conversationId }) =>
      conversationId
        ? { success: true, requestId: 'r', content: '你好', pendingCards: 0 }
        : { success: false, error: '缺少会话 ID' },
    // Repeats the ID in the message, so that a row can show which ID arrived.
    retry: async ({ conversationId }) => ({ success: false, error: `对话不存在 ${conversationId}` }),
    cancel: (id) => (id === 'c' ? { success: true } : { success: false, error: '没有正在生成的回复' }),
    activeStreams: () => [STREAM],
    beginAction: (...card) =>
      isCard(...card)
        ? { success: true, action: CARD }
        : { success: false, error: '这张卡片已经执行过或已失效' },
    finishAction: async (conversationId, actionId, { success }) =>
      success && isCard(conversationId, actionId)
        ? { success: true }
        : { success: false, error: '对话或卡片不存在' },
    dismissAction: (...card) => ({ success: isCard(...card) }),
    restoreAction: (...card) => ({ success: isCard(...card) }),
    markMemoryReverted: (conversationId, requestId) => ({
      success: conversationId === 'c' && requestId === 'r',
    }),
  });
});

// Rows without arguments stand for a page that sends no turn. The handler puts an empty
// conversation ID in its place, so sending answers that the ID is missing, and retrying gives
// `'对话不存在 '` with nothing after the space. Streams are the one answer that the handler wraps in
// `data` itself.
it.each<[RequestChannel, unknown[], unknown]>([
  [
    'ai:session-send',
    [{ conversationId: 'c', content: '' }],
    { success: true, requestId: 'r', content: '你好', pendingCards: 0 },
  ],
  ['ai:session-send', [], failure('缺少会话 ID')],
  ['ai:session-retry', [{ conversationId: 'c' }], failure('对话不存在 c')],
  ['ai:session-retry', [], failure('对话不存在 ')],
  ['ai:session-cancel', ['c'], { success: true }],
  ['ai:session-cancel', ['x'], failure('没有正在生成的回复')],
  ['ai:session-active-streams', [], { success: true, data: [STREAM] }],
  ['ai:session-action-begin', ['c', 'a'], { success: true, action: CARD }],
  ['ai:session-action-begin', ['c', 'x'], failure('这张卡片已经执行过或已失效')],
  ['ai:session-action-finish', ['c', 'a', { success: true }], { success: true }],
  ['ai:session-action-finish', ['c', 'x', { success: true }], failure('对话或卡片不存在')],
  ['ai:session-action-restore', ['c', 'a'], { success: true }],
  ['ai:session-memory-reverted', ['c', 'r'], { success: true }],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('forgets the action of a card once the card is dismissed', async () => {
  // Card `x` is unknown, so the dismissal is refused and the pending action has to stay with the
  // chat service.
  expect(await ask('ai:session-action-dismiss', 'c', 'x')).toEqual({ success: false });
  expect(consumePendingAction).not.toHaveBeenCalled();
  expect(await ask('ai:session-action-dismiss', 'c', 'a')).toEqual({ success: true });
  // The chat service is given the action's ID alone, without the conversation.
  expect(consumePendingAction).toHaveBeenCalledExactlyOnceWith('a');
});

it('answers and logs what the sessions throw', async () => {
  // Replaces the sessions after registration, which works because handlers read the table at each
  // request. Here `cancel` throws.
  services.conversationSessions = createStandIn(IDLE_SESSIONS);
  expect(await ask('ai:session-cancel', 'c')).toEqual(failure('模型没有响应'));
  // The log entry names the channel, so that a failure can be traced to its request.
  expect(console.error).toHaveBeenCalledWith(
    '[ConversationSessions]',
    'ai:session-cancel failed',
    expect.any(Error),
  );
});
