import { ask, listener, request } from '../bridgeMembers';
import type { ActiveStream, StreamEvent, TurnOptions, TurnOutcome, TurnRequest } from '../types/ai/aiSession';
import type { ActionOutcome, ConversationRecord, PendingAction } from '../types/ai/conversation';
import type { Acknowledgement, ResultEnvelope, ResultWith } from '../types/result';

/** Conversations with the assistant. The core holds them; every window follows them through the two events. */
export const sessionMembers = {
  /** Answers when the turn has ended. */
  send: ask('ai:session-send')<(turn: TurnRequest) => TurnOutcome>(),
  cancel: ask('ai:session-cancel')<(conversationId: string) => ResultEnvelope>(),
  /** Asks the last user message again, in place of the reply that it had. */
  retry:
    ask('ai:session-retry')<
      (turn: { readonly conversationId: string; readonly options?: TurnOptions }) => TurnOutcome
    >(),
  activeStreams: ask('ai:session-active-streams')<() => ResultEnvelope<readonly ActiveStream[]>>(),
  /** Succeeds in one window only, which then executes the card and reports with `finishAction`. */
  beginAction:
    request('ai:session-action-begin')<
      (conversationId: string, actionId: string) => ResultWith<{ readonly action: PendingAction }>
    >(),
  finishAction:
    request('ai:session-action-finish')<
      (conversationId: string, actionId: string, outcome: ActionOutcome) => ResultEnvelope
    >(),
  dismissAction:
    request('ai:session-action-dismiss')<(conversationId: string, actionId: string) => Acknowledgement>(),
  restoreAction:
    request('ai:session-action-restore')<(conversationId: string, actionId: string) => Acknowledgement>(),
  /** Marks a reply whose memories the user has undone. */
  markMemoryReverted: request('ai:session-memory-reverted')<
    (conversationId: string, requestId: string) => Acknowledgement
  >(),
  onConversation: listener('ai:session-conversation')<{ readonly conversation: ConversationRecord }>(),
  onStream: listener('ai:session-stream')<StreamEvent>(),
} as const;
