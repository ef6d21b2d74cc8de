/*
 * Brings a reply that was cut off back into its conversation from a saved copy. It first checks
 * that the stored conversation still ends with the same question and lacks this reply, then closes
 * open tool calls and finishes a recorded turn as cancelled.
 */
import { messageText } from '../../../../common/chat/messageModel';
import { assistantMessage, toAgentMessages } from '../../llm/messages';
import { ConversationRun } from './ConversationRun';
import { RecordedTurn } from './RecordedTurn';
import type { ReplyCopy } from './ReplyCopies';
import type { SessionBroadcast, StoredConversations } from './StoredConversations';

/** Records the reply as one that was stopped, unless that was done or the database has another conversation by now. */
export function recoverReply(
  copy: ReplyCopy,
  stored: StoredConversations,
  broadcast: SessionBroadcast,
): void {
  const { conversationId, requestId, newMessages, lastWords } = copy;
  const { messages, title } = stored.load(conversationId) ?? { messages: [] };
  const questionAt = messages.findLastIndex((message) => message?.role === 'user');
  const question = messages[questionAt];
  // The request id makes a second recovery of the same copy harmless.
  const isRecorded = messages.some(
    (message) => message?.role === 'assistant' && message.metadata?.requestId === requestId,
  );
  // A conversation that can't be loaded has no messages, hence no question, and ends here too.
  if (isRecorded || !question || messageText(question.content) !== copy.question) return;

  const { content } = question;
  // A call that was under way would be shown as running for ever.
  const toolCalls = copy.draft.toolCalls.map((call) =>
    call.done ? call : { ...call, done: true, error: '程序中断，没有完成' },
  );
  const run = new ConversationRun({ ...copy, draft: { ...copy.draft, toolCalls } }, broadcast);
  const request = { conversationId, content, options: { fixedTitle: title } };
  const turn = new RecordedTurn(request, run, stored, { questionAt });
  const model = stored.model();
  // Last words of mere whitespace add no message.
  const words = lastWords.trim() ? [assistantMessage(lastWords.trim(), model)] : [];
  // The messages go in the order in which they were said: question, what the turn had added, last
  // words.
  turn.finish({
    success: false,
    cancelled: true,
    error: '',
    fullContent: '',
    newMessages: [...toAgentMessages([{ role: 'user', content }], model), ...newMessages, ...words],
  });
}
