import { supersedeStalePendingActions } from '../../../../common/chat/cards';
import {
  buildMessageMetadata,
  createUserMessage,
  isWorthKeeping,
  messageText,
  spokenText,
  titleFromMessages,
} from '../../../../common/chat/messageModel';
import type { TurnOutcome, TurnRequest } from '../../../../common/types/ai/aiSession';
import type { DisplayMessage, MessageMetadata } from '../../../../common/types/ai/conversation';
import type { ConversationWithTranscript } from '../../../dao/ConversationDAO';
import type { AgentMessage } from '../../llm/types';
import type { BrokenTurn, Turn, TurnResult } from '../turn/types';
import { buildReply } from './buildReply';
import type { ConversationRun } from './ConversationRun';
import type { StoredConversations, Stretch } from './StoredConversations';
import { toPersisted } from './transcript';
import { dropRetriedTurn, withBrokenTurn } from './transcriptTurns';

const UNTITLED = '新对话';

/** The question is an old one, which stands there in the messages. */
export interface AskedAgain {
  readonly questionAt: number;
}

/** What one turn writes into its conversation: the question before the model is asked, and the reply afterwards. */
export class RecordedTurn {
  private readonly text: string;
  private readonly before: ConversationWithTranscript;
  private readonly metadata: MessageMetadata;
  /** What the question got the last time, if it is asked again. It stays in the record until there is a better answer. */
  private readonly former: Stretch;
  /** What the model has seen before this turn, and how much of the stored transcript that stands for. */
  private transcript: readonly AgentMessage[] = [];
  private transcribed = 0;

  constructor(
    private readonly request: TurnRequest,
    private readonly run: ConversationRun,
    private readonly stored: StoredConversations,
    private readonly askedAgain?: AskedAgain,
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
    const { noteId, source, messages } = this.before;
    this.metadata = buildMessageMetadata({ conversationId, noteId, source });
    const start = askedAgain ? askedAgain.questionAt + 1 : messages.length;
    this.former = { start, length: messages.length - start };
  }

  /** Saves a new question, and answers the turn to run. Given is what the last turn that broke off had added. */
  begin(brokenOff?: readonly AgentMessage[]): Turn {
    const { before, run, stored, metadata, askedAgain } = this;
    const { conversationId, content, options } = this.request;
    const known = stored.transcriptOf(before);
    const earlier = before.messages.slice(0, askedAgain?.questionAt);
    this.transcript = withBrokenTurn(
      askedAgain ? dropRetriedTurn(known, before.messages) : known,
      earlier,
      this.text,
      stored.model(),
      brokenOff,
    );
    if (askedAgain) {
      this.transcribed = known.length;
      stored.hide(conversationId, this.former);
    } else {
      this.transcribed = this.transcript.length;
      const messages = [...before.messages, createUserMessage({ content, metadata })];
      // A missing transcript is stored now. Rebuilt later, it would take in this turn, even a failed one.
      stored.save(conversationId, { messages, transcript: this.transcript, title: this.titleOf(messages) });
    }
    run.publish();

    return {
      transcript: this.transcript,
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
    const { former, stored } = this;
    const { conversationId, requestId, draft } = this.run;
    stored.show(conversationId);
    const current = stored.load(conversationId);
    if (!current) return { success: false, cancelled: true, requestId };

    const reply = buildReply(draft, result, { ...this.metadata, requestId });
    const isWhole = !reply.stopped && reply.ending !== 'failed';
    const old = current.messages.slice(former.start, former.start + former.length);
    const replacesOld = isWhole || !old.some(isWorthKeeping);
    if (!replacesOld && !spokenText(reply).trim() && !reply.actions) {
      stored.tell(current);
      return result.success ? { success: false, error: reply.content } : failureOf(result);
    }

    const kept = replacesOld ? current.messages.toSpliced(former.start, former.length) : current.messages;
    const messages = supersedeStalePendingActions([...kept, reply]);
    const transcript = replacesOld
      ? [
          ...this.transcript,
          ...stored.transcriptOf(current).slice(this.transcribed),
          ...(result.success ? toPersisted(result.newMessages, requestId) : []),
        ]
      : undefined;
    stored.keep(conversationId, { messages, transcript, title: this.titleOf(messages) });

    const ending = { requestId, pendingCards: reply.actions?.length ?? 0 };
    if (result.success) return { success: true, content: result.fullContent, ...ending };
    return { ...failureOf(result), ...ending };
  }

  private titleOf(messages: readonly DisplayMessage[]): string {
    const { fixedTitle, defaultTitle } = this.request.options ?? {};
    return fixedTitle || titleFromMessages(messages, defaultTitle || this.before.title || UNTITLED);
  }
}

function failureOf({ cancelled, error }: BrokenTurn) {
  return { success: false, ...(cancelled && { cancelled }), error } as const;
}
