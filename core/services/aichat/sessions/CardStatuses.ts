import {
  canExecute,
  findAction,
  getMessagePendingActions,
  isSetAside,
  isWaiting,
  patchAction,
} from '../../../../common/chat/cards';
import type { ActionOutcome, PendingAction } from '../../../../common/types/ai/conversation';
import type { Acknowledgement, ResultEnvelope, ResultWith } from '../../../../common/types/result';
import { assistantMessage } from '../../llm/messages';
import type { StoredConversations } from './StoredConversations';
import { CONFIRMED } from './transcript';

/** Of a card whose page, or the whole program, ended before it could report. */
export const INTERRUPTED = {
  success: false,
  error: '执行被中断，操作可能已经生效。请先检查结果，再决定是否重试。',
} as const;

/** The way of a card from waiting to done. Every window goes through here, so a card that two show runs once. */
export class CardStatuses {
  constructor(private readonly stored: StoredConversations) {}

  begin(conversationId: string, actionId: string): ResultWith<{ readonly action: PendingAction }> {
    const action = this.move(conversationId, actionId, canExecute, { status: 'running', error: undefined });
    return action ? { success: true, action } : { success: false, error: '这张卡片已经执行过或已失效' };
  }

  finish(conversationId: string, actionId: string, outcome: ActionOutcome): ResultEnvelope {
    const conversation = this.stored.load(conversationId);
    const card = findAction(conversation?.messages ?? [], actionId);
    if (!conversation || !card) {
      return { success: false, error: '对话或卡片不存在' };
    }
    const messages = patchAction(conversation.messages, actionId, describeOutcome(outcome));
    if (outcome.success && outcome.message) {
      const told = assistantMessage(tellModel(card, outcome), this.stored.model());
      this.stored.keep(conversationId, {
        messages: [...messages, { role: 'assistant', content: outcome.message, actionResultFor: actionId }],
        transcript: [...this.stored.transcriptOf(conversation), told],
      });
    } else this.stored.keep(conversationId, { messages });
    return { success: true };
  }

  dismiss(conversationId: string, actionId: string): Acknowledgement {
    return { success: this.move(conversationId, actionId, isWaiting, { status: 'dismissed' }) !== null };
  }

  restore(conversationId: string, actionId: string): Acknowledgement {
    const card = this.move(conversationId, actionId, isSetAside, { status: 'pending', error: undefined });
    return { success: card !== null };
  }

  /** At the start, when no page can be running a card. The conversations keep their place in the list. */
  failInterrupted(): void {
    for (const { id, messages, updatedAt } of this.stored.listWithRunningWork()) {
      const cards = messages.flatMap(getMessagePendingActions).filter(({ status }) => status === 'running');
      if (cards.length === 0) continue;
      const failed = cards.reduce(
        (list, { actionId }) => patchAction(list, actionId, describeOutcome(INTERRUPTED)),
        messages,
      );
      this.stored.save(id, { messages: failed, updatedAt: updatedAt ?? undefined });
    }
  }

  /** Answers the card as it was, or null when there is none that may change so. */
  private move(
    conversationId: string,
    actionId: string,
    mayMove: (card: PendingAction) => boolean,
    patch: Partial<PendingAction>,
  ): PendingAction | null {
    const messages = this.stored.load(conversationId)?.messages ?? [];
    const card = findAction(messages, actionId);
    if (!card || !mayMove(card)) return null;
    this.stored.save(conversationId, { messages: patchAction(messages, actionId, patch) });
    return card;
  }
}

function describeOutcome(outcome: ActionOutcome): Partial<PendingAction> {
  const { success, cancelled, message, error, resultNoteId, resultData } = outcome;
  const failure = cancelled ? 'cancelled' : 'failed';
  return {
    status: success ? 'done' : failure,
    resultMessage: message,
    error,
    ...(resultNoteId !== null && resultNoteId !== undefined && { resultNoteId }),
    ...(resultData && { resultData }),
  };
}

/** So the next turn knows that this change has been made, while others may still wait, and by which ids to go on with it. */
function tellModel({ summary }: PendingAction, { message, resultNoteId, resultData }: ActionOutcome): string {
  return [
    `${CONFIRMED}${message}`,
    summary && `确认卡：${summary}`,
    resultNoteId && `结果笔记 ID：${resultNoteId}`,
    resultData?.widgetId && `组件 ID：${resultData.widgetId}`,
    resultData?.instanceId && `实例 ID：${resultData.instanceId}`,
  ]
    .filter(Boolean)
    .join('，');
}
