import { getMessagePendingActions } from '../../../common/chat/cards';
import { messageText } from '../../../common/chat/messageModel';
import type { DisplayMessage } from '../../../common/types/ai/conversation';
import { stripCardNotes } from '../session/messages';

export function shownText({ role, content }: DisplayMessage): string {
  return role === 'assistant' ? stripCardNotes(messageText(content)) : messageText(content);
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

/** It was stopped, or the core has noted under it that it ran into a limit. */
export function canContinueReply(message: DisplayMessage): boolean {
  return isStoppedReply(message) || /回复达到.*(?:上限|限制)/.test(messageText(message.content));
}

export function isStoppedReply(message: DisplayMessage | undefined): boolean {
  return message?.role === 'assistant' && Boolean(message.stopped);
}

export function isErrorReply({ content }: DisplayMessage): boolean {
  return messageText(content).trim().startsWith('❌');
}
