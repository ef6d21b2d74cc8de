/*
 * Runs the turns of AI conversations and sees that questions, replies, card states and memory
 * notes reach the stored records. A turn goes from start to converse, which records the question,
 * then to answer, which runs the model and saves the reply. A map of runs lets the other methods
 * refuse a second turn, stop a running one or list what is being generated. settleInterrupted
 * belongs at the program's start and cancelAll at its end.
 */
import { emptyDraft } from '../../../../common/chat/draft';
import { messageText } from '../../../../common/chat/messageModel';
import { errorMessage } from '../../../../common/errorMessage';
import type { ActiveStream, TurnOutcome, TurnRequest } from '../../../../common/types/ai/aiSession';
import type { ActionOutcome } from '../../../../common/types/ai/conversation';
import type { Acknowledgement, ResultEnvelope } from '../../../../common/types/result';
import type { ConversationDAO } from '../../../dao/ConversationDAO';
import { getInstance } from '../../../dao/DatabaseManager';
import type { AIService } from '../../aiService/AIService';
import type { Logger } from '../../LoggerService';
import type { AIChatService } from '..';
import type { Remembered } from '../memoryExtraction/memoryExtractor';
import { surelyAsksToRemember } from '../memoryExtraction/wording';
import type { Turn } from '../turn/types';
import { timedId } from '../utils/timedId';
import { CardStatuses } from './CardStatuses';
import { ConversationRun } from './ConversationRun';
import { type AskedAgain, RecordedTurn } from './RecordedTurn';
import type { ReplyCopies } from './ReplyCopies';
import { recoverReply } from './recoverReply';
import { type SessionBroadcast, StoredConversations } from './StoredConversations';

const TAG = 'ConversationSessions';
/**
 * A request without a scene isn't in the set, so it gets no automatic memory.
 */
const AUTO_MEMORY_SCENES: ReadonlySet<string | undefined> = new Set(['chat_panel', 'floating_panel']);

interface Needs {
  readonly dao: ConversationDAO;
  readonly aiChatService: Pick<AIChatService, 'runTurn' | 'processTurnMemories'>;
  readonly aiService: AIService;
  readonly broadcast: SessionBroadcast;
  readonly copies: ReplyCopies;
  readonly logger?: Logger;
}

/** The owner of the conversations: every turn runs here, whichever window began it, and the windows only watch. */
export class ConversationSessions {
  /** By conversation, which so runs one turn at a time. */
  private readonly runs = new Map<string, ConversationRun>();
  /** The last question of each conversation, and what of it the user wrote: that isn't stored. */
  private readonly asked = new Map<string, { readonly question: string; readonly ownText?: string }>();
  /**
   * Each promise is here from the start of its turn until it has settled, for cancelAll to wait
   * on.
   */
  private readonly unsaved = new Set<Promise<unknown>>();
  private readonly stored: StoredConversations;
  private readonly cards: CardStatuses;

  constructor(private readonly needs: Needs) {
    // The cards share this store, because a record that the database refused is held only in its
    // memory.
    this.stored = new StoredConversations(needs.dao, needs.aiService, needs.broadcast);
    this.cards = new CardStatuses(this.stored);
  }

  /** Answers when the turn has ended. */
  send(request: TurnRequest): Promise<TurnOutcome> {
    return this.start(request);
  }

  private async start(request: TurnRequest, askedAgain?: AskedAgain): Promise<TurnOutcome> {
    const { conversationId, options } = request;
    if (!conversationId) return { success: false, error: '缺少会话 ID' };
    // Nothing is awaited between this check and the runs.set below, so two calls for one
    // conversation can't both pass.
    if (this.runs.has(conversationId)) {
      return { success: false, error: '这个对话正在生成，请等它结束或先停止' };
    }

    const requestId = `${options?.requestPrefix || 'ai'}_${timedId(Date.now())}`;
    const run = new ConversationRun({ conversationId, requestId, draft: emptyDraft() }, this.needs.broadcast);
    this.runs.set(conversationId, run);
    this.asked.set(conversationId, { question: messageText(request.content), ownText: request.text });
    // The catch turns a rejection into an outcome.
    const outcome = this.converse(request, run, askedAgain).catch((error) => this.refuse(run, error));
    this.unsaved.add(outcome);
    try {
      // Without the await, the cleanup below would run while the turn is still going.
      return await outcome;
    } finally {
      this.unsaved.delete(outcome);
      this.runs.delete(conversationId);
      run.end();
    }
  }

