/*
 * Carries out what the user does in a chat: sending, retrying, stopping and undoing memory
 * changes. A message passes through send, which either confirms open action cards or opens a
 * conversation and hands the turn to runTurn. There the options are prepared, the core is asked
 * through the bridge, and failures are reported. The current conversation's id is shared through
 * conversationIdRef, and OutgoingRequests covers the time in which a turn has no stream in the
 * store yet.
 */
import { createUserMessage, messageText } from '../../../common/chat/messageModel';
import { errorMessage } from '../../../common/errorMessage';
import type { TurnOptions, TurnOutcome } from '../../../common/types/ai/aiSession';
import type { DisplayMessage, PendingAction, UserMessage } from '../../../common/types/ai/conversation';
import { requireBridge } from '../../api/bridge';
import { useStore } from '../../store/useStore';
import { notifyError, notifyFailure } from '../../ui/notify/notify';
import { executeCard } from '../actions/executeCard';
import { choiceIn } from '../cards/checklist/useSelection';
import { confirmableActionsOf, isConfirmWord, selectMessages } from './messages';
import { OutgoingRequests } from './OutgoingRequests';
import { prepareTurn } from './prepareTurn';
import type { OutgoingMessage, SessionOptions } from './sessionOptions';

/**
 * The two callers, send and retryLast, differ in ask, which gets the prepared options, and in
 * whether there is a new question to show.
 */
interface OutgoingTurn extends Pick<OutgoingMessage, 'onReturned'> {
  readonly conversationId: string;
  readonly query: string;
  readonly ask: (options: TurnOptions) => Promise<TurnOutcome>;
  /** Unless it is recorded already. */
  readonly question?: UserMessage;
}

/** What a screen does with its conversation. It keeps no messages: they come back from the core through the store. */
export class ChatSession {
  readonly outgoing = new OutgoingRequests();
  /** Ahead of the screen's own id when a first message has just begun a conversation. */
  readonly conversationIdRef: { current: string | null };

  constructor(private options: SessionOptions) {
    this.conversationIdRef = { current: options.conversationId };
  }

  /**
   * Resets the id only when the screen moves to another conversation or note. If the screen still
   * passes null after a first message has opened 'c1', 'c1' is kept; taking over the null would
   * make the next message begin yet another conversation.
   */
  configure(options: SessionOptions): void {
    const { conversationId, noteId } = this.options;
    if (options.conversationId !== conversationId || options.noteId !== noteId) {
      this.conversationIdRef.current = options.conversationId;
    }
    this.options = options;
  }

  /** Answers whether the input was taken, once its turn is over. */
  readonly send = async ({ text: typed = '', content, onReturned }: OutgoingMessage): Promise<boolean> => {
    const text = typed.trim();
    // Content goes before the typed text, which is still passed on beside it and serves as the
    // query.
    const payload = content ?? text;
    const isText = typeof payload === 'string';
    // Refused before anything is opened, so empty input or a second message during a running turn
    // leaves no new conversation behind.
    if ((isText ? payload.trim() : payload).length === 0 || this.isLoading) return false;

    // The payload decides: a word that comes with the text of a file is a message.
    const cards = isText && isConfirmWord(payload) ? confirmableActionsOf(this.messages) : [];
    const conversationId = this.openConversation();
    this.options.onSendAccepted?.();
    // A confirming word with open cards runs them and sends nothing to the assistant. With no
    // cards open, the same word goes out as a normal message.
    if (cards.length > 0) {
      await this.confirm(conversationId, cards);
      return true;
    }

    const { noteId, defaultTitle = '新对话' } = this.options;
    // The note's id is sent as a string, while null stays null and marks the chat as general.
    const scope = noteId === null ? { noteId } : { noteId: String(noteId) };
    const meta = { ...scope, title: defaultTitle, source: noteId === null ? 'general' : 'note' } as const;
    const ask = (options: TurnOptions) =>
      requireBridge().ai.session.send({ conversationId, meta, content: payload, text, options });
    const question = createUserMessage({ content: payload });
    await this.runTurn({ conversationId, query: text, ask, question, onReturned });
    return true;
  };

  /**
   * Asks again for the last message of the user. It passes no question to runTurn, as that message
   * is already in the conversation.
   */
  readonly retryLast = async (): Promise<void> => {
    const conversationId = this.conversationIdRef.current;
    const question = this.messages.findLast((message) => message?.role === 'user');
    if (!conversationId || !question || this.isLoading) return;
    const ask = (options: TurnOptions) => requireBridge().ai.session.retry({ conversationId, options });
    await this.runTurn({ conversationId, query: messageText(question.content), ask });
  };

