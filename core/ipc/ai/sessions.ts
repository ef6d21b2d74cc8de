import type { RequestChannel } from '../../../common/bridge';
import type { AssistantServices, ConversationSessionsContract } from '../../services/contracts/assistant';
import { getInstance as getLogger } from '../../services/LoggerService';
import type { AnyHandler, Handler, Sender } from '../../shell';
import { toFailure } from '../failures';
import { type HandlerEntry, registerIpcHandlers } from '../helpers';
import { NOT_READY } from './notReady';

/** A page that sends no turn at all learns from the sessions what is missing. */
const NO_TURN = { conversationId: '', content: '' };

/** The conversations that the core holds for all windows. */
export function registerSessions(services: AssistantServices): void {
  registerIpcHandlers([
    answer(services, 'ai:session-send', (sessions, turn) => sessions.send(turn ?? NO_TURN)),
    answer(services, 'ai:session-cancel', (sessions, conversationId) => sessions.cancel(conversationId)),
    answer(services, 'ai:session-retry', (sessions, turn) => sessions.retry(turn ?? NO_TURN)),
    answer(services, 'ai:session-active-streams', (sessions) => ({
      success: true,
      data: sessions.activeStreams(),
    })),
    answer(services, 'ai:session-action-begin', (sessions, ...card) => sessions.beginAction(...card)),
    answer(services, 'ai:session-action-finish', (sessions, ...outcome) => sessions.finishAction(...outcome)),
    answer(services, 'ai:session-action-dismiss', async (sessions, conversationId, actionId) => {
      const dismissal = await sessions.dismissAction(conversationId, actionId);
      // The card itself keeps what a restored action needs.
      if (dismissal.success) await services.aiChatService?.consumePendingAction(actionId);
      return dismissal;
    }),
    answer(services, 'ai:session-action-restore', (sessions, ...card) => sessions.restoreAction(...card)),
    answer(services, 'ai:session-memory-reverted', (sessions, ...reply) =>
      sessions.markMemoryReverted(...reply),
    ),
  ]);
}

/** Like a channel's handler, with the sessions in place of the sender. */
type SessionRequest<Channel extends RequestChannel> =
  Handler<Channel> extends (sender: Sender, ...args: infer Args) => infer Answer
    ? (sessions: ConversationSessionsContract, ...args: Args) => Answer
    : never;

function answer<Channel extends RequestChannel>(
  services: AssistantServices,
  channel: Channel,
  request: SessionRequest<Channel>,
): HandlerEntry;
function answer(
  services: AssistantServices,
  channel: string,
  request: (sessions: ConversationSessionsContract, ...args: never[]) => unknown,
): { readonly channel: string; readonly handler: AnyHandler } {
  return {
    channel,
    handler: async (_sender: Sender, ...args: never[]) => {
      if (!services.conversationSessions) return NOT_READY;
      try {
        return await request(services.conversationSessions, ...args);
      } catch (error) {
        getLogger().error('ConversationSessions', `${channel} failed`, error);
        return toFailure(error);
      }
    },
  };
}
