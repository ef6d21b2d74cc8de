import { getMessagePendingActions } from '../../../common/chat/cards';
import { isWorthKeeping, messageText, spokenText } from '../../../common/chat/messageModel';
import type { DisplayMessage, ReplyEnding } from '../../../common/types/ai/conversation';
import { stripCardNotes } from '../session/messages';

export function shownText({ role, content }: DisplayMessage): string {
  return role === 'assistant' ? stripCardNotes(messageText(content)) : messageText(content);
}

/** What is copied, kept as a note or asked about: notices of the program belong to the conversation alone. */
export function wordsToTake(message: DisplayMessage): string {
  const spoken = message.role === 'assistant' ? stripCardNotes(spokenText(message)) : '';
  return spoken || shownText(message);
}

/** The chapters of one whose end has not come stand in the reply alone, without a card to save them. */
export function holdsUnfinishedDocument(message: DisplayMessage): boolean {
  const calls = message.role === 'assistant' ? (message.toolCalls ?? []) : [];
  const hasWritten = calls.some(({ name, error }) => name === 'write_document' && !error);
  return hasWritten && !getMessagePendingActions(message).some(({ name }) => name === 'save_document');
}

export function pictureAddresses({ content }: DisplayMessage): readonly string[] {
  if (!Array.isArray(content)) return [];
  return content.flatMap((part) => (part?.type === 'image_url' && part.image_url?.url) || []);
}

/** The tool of the message's first card that is being executed. */
export function executingTool(
  message: DisplayMessage,
  executingIds: ReadonlySet<string>,
): string | undefined {
  return getMessagePendingActions(message).find(({ actionId }) => executingIds.has(actionId))?.name;
}

export function canContinueReply(message: DisplayMessage): boolean {
  return isBrokenOff(message) || endingOf(message) === 'truncated';
}

/** The connection can end a reply as the user can. */
export function isBrokenOff(message: DisplayMessage | undefined): boolean {
  if (message?.role !== 'assistant') return false;
  return Boolean(message.stopped) || (message.ending === 'failed' && isWorthKeeping(message));
}

export function isStoppedReply(message: DisplayMessage | undefined): boolean {
  return message?.role === 'assistant' && Boolean(message.stopped);
}

export function isErrorReply(message: DisplayMessage): boolean {
  return endingOf(message) === 'failed';
}

function endingOf(message: DisplayMessage): ReplyEnding {
  if (message.role === 'assistant' && message.ending) return message.ending;
  // What earlier versions stored. A model can write such words itself.
  const text = messageText(message.content);
  if (text.trim().startsWith('❌')) return 'failed';
  return /回复达到.*(?:上限|限制)/.test(text) ? 'truncated' : 'complete';
}
