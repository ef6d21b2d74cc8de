import { latestCardsOnly } from '../../../../common/chat/cards';
import {
  createAssistantMessage,
  formatAssistantCompletion,
  getContextSources,
  STOPPED_TEXT,
  slimStepsForPersist,
} from '../../../../common/chat/messageModel';
import type { StreamDraft } from '../../../../common/types/ai/aiSession';
import type { AssistantMessage, MessageMetadata } from '../../../../common/types/ai/conversation';
import type { TurnResult } from '../turn/types';

/** What stays of a turn in the conversation. Cards that were made before a failure or a stop stay too. */
export function buildReply(
  draft: StreamDraft,
  result: TurnResult,
  metadata: MessageMetadata,
): AssistantMessage {
  return createAssistantMessage({
    content: formatAssistantCompletion(replyText(draft, result), result),
    toolCalls: draft.toolCalls,
    actions: latestCardsOnly(draft.toolCalls.flatMap(({ action }) => action ?? [])),
    steps: slimStepsForPersist(draft.steps),
    contextSources: result.success ? getContextSources(result.contextPackage) : [],
    stopped: !result.success && result.cancelled,
    metadata,
  });
}

function replyText({ streamContent }: StreamDraft, result: TurnResult): string {
  if (result.success) return result.fullContent || streamContent;
  if (result.cancelled) return streamContent || result.fullContent || STOPPED_TEXT;
  return streamContent || `❌ ${result.error || '请求失败'}`;
}
