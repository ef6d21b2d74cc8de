import { supersedeStalePendingActions } from '../../../../common/chat/cards';
import {
  buildMessageMetadata,
  createUserMessage,
  messageText,
  titleFromMessages,
} from '../../../../common/chat/messageModel';
import type { TurnOutcome, TurnRequest } from '../../../../common/types/ai/aiSession';
import type { DisplayMessage, MessageMetadata } from '../../../../common/types/ai/conversation';
import type { ConversationWithTranscript } from '../../../dao/ConversationDAO';
import type { Turn, TurnResult } from '../turn/types';
import { buildReply } from './buildReply';
import type { ConversationRun } from './ConversationRun';
import type { StoredConversations } from './StoredConversations';
import { toPersisted } from './transcript';
import { withStoppedTurn } from './transcriptTurns';

const UNTITLED = '新对话';

/** What one turn writes into its conversation: the question before the model is asked, and the reply afterwards. */
export class RecordedTurn {
  private readonly text: string;
  private readonly before: ConversationWithTranscript;
  private readonly metadata: MessageMetadata;

  constructor(
    private readonly request: TurnRequest,
    private readonly run: ConversationRun,
    private readonly stored: StoredConversations,
  ) {
    const { conversationId, meta, content } = request;
    const title = meta?.title || UNTITLED;
    this.text = request.text || messageText(content);
    this.before = stored.loadOrCreate({
      id: conversationId,
      title,
      noteId: meta?.noteId,
      source: meta?.source,
    });
    const { noteId, source } = this.before;
    this.metadata = buildMessageMetadata({ conversationId, noteId, source });
  }

  /** Saves the question, and answers the turn to run. */
  begin(): Turn {
    const { before, run, stored, metadata } = this;
    const { conversationId, content, options } = this.request;
    const transcript = withStoppedTurn(
      stored.transcriptOf(before),
      before.messages,
      this.text,
      stored.model(),
    );
    const messages = [...before.messages, createUserMessage({ content, metadata })];
    // A missing transcript is stored now. Rebuilt later, it would take in this turn, even a failed one.
    stored.save(conversationId, { messages, transcript, title: this.titleOf(messages) });
    run.publish();

    return {
      transcript,
      userContent: content,
      onChunk: (chunk) => run.add(chunk),
      options: {
        ...options,
        memoryQuery: this.text,
        conversationId,
        requestId: run.requestId,
        abortSignal: run.abortHandle.signal,
        actionContext: { ...options?.actionContext, selectedNoteId: before.noteId, source: before.source },
      },
    };
  }

  /** Adds to the record as it is now: a card may have been confirmed meanwhile, or the conversation deleted. */
  finish(result: TurnResult): TurnOutcome {
    const { conversationId, requestId, draft } = this.run;
    const current = this.stored.load(conversationId);
    if (!current) return { success: false, cancelled: true, requestId };

    const reply = buildReply(draft, result, { ...this.metadata, requestId });
    const messages = supersedeStalePendingActions([...current.messages, reply]);
    const transcript = result.success
      ? [...this.stored.transcriptOf(current), ...toPersisted(result.newMessages, requestId)]
      : undefined;
    this.stored.save(conversationId, { messages, transcript, title: this.titleOf(messages) });

    const ending = { requestId, pendingCards: reply.actions?.length ?? 0 };
    if (result.success) return { success: true, content: result.fullContent, ...ending };
    return { success: false, ...(result.cancelled && { cancelled: true }), error: result.error, ...ending };
  }

  private titleOf(messages: readonly DisplayMessage[]): string {
    const { fixedTitle, defaultTitle } = this.request.options ?? {};
    return fixedTitle || titleFromMessages(messages, defaultTitle || this.before.title || UNTITLED);
  }
}