  /** Asks the last question again. What it has got stays, unless that was a mere notice. */
  async retry({
    conversationId,
    options,
  }: Pick<TurnRequest, 'conversationId' | 'options'>): Promise<TurnOutcome> {
    if (this.runs.has(conversationId)) return { success: false, error: '这个对话正在生成' };
    const conversation = this.stored.load(conversationId);
    if (!conversation) return { success: false, error: '对话不存在' };
    const { messages } = conversation;
    const index = messages.findLastIndex((message) => message?.role === 'user');
    // With no user message the index is -1, and messages[-1] is undefined, so the next check
    // covers an empty conversation too.
    const question = messages[index];
    if (!question) return { success: false, error: '没有可以重新生成的消息' };

    const { content } = question;
    const asked = this.asked.get(conversationId);
    // The noted text counts only if it belongs to this very question. After a restart nothing is
    // noted.
    const isKnown = asked?.question === messageText(content);
    const text = isKnown ? asked.ownText : '';
    // For user, assistant, user, assistant the index is 2: RecordedTurn keeps messages 0 and 1,
    // reuses the question at 2 and takes old replies from 3 on.
    return this.start({ conversationId, content, text, options }, { questionAt: index });
  }

  /**
   * Only signals the stop. The run stays in the map until its turn has settled, so a send straight
   * after this is still refused.
   */
  cancel(conversationId: string): ResultEnvelope {
    const run = this.runs.get(conversationId);
    run?.abortHandle.abort();
    return run ? { success: true } : { success: false, error: '没有正在生成的回复' };
  }

  /** Settles when every turn is saved with the text that it had. */
  async cancelAll(): Promise<void> {
    for (const conversationId of this.runs.keys()) this.cancel(conversationId);
    await Promise.allSettled(this.unsaved);
    // Tries refused saves now instead of leaving them to the 5000 ms timer, which may not fire
    // before the program ends.
    this.stored.saveRest();
  }

  activeStreams(): ActiveStream[] {
    return [...this.runs.values()].map(({ conversationId, requestId, draft }) => ({
      conversationId,
      requestId,
      draft,
    }));
  }

  beginAction(conversationId: string, actionId: string) {
    return this.cards.begin(conversationId, actionId);
  }

  async finishAction(conversationId: string, actionId: string, outcome?: ActionOutcome) {
    // A missing outcome counts as a failure.
    return this.cards.finish(conversationId, actionId, outcome ?? { success: false });
  }

  dismissAction(conversationId: string, actionId: string) {
    return this.cards.dismiss(conversationId, actionId);
  }

  restoreAction(conversationId: string, actionId: string) {
    return this.cards.restore(conversationId, actionId);
  }

  /** At the start, for what was running when the program ended. */
  settleInterrupted(): void {
    const { copies, broadcast } = this.needs;
    copies.recover((copy) => {
      recoverReply(copy, this.stored, broadcast);
      // A copy may go only when the database holds its reply. After a refused save the file is all
      // that would survive another exit.
      return this.stored.isSaved(copy.conversationId);
    });
    this.cards.failInterrupted();
  }

  markMemoryReverted(conversationId: string, requestId: string): Acknowledgement {
    // The order of the spread matters: existing changes replace the empty list, and reverted is
    // set last. A reply without updates gets an empty list and reverted true.
    const success = this.stored.patchReply(conversationId, requestId, ({ memoryUpdates }) => ({
      memoryUpdates: { changes: [], ...memoryUpdates, reverted: true },
    }));
    return { success };
  }

  /** Fails when not even the question could be recorded. */
  private async converse(
    request: TurnRequest,
    run: ConversationRun,
    askedAgain?: AskedAgain,
  ): Promise<TurnOutcome> {
    const { signal } = run.abortHandle;
    const begun = getInstance().whenWritable(
      () => {
        // The stop may have won the race below before this runs. Unchecked, a question would be
        // recorded that no turn answers.
        if (signal.aborted) return null;
        // The constructor loads the record and begin saves it, so both stay in one callback with
        // no wait between them.
        const turn = new RecordedTurn(request, run, this.stored, askedAgain);
        return { turn, prepared: turn.begin() };
      },
      { isWatched: true },
    );
    // Of a question that is stopped before its turn nothing is recorded, and nobody waits on.
    const recorded = await Promise.race([begun, whenAborted(signal)]);
    if (!recorded) return { success: false, cancelled: true };
    // Covers only failures after the question was recorded. If recordFailure itself fails, that
    // goes on to refuse.
    return this.answer(request, run, recorded.turn, recorded.prepared).catch((error) =>
      this.recordFailure(run, errorMessage(error)),
    );
  }

