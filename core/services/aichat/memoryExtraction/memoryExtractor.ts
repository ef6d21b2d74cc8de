/*
 * After a turn, decides from the last user message whether memories may be written or removed, and
 * reports what changed. Wording checks come first and end most turns before any model is called;
 * those that pass wait in a queue per conversation. The extraction then searches related memories,
 * has the model propose operations and applies the permitted ones in order. The queue and the time
 * of the last automatic attempt are the only state, and that time is shared by all conversations.
 */
import { messageText } from '../../../../common/chat/messageModel';
import { errorMessage } from '../../../../common/errorMessage';
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import { Turns } from '../../../../common/Turns';
import type { ChatMessage } from '../../../../common/types/ai/ai';
import type { MemoryChange, MemoryUpdates } from '../../../../common/types/ai/conversation';
import type { MemoryItem } from '../../../../common/types/ai/memory';
import type { Logger } from '../../LoggerService';
import type { Mem0Service } from '../../memory/Mem0Service';
import {
  applyOperation,
  isWarranted,
  type MemoryWriter,
  type Operation,
  parseOperations,
  selectOperations,
} from './operations';
import { writeExtractionRequest } from './prompt';
import {
  asksToForget,
  isExplicitRequest,
  isLastingStatement,
  isSensitive,
  surelyAsksToRemember,
  withoutSecrets,
} from './wording';

/**
 * Counts across all conversations of one extractor. Explicit requests neither wait for it nor
 * start it.
 */
const COOLDOWN_MS = 300_000;
/**
 * Measured after secrets are taken out: an explicit "忘掉它" has 3 characters and goes no further.
 */
const LEAST_CHARS = { explicit: 4, automatic: 12 } as const;
const GENERATION = { temperature: 0, bypassTokenLimit: true, timeoutMs: 30_000 } as const;

type Memory = MemoryWriter & Pick<Mem0Service, 'isAvailable' | 'getSetting' | 'searchMemories'>;

interface Needs {
  /** Asked at each use: the memory may be ready only after the assistant. */
  readonly getMemoryService: () => Memory | null | undefined;
  readonly generate: (
    messages: ChatMessage[],
    options: typeof GENERATION,
  ) => Promise<{ readonly content: string }>;
  readonly logger?: Logger;
}

export type Remembered = Omit<MemoryUpdates, 'reverted'>;

export interface FinishedTurn {
  readonly conversationId?: string;
  /** The last of the user is examined. */
  readonly messages: readonly ChatMessage[];
  readonly assistantText?: string;
}

/** Looks after a turn whether the user has said something worth keeping. Mostly nothing is. */
export class MemoryExtractor {
  /** By conversation. */
  private readonly extractions = new Turns();
  /**
   * Minus infinity lets the first attempt pass, as any time less this is infinite and so not below
   * the cooldown.
   */
  private lastAutomaticAttempt = Number.NEGATIVE_INFINITY;

  constructor(private readonly needs: Needs) {}

  /**
   * Only the boolean false turns learning off; an unset value counts as on through the default.
   */
  isEnabled(): boolean {
    const memory = this.needs.getMemoryService();
    return !!memory && memory.isAvailable() && memory.getSetting('auto_memory', true) !== false;
  }

  /** The turns of one conversation are taken one after the other, so that each sees what the last has written. */
  async processTurn({ conversationId, messages }: FinishedTurn): Promise<Remembered> {
    const memory = this.needs.getMemoryService();
    const text = messageText(messages.findLast(({ role }) => role === 'user')?.content).trim();
    const isExplicit = isExplicitRequest(text);
    // Cards can remember things, too, but nothing else forgets them.
    const mayLearn = this.isEnabled();
    // With learning turned off, a request to forget still goes through; extract then lets nothing
    // but deletions pass.
    const mayAct = mayLearn || (isExplicit && asksToForget(text));
    if (!memory?.isAvailable() || !mayAct) {
      // Reported only when the wording surely asks to remember, so an ordinary turn with learning
      // off stays silent.
      const missed = memory?.isAvailable() ? 'off' : 'notReady';
      return { changes: [], ...(surelyAsksToRemember(text) && { missed }) };
    }
    // "记住我叫小明。密码是abc123。" becomes "记住我叫小明。", and withheld is then true. Automatic text stays whole
    // here, because extract drops it altogether when it is sensitive.
    const said = isExplicit ? withoutSecrets(text) : text;
    // Turns without a conversation id share one queue.
    const remembered = await this.extractions.take(conversationId || 'default', () =>
      this.extract(said, { isExplicit, mayLearn }, memory),
    );
    return { ...remembered, withheld: said !== text && !asksToForget(text) };
  }

  private async extract(
    text: string,
    { isExplicit, mayLearn }: { readonly isExplicit: boolean; readonly mayLearn: boolean },
    memory: Memory,
  ): Promise<Remembered> {
    // When withoutSecrets has left an empty string, the length check ends the turn here.
    const isShort = text.length < LEAST_CHARS[isExplicit ? 'explicit' : 'automatic'];
    if (isSensitive(text) || isShort) return { changes: [] };
    // The attempt is taken last, so that only a lasting statement uses up the cooldown. It stays
    // used even if the search or the model fails afterwards.
    if (!isExplicit && !(isLastingStatement(text) && this.takeAutomaticAttempt())) return { changes: [] };

    // These items serve twice: the model sees them, and apply can update or delete no others. An
    // explicit request also searches the episodic layer, so it can correct or remove what is found
    // there.
    const known = await memory.searchMemories(MEMORY_USER_ID, text, {
      limit: 8,
      layers: isExplicit ? ['profile', 'semantic', 'episodic'] : ['profile', 'semantic'],
      threshold: 0.1,
      touch: false,
    });
    const reply = await this.needs.generate(writeExtractionRequest(text, isExplicit, known), GENERATION);
    // Null stands for no change, 'failed' for an error. If one of three explicit operations fails,
    // the other two are still reported, together with missed: 'failed'.
    const done: (MemoryChange | 'failed' | null)[] = [];
    for (const operation of selectOperations(parseOperations(reply.content), isExplicit)) {
      const isAllowed = mayLearn || operation.kind === 'delete';
      if (isAllowed && isWarranted(operation, text, isExplicit))
        done.push(await this.apply(operation, known, memory));
    }
    const changes = done.filter((change) => change !== null && change !== 'failed');
    return { changes, ...(isExplicit && done.includes('failed') && { missed: 'failed' }) };
  }

  /**
   * Checks and sets the time without an await between, so two conversations running side by side
   * cannot both pass. After an attempt at 0 ms, one at 299,999 is refused and one at 300,000
   * allowed; a refusal does not move the time.
   */
  private takeAutomaticAttempt(): boolean {
    const now = Date.now();
    if (now - this.lastAutomaticAttempt < COOLDOWN_MS) return false;
    this.lastAutomaticAttempt = now;
    return true;
  }

  /**
   * Turns an error into a value, so that the operations after it still run.
   */
  private async apply(
    operation: Operation,
    known: readonly MemoryItem[],
    memory: Memory,
  ): Promise<MemoryChange | 'failed' | null> {
    const { logger } = this.needs;
    try {
      const change = await applyOperation(operation, known, memory);
      if (change) logger?.info('MemoryExtractor', 'memories updated', { count: 1, ops: [change.op] });
      return change;
    } catch (error) {
      logger?.warn('MemoryExtractor', 'apply failed', { op: operation.kind, error: errorMessage(error) });
      return 'failed';
    }
  }
}