  readonly cancel = (): void => {
    const conversationId = this.conversationIdRef.current;
    if (conversationId) this.cancelConversation(conversationId);
  };

  /**
   * Both calls are needed: the first reaches a turn that is still being prepared and so unknown to
   * the core, the second one that the core is already working on. If the second fails, that is
   * only logged.
   */
  readonly cancelConversation = (conversationId: string): void => {
    this.outgoing.cancel(conversationId);
    requireBridge()
      .ai.session.cancel(conversationId)
      .catch((error) => console.warn('停止生成失败:', error));
  };

  readonly undoMemory = async (message: DisplayMessage): Promise<void> => {
    const conversationId = this.conversationIdRef.current;
    const changes = message.role === 'assistant' ? message.memoryUpdates?.changes : undefined;
    if (!conversationId || !Array.isArray(changes)) return;
    try {
      const { mem0, ai } = requireBridge();
      const answer = await mem0.revertChanges({ changes });
      // Turned into an exception so that the message is marked as reverted only after the changes
      // really were.
      if (!answer.success) throw new Error(answer.error);
      await ai.session.markMemoryReverted(conversationId, message.metadata?.requestId ?? '');
    } catch (error) {
      notifyFailure(error, '撤销失败');
    }
  };

  private get messages(): readonly DisplayMessage[] {
    return selectMessages(useStore.getState(), this.conversationIdRef.current);
  }

  /**
   * A turn counts from the moment it begins here until its stream has left the store. Without the
   * check of outgoing, a second message could slip in while the first is being prepared.
   */
  private get isLoading(): boolean {
    const id = this.conversationIdRef.current;
    return id !== null && (this.outgoing.has(id) || id in useStore.getState().aiStreams);
  }

  /**
   * Makes the known conversation the active one, or creates one for the note or a general chat.
   * The id is written back at once, so that isLoading and the next message find it before the
   * screen passes it in.
   */
  private openConversation(): string {
    const { aiSetActiveConv, aiNewChat, aiEnsureNoteChat } = useStore.getState();
    const { noteId, defaultTitle: title } = this.options;
    const known = this.conversationIdRef.current;
    if (known) aiSetActiveConv(known);
    const id = known ?? (noteId === null ? aiNewChat() : aiEnsureNoteChat(noteId, { title }));
    this.conversationIdRef.current = id;
    return id;
  }

  /** The yes holds for all of them, even when the user goes to another conversation meanwhile. */
  private async confirm(conversationId: string, cards: readonly PendingAction[]): Promise<void> {
    // Taken once at the start, so the cards still to come use the same dependencies even if
    // configure runs in between.
    const { actionDeps: deps, onTodoUpdated } = this.options;
    // As it stood at the yes, which may be long ago when the last of them has its turn.
    const confirmed = cards.map((card) => ({ actionId: card.actionId, overrides: choiceIn(card) }));
    // One after the other: each card waits until the one before it is done.
    for (const card of confirmed) await executeCard({ conversationId, ...card, deps, onTodoUpdated });
    if (conversationId === this.conversationIdRef.current) this.options.onSendSettled?.();
  }

  /**
   * Registers the request before the first wait, so that isLoading holds at once and the turn can
   * be cancelled during preparation. Each way out of the chain gives an outcome, a thrown error
   * included, so request.end() is reached whether the turn succeeds or fails.
   */
  private async runTurn({ conversationId, query, ask, question, onReturned }: OutgoingTurn): Promise<void> {
    const request = this.outgoing.begin(conversationId, question);
    const outcome = await prepareTurn(this.options, query)
      .then<TurnOutcome>((options) =>
        request.isCancelled ? { success: false, cancelled: true } : ask(options),
      )
      .catch((error): TurnOutcome => ({ success: false, error: errorMessage(error) }));
    request.end();

    // What goes wrong in a turn that has begun stands in its reply.
    const isUnrecorded = !outcome.success && !outcome.requestId;
    // A requestId means that the turn had begun. Without one, a failure shows a notice and calls
    // onReturned, and a cancelled turn calls onReturned alone. With one, neither happens.
    if (isUnrecorded && !outcome.cancelled) notifyError(outcome.error);
    if (isUnrecorded) onReturned?.(conversationId);
    // The user may have gone to another conversation during the wait, and that one has not
    // settled.
    if (conversationId === this.conversationIdRef.current) this.options.onSendSettled?.();
  }
}
