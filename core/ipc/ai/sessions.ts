/*
 * Registers the channels through which windows work with the conversations held in the core.
 * `answer` wraps each request: it finds the sessions, passes them on with the sender, and turns a
 * throw into a logged failure. Cards whose action has begun are also watched by `RunningCards`
 * until they finish, and its callback records a card as interrupted.
 */
import type { RequestChannel } from '../../../common/bridge';
import { INTERRUPTED } from '../../services/aichat/sessions/CardStatuses';
import type { ConversationSessions } from '../../services/aichat/sessions/ConversationSessions';
import { getInstance as getLogger } from '../../services/LoggerService';
import type { ServiceTable } from '../../services/serviceTable';
import type { AnyHandler, Handler, Sender } from '../../shell';
import { toFailure } from '../failures';
import { type HandlerEntry, registerIpcHandlers } from '../helpers';
import { NOT_READY } from './notReady';
import { RunningCards } from './RunningCards';

/** A page that sends no turn at all learns from the sessions what is missing. */
const NO_TURN = { conversationId: '', content: '' };

/** The conversations that the core holds for all windows. */
export function registerSessions(services: ServiceTable): void {
  // Catches its own errors, because it isn't the answer to a page's request. The write goes
  // through `whenWritable`, and the sessions are looked up only when that runs its callback.
  const runningCards = new RunningCards(async (...card) => {
    try {
      await services.dbManager?.whenWritable(() =>
        services.conversationSessions?.finishAction(...card, INTERRUPTED),
      );
    } catch (error) {
      getLogger().error('ConversationSessions', 'interrupted card not recorded', error);
    }
  });

  registerIpcHandlers([
    answer(services, 'ai:session-send', ({ sessions }, turn) => sessions.send(turn ?? NO_TURN)),
    answer(services, 'ai:session-cancel', ({ sessions }, conversationId) => sessions.cancel(conversationId)),
    answer(services, 'ai:session-retry', ({ sessions }, turn) => sessions.retry(turn ?? NO_TURN)),
    answer(services, 'ai:session-active-streams', ({ sessions }) => ({
      success: true,
      data: sessions.activeStreams(),
    })),
    answer(services, 'ai:session-action-begin', async ({ sessions, sender }, ...card) => {
      // Watched only after a successful beginning. A refused card, such as one that was already
      // run, isn't this window's to finish, and watching it could overwrite its outcome with an
      // interruption.
      const beginning = await sessions.beginAction(...card);
      if (beginning.success) runningCards.watch(sender.window, ...card);
      return beginning;
    }),
    answer(services, 'ai:session-action-finish', ({ sessions }, conversationId, actionId, outcome) => {
      // Released before the outcome is recorded, so the watch has ended by the time `finishAction`
      // runs.
      runningCards.release(conversationId, actionId);
      return sessions.finishAction(conversationId, actionId, outcome);
    }),
    answer(services, 'ai:session-action-dismiss', async ({ sessions }, conversationId, actionId) => {
      // The sessions decide first. If they refuse, the pending action stays, and the card can
      // still be used.
      const dismissal = await sessions.dismissAction(conversationId, actionId);
      // The card itself keeps what a restored action needs.
      if (dismissal.success) await services.aiChatService?.consumePendingAction(actionId);
      return dismissal;
    }),
    answer(services, 'ai:session-action-restore', ({ sessions }, ...card) => sessions.restoreAction(...card)),
    answer(services, 'ai:session-memory-reverted', ({ sessions }, ...reply) =>
      sessions.markMemoryReverted(...reply),
    ),
  ]);
}

/**
 * Made anew for each request, after the check that the sessions exist, so handlers needn't check
 * again.
 */
interface Asking {
  readonly sessions: ConversationSessions;
  readonly sender: Sender;
}

/** Like a channel's handler, with the sessions beside the sender. */
type SessionRequest<Channel extends RequestChannel> =
  Handler<Channel> extends (sender: Sender, ...args: infer Args) => infer Answer
    ? (asking: Asking, ...args: Args) => Answer
    : never;

/**
 * The signature that callers see: it ties the arguments and the answer of `request` to the
 * channel's own types.
 */
function answer<Channel extends RequestChannel>(
  services: ServiceTable,
  channel: Channel,
  request: SessionRequest<Channel>,
): HandlerEntry;
/**
 * The implementation works for any channel and so gives up those types; `never[]` lets it accept
 * handlers with any parameters.
 */
function answer(
  services: ServiceTable,
  channel: string,
  request: (asking: Asking, ...args: never[]) => unknown,
): { readonly channel: string; readonly handler: AnyHandler } {
  return {
    channel,
    handler: async (sender: Sender, ...args: never[]) => {
      // Checked at each request and not at registration, so the channels work as soon as the
      // sessions are set. Until then pages get a fixed answer, and nothing is logged.
      if (!services.conversationSessions) return NOT_READY;
      try {
        // The `await` brings rejections of asynchronous requests into the `catch`, along with what
        // synchronous ones throw.
        return await request({ sessions: services.conversationSessions, sender }, ...args);
      } catch (error) {
        getLogger().error('ConversationSessions', `${channel} failed`, error);
        return toFailure(error);
      }
    },
  };
}
