import {
  getMessagePendingActions,
  isWaiting,
  supersedeStalePendingActions,
} from '../../../../common/chat/cards';
import {
  buildMessageMetadata,
  createUserMessage,
  isWorthKeeping,
  messageText,
  spokenText,
  titleFromMessages,
} from '../../../../common/chat/messageModel';
import type { TurnOutcome, TurnRequest } from '../../../../common/types/ai/aiSession';
import type {
  AssistantMessage,
  DisplayMessage,
  MessageMetadata,
} from '../../../../common/types/ai/conversation';
import type { ConversationWithTranscript } from '../../../dao/ConversationDAO';
import { toAgentMessages } from '../../llm/messages';
import type { AgentMessage } from '../../llm/types';
import type { BrokenTurn, Turn, TurnResult } from '../turn/types';
import { buildReply } from './buildReply';
import type { ConversationRun } from './ConversationRun';
import type { StoredConversations } from './StoredConversations';
import { toPersisted, withoutUnread } from './transcript';
import { dropRetriedTurn, withBrokenTurn } from './transcriptTurns';

const UNTITLED = '新对话';
/** Where a card of two questions ago still waits, a reply that speaks of one hardly means it. */
const RECENT_MESSAGES = 4;

/** The question is an old one, which stands there in the messages. */
export interface AskedAgain {
  readonly questionAt: number;
}

/** What one turn writes into its conversation: the question before the model is asked, and the reply afterwards. */
export class RecordedTurn {
  private readonly text: string;
  private readonly before: ConversationWithTranscript;
  private readonly metadata: MessageMetadata;
  /** What the question got before, if it is asked again. */
  private readonly oldReplies: readonly DisplayMessage[];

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
    this.oldReplies = askedAgain ? messages.slice(askedAgain.questionAt + 1).filter(saysSomething) : [];
  }

  /** Saves a new question, and answers the turn to run. */
  begin(): Turn {
    const { before, run, stored, metadata, askedAgain, oldReplies } = this;
    const { conversationId, content, options } = this.request;
    const known = stored.transcriptOf(before);
    const earlier = before.messages.slice(0, askedAgain?.questionAt);
    const transcript = withBrokenTurn(
      askedAgain ? dropRetriedTurn(known, before.messages) : known,
      earlier,
      this.text,
      stored.model(),
    );
    const question = before.messages[earlier.length] ?? createUserMessage({ content, metadata });
    const messages = [...earlier, question, ...oldReplies];
    // A missing transcript is stored now. Rebuilt later, it would take in this turn, even a failed one.
    stored.save(conversationId, {
      messages,
      transcript: oldReplies.length > 0 ? known : transcript,
      title: askedAgain ? undefined : this.titleOf(messages),
    });
    run.publish();

    return {
      transcript: stored.withPictures(transcript),
      userContent: stored.openQuestion(content),
      options: {
        ...options,
        memoryQuery: this.text,
        hasWaitingCard: earlier.slice(-RECENT_MESSAGES).flatMap(getMessagePendingActions).some(isWaiting),
        conversationId,
        requestId: run.requestId,
        abortSignal: run.abortHandle.signal,
        actionContext: { ...options?.actionContext, selectedNoteId: before.noteId, source: before.source },
      },
    };
  }

  /** Adds to the record as it is now: a card may have been confirmed meanwhile, or the conversation deleted. */
  finish(result: TurnResult): TurnOutcome {
    const { stored } = this;
    const { conversationId, requestId, draft } = this.run;
    const current = stored.load(conversationId);
    if (!current) return { success: false, cancelled: true, requestId };

    const reply = buildReply(draft, result, { ...this.metadata, requestId });
    if (this.oldReplies.length > 0 && !saysSomething(reply))
      return result.success ? { success: false, error: reply.content } : failureOf(result);

    const messages = supersedeStalePendingActions([...current.messages, reply]);
    const remembered = [...stored.transcriptOf(current), ...this.toRemember(result, reply)];
    const isRefused = !result.success && result.isRefusedForGood;
    const transcript = isRefused ? withoutUnread(remembered) : remembered;
    stored.keep(conversationId, { messages, transcript, title: this.titleOf(messages) });

    const ending = { requestId, pendingCards: reply.actions?.length ?? 0 };
    if (result.success) return { success: true, content: result.fullContent, ...ending };
    return { ...failureOf(result), ...ending };
  }

  private toRemember(result: TurnResult, reply: AssistantMessage): readonly AgentMessage[] {
    const { content, options } = this.request;
    const isUnanswered = !result.success && !reply.stopped && !isWorthKeeping(reply);
    // A scheduled task asks its question anew.
    if (isUnanswered && options?.scene === 'automation') return [];
    const added = result.newMessages ?? toAgentMessages([{ role: 'user', content }], this.stored.model());
    return toPersisted(added, this.run.requestId);
  }

  private titleOf(messages: readonly DisplayMessage[]): string {
    const { fixedTitle, defaultTitle } = this.request.options ?? {};
    return fixedTitle || titleFromMessages(messages, defaultTitle || this.before.title || UNTITLED);
  }
}

/** More than a notice of its failure or its stop. */
function saysSomething(message: DisplayMessage): boolean {
  if (message.role !== 'assistant') return false;
  return spokenText(message).trim() !== '' || getMessagePendingActions(message).length > 0;
}

function failureOf({ cancelled, error }: BrokenTurn) {
  return { success: false, ...(cancelled && { cancelled }), error } as const;
}
