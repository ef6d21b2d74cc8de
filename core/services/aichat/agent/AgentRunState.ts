import type { ToolCallBlock } from '../../llm/types';
import type { ToolOutput } from './toolOutput';
import type { BudgetStopReason, TaskStatus } from './types';

const MAX_TOTAL_ROUNDS = 24;
const MAX_STALLED_ROUNDS = 3;
const MAX_ROUNDS_AFTER_CARD = 2;
const MAX_WEB_SEARCH = 3;

const WEB_SEARCH = 'web_search';

/** Decides from the results of its tool calls how long a turn may go on calling tools. */
export class AgentRunState {
  /** The tools are stopped: the next request is the closing one. */
  wrapUp = false;
  pendingConfirmation = false;
  taskStatus: TaskStatus | undefined;
  stopReason: BudgetStopReason | undefined;

  private rounds = 0;
  private stalled = 0;
  private roundsAfterCard = 0;
  private searches = 0;
  /** A tool has handed over the final result. */
  private delivered = false;
  private thisRound = newRound();
  /** The last answer to each call, by its name and arguments. */
  private readonly seenResults = new Map<string, string>();

  offers(tool: string): boolean {
    return tool !== WEB_SEARCH || this.searches < MAX_WEB_SEARCH;
  }

  record({ name, arguments: args }: ToolCallBlock, { raw, fields, hasFailed }: ToolOutput): void {
    const call = JSON.stringify([name, args]);
    if (hasFailed) this.thisRound.hasFailure = true;
    else if (this.seenResults.get(call) !== raw) this.thisRound.hasProgress = true;
    this.seenResults.set(call, raw);

    const isCard = Boolean(fields.requiresConfirmation);
    const isDelivery = fields.delivered === true;
    this.pendingConfirmation ||= isCard;
    this.delivered ||= isDelivery;
    if ((isCard || isDelivery) && fields.rendered) this.thisRound.inspectsResult = true;
    if (name === WEB_SEARCH) this.searches++;
  }

  /** After the calls of one reply have run. */
  endRound(isContextFull: () => boolean): void {
    const { hasProgress, hasFailure, inspectsResult } = this.thisRound;
    this.thisRound = newRound();
    this.rounds++;

    if (this.pendingConfirmation || this.delivered) {
      this.roundsAfterCard++;
      const mayCorrect = (hasFailure || inspectsResult) && this.roundsAfterCard <= MAX_ROUNDS_AFTER_CARD;
      if (!mayCorrect) this.stopTools(this.pendingConfirmation ? 'awaiting_confirmation' : 'delivered');
      return;
    }

    this.stalled = hasProgress ? 0 : this.stalled + 1;
    this.stopReason = isContextFull() ? 'context_budget' : this.findSpentBudget();
    if (this.stopReason) this.stopTools('incomplete');
  }

  /** For a correction. The rounds go on counting. */
  reopen(): void {
    this.wrapUp = false;
    this.delivered = false;
    this.stalled = 0;
  }

  private findSpentBudget(): BudgetStopReason | undefined {
    if (this.stalled >= MAX_STALLED_ROUNDS) return 'no_progress';
    return this.rounds >= MAX_TOTAL_ROUNDS ? 'budget' : undefined;
  }

  private stopTools(status: TaskStatus): void {
    this.wrapUp = true;
    this.taskStatus = status;
  }
}

/** `inspectsResult`: a result came with its rendering, which the model may want to correct. */
function newRound() {
  return { hasProgress: false, hasFailure: false, inspectsResult: false };
}
