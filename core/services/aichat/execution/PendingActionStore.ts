import { isRecord } from '../../../../common/isRecord';
import type { ActionSnapshot } from '../../../../common/types/ai/actionExecution';
import type {
  ActionContext,
  NoteEditPreview,
  PendingAction,
  ToolArguments,
} from '../../../../common/types/ai/conversation';
import { textOf } from '../../../utils/givenValues';
import { labelOf } from '../actions/labels';
import { MEMORY_TOOLS, reviewMemory, type SearchableMemory } from '../actions/memoryReview';
import { summarizeAction } from '../actions/summaries';
import { timedId } from '../utils/timedId';

const PENDING_ACTION_TTL_MS = 600_000;
/** A yes that reaches the model has confirmed nothing: the page keeps those that do. */
export const NOT_WRITTEN =
  '确认卡已显示，还没有写入。只有看到「用户已确认，操作已执行」才算完成。在那之前用户又发来消息（哪怕是「好的」），说明卡片还在等待：请他点卡片上的确认按钮，不要说已经完成。';
const CONFIRMATION_HINT = `${NOT_WRITTEN}不要再次调用同一写入工具创建重复计划，除非用户又明确提出同一要求：这说明卡片已被忽略。`;

/** What a write tool answers instead of writing: the card, and a word to the model. */
export interface Proposal extends PendingAction {
  readonly requiresConfirmation: true;
  readonly confirmationHint: string;
}

export interface StoredAction extends ActionSnapshot {
  readonly id: string;
  readonly label: string;
}

/** The changes that wait for the user's yes. Only in memory: the card in the conversation is the lasting copy. */
export class PendingActionStore {
  private readonly entries = new Map<string, { readonly action: StoredAction; readonly expiresAt: number }>();

  constructor(private readonly getMemoryService: () => SearchableMemory | undefined = () => undefined) {}

  async create(
    name: string,
    args: ToolArguments,
    context?: ActionContext | null,
    { preview }: { readonly preview?: NoteEditPreview } = {},
  ): Promise<Proposal> {
    const now = Date.now();
    for (const [id, { expiresAt }] of this.entries) if (expiresAt <= now) this.entries.delete(id);

    const id = timedId(now, 6);
    const memoryReview = MEMORY_TOOLS.has(name)
      ? await reviewMemory(textOf(args.content).trim(), this.getMemoryService())
      : null;
    const action = { name, label: labelOf(name), args, context: isRecord(context) ? context : null };
    this.entries.set(id, { action: { id, ...action }, expiresAt: now + PENDING_ACTION_TTL_MS });
    return {
      requiresConfirmation: true,
      actionId: id,
      ...action,
      summary: summarizeAction(name, args, preview),
      confirmationHint: CONFIRMATION_HINT,
      memoryReview,
      ...(preview && { preview }),
    };
  }

  /** Answers an action once, and never after its time. */
  take(actionId: string): StoredAction | null {
    const entry = this.entries.get(actionId);
    this.entries.delete(actionId);
    return entry && entry.expiresAt > Date.now() ? entry.action : null;
  }
}
