import { getMessagePendingActions, isWaiting } from '../../../common/chat/cards';
import type { DisplayMessage, PendingAction } from '../../../common/types/ai/conversation';
import type { MainState } from '../../store/main/mainState';
import { choiceIn } from '../cards/checklist/useSelection';

const NO_MESSAGES: readonly DisplayMessage[] = [];

/** Each is a plain yes. What is less than that, or says more, is for the assistant to read. */
const CONFIRM_WORDS: ReadonlySet<string> = new Set([
  ...'可以 可以的 可以啊 好 好的 好啊 好呀 好吧 行 行的 行啊 行吧 嗯 嗯嗯 是 是的 是啊'.split(' '),
  ...'对 对的 对啊 没错 没问题 同意 确认 确定 都可以 都确认 全部确认'.split(' '),
  ...'执行 执行吧 保存 保存吧 开始 开始吧 就这样 就这样吧 就这么办 按这个来'.split(' '),
  ...'ok okay yes yeah yep sure confirm'.split(' '),
  ...['yes please', 'yes, please', 'please do', 'do it', 'go ahead', 'sounds good', 'looks good'],
]);
const THANKS = /[，,\s]*(?:谢谢|多谢|thanks|thank you)[你您啦]?$/;

const CARD_NOTE =
  /[[［]\s*(?:本条回复实际生成的确认卡|注意[：:]\s*本条回复没有调用任何写入工具)[^\]］]*[\]］]/g;

export function selectMessages(state: MainState, conversationId: string | null): readonly DisplayMessage[] {
  return state.aiConversations.find(({ id }) => id === conversationId)?.messages ?? NO_MESSAGES;
}

export function isConfirmWord(text: string): boolean {
  const word = text.trim().replace(/[。！!，,；;～~]+$|\.$/, '');
  return CONFIRM_WORDS.has(word.trim().toLowerCase().replace(THANKS, ''));
}

/** The cards that a confirming word would execute: none while the user has chosen nothing of one. */
export function confirmableActionsOf(messages: readonly DisplayMessage[]): PendingAction[] {
  // Behind the reply stand the reports of those of its cards that are done.
  const reply = messages.findLast((message) => message?.role !== 'assistant' || !message.actionResultFor);
  const waiting = getMessagePendingActions(reply).filter(isWaiting);
  const isEmpty = (card: PendingAction) =>
    Object.values(choiceIn(card) ?? {}).some((chosen) => chosen?.length === 0);
  return waiting.some(isEmpty) ? [] : waiting;
}

/** Leaves out the reports that only repeat what their card says. */
export function visibleMessagesOf(messages: readonly DisplayMessage[]): ReadonlySet<DisplayMessage> {
  const done = messages.flatMap(getMessagePendingActions).filter(({ status }) => status === 'done');
  const results = new Map(done.map((card) => [card.actionId, card.resultMessage]));
  const isRepetition = (message: DisplayMessage) =>
    message.role === 'assistant' &&
    message.actionResultFor !== undefined &&
    results.get(message.actionResultFor) === message.content;
  return new Set(messages.filter((message) => message && !isRepetition(message)));
}

export function executingActionIdsOf(messages: readonly DisplayMessage[]): ReadonlySet<string> {
  const running = messages.flatMap(getMessagePendingActions).filter(({ status }) => status === 'running');
  return new Set(running.map(({ actionId }) => actionId));
}

/** The model is told in brackets which cards its replies made, and sometimes writes such notes itself. */
export function stripCardNotes(text: string): string {
  return typeof text === 'string' ? text.replace(CARD_NOTE, '').trim() : text;
}