  private async answer(
    request: TurnRequest,
    run: ConversationRun,
    turn: RecordedTurn,
    prepared: Turn,
  ): Promise<TurnOutcome> {
    const copy = this.needs.copies.begin(run, messageText(request.content));
    const result = await this.needs.aiChatService.runTurn({
      ...prepared,
      // The draft grows first, then a write is due within 2000 ms. Chunks at 0, 500 and 1900 ms
      // share one write.
      onChunk: (chunk) => {
        run.add(chunk);
        copy.writeSoon();
      },
      // Marks how much text the messages already cover. If the draft has 120 characters now and
      // 150 later, the copy's last words are the final 30.
      onToolResult: (newMessages) => copy.addMessages(newMessages),
    });
    const outcome = await getInstance().whenWritable(() => turn.finish(result));
    // While the save is refused, the copy stays on the disk for the next start.
    if (this.stored.isSaved(run.conversationId)) await copy.remove();

    const mayRemember =
      result.success && !result.memoryToolUsed && AUTO_MEMORY_SCENES.has(request.options?.scene);
    // Only a missing text falls back to the question; an empty one stays empty and rules out
    // remembering.
    const ownText = request.text ?? messageText(request.content);
    // A successful result can still give a failed outcome, as when the conversation was deleted
    // meanwhile. Nothing awaits the remembering, so the reply isn't delayed, and cancelAll doesn't
    // wait for it either.
    if (outcome.success && mayRemember && ownText) void this.remember(run, ownText, outcome.content);
    return outcome;
  }

  private async remember(
    { conversationId, requestId }: ConversationRun,
    content: string,
    assistantText: string,
  ) {
    const warn = (error: unknown) =>
      this.needs.logger?.warn(TAG, 'auto memory failed', { requestId, error: errorMessage(error) });
    const messages = [{ role: 'user', content }] as const;
    const remembered = await this.needs.aiChatService
      .processTurnMemories({ conversationId, messages, assistantText })
      .catch((error): Remembered => {
        warn(error);
        // A failure is shown on the reply only if the user plainly asked to remember something.
        // Otherwise it is just logged, and the next check returns.
        return { changes: [], ...(surelyAsksToRemember(content) && { missed: 'failed' }) };
      });
    if (remembered.changes.length === 0 && !remembered.withheld && !remembered.missed) return;
    const memoryUpdates = { ...remembered, reverted: false };
    try {
      // Finds the reply by its request id, since later messages may have been added. A refused
      // save throws here, and only the memory note is lost.
      await getInstance().whenWritable(() =>
        this.stored.patchReply(conversationId, requestId, () => ({ memoryUpdates })),
      );
    } catch (error) {
      warn(error);
    }
  }

  /** Without a request id: the page gives the question back to the user. */
  private refuse({ conversationId }: ConversationRun, cause: unknown): TurnOutcome {
    const error = errorMessage(cause);
    this.needs.logger?.error(TAG, 'question not recorded', { conversationId, error });
    return { success: false, error };
  }

  private async recordFailure(
    { conversationId, requestId }: ConversationRun,
    error: string,
  ): Promise<TurnOutcome> {
    this.needs.logger?.error(TAG, 'send failed', { conversationId, error });
    await getInstance().whenWritable(() => {
      const conversation = this.stored.load(conversationId);
      if (!conversation) return;
      const notice = { role: 'assistant', content: `❌ 发生错误: ${error}`, ending: 'failed' } as const;
      // A refused save doesn't throw here but is retried later, so the outcome still carries the
      // request id.
      this.stored.keep(conversationId, { messages: [...conversation.messages, notice] });
    });
    return { success: false, error, requestId };
  }
}

function whenAborted(signal: AbortSignal): Promise<null> {
  // An already aborted signal fires no further event, and this would stay pending. converse
  // therefore listens in the same synchronous stretch in which start makes the run.
  return new Promise((resolve) => signal.addEventListener('abort', () => resolve(null), { once: true }));
}
