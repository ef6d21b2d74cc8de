/*
 * Carries out what the user has agreed to on a card. An action comes from the pending store or,
 * once that has let it go, is rebuilt from the snapshot the card holds. execute then runs it
 * through ToolExecution with confirmation switched off, while consume only hands it to its caller.
 * Both take the entry out of the store, so a second call without a snapshot is answered with GONE.
 */
import { isWriteTool } from '../../../../common/chat/toolNames';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import type {
  ActionExecution,
  ActionOverrides,
  ActionSnapshot,
  ToolResult,
} from '../../../../common/types/ai/actionExecution';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { ResultWith } from '../../../../common/types/result';
import { labelOf } from '../actions/labels';
import type { ToolRuntime } from '../agent/types';
import type { PendingActionStore, StoredAction } from './PendingActionStore';
import type { ToolExecution } from './ToolExecution';

const GONE = { success: false, error: '待确认操作不存在或已过期' } as const;

/** What happens after the user's yes. That a card runs only once is seen to by its status in the conversation. */
export class ConfirmedActions {
  constructor(
    private readonly store: PendingActionStore,
    private readonly tools: ToolExecution,
  ) {}

  async execute(
    actionId: string,
    overrides?: ActionOverrides | null,
    fallback?: ActionSnapshot | null,
    runtime: ToolRuntime = {},
  ): Promise<ActionExecution> {
    const taken = this.take(actionId, fallback);
    if (!taken) return GONE;

    const action = { ...taken, args: withOverrides(taken, overrides) };
    try {
      // Set after the spread, so that a requireConfirmation in the runtime cannot turn this call
      // into another card.
      const options = { ...runtime, requireConfirmation: false };
      const result: ToolResult = JSON.parse(await this.tools.execute(action.name, action.args, options));
      // A result with neither an error nor success: false counts as done, so a tool need not say
      // success: true.
      if (!result.error && result.success !== false) return { success: true, action, result };
      return { success: false, error: result.error || '操作执行失败', action, result };
    } catch (error) {
      return { success: false, error: errorMessage(error), action };
    }
  }

  /** For what a page carries out itself: whiteboards and widgets. */
  consume(actionId: string, fallback?: ActionSnapshot | null): ResultWith<{ readonly action: StoredAction }> {
    const action = this.take(actionId, fallback);
    return action ? { success: true, action } : GONE;
  }

  /** After the store's few minutes, and after a restart, the card itself says what to do. */
  private take(id: string, card: ActionSnapshot | null | undefined): StoredAction | null {
    const stored = this.store.take(id);
    // The stored action comes before the card. A snapshot that names no write tool, such as
    // read_note, gives null here and so GONE.
    if (stored || !card || !isWriteTool(card.name)) return stored;
    const { name, args, context } = card;
    return {
      id,
      name,
      label: labelOf(name),
      args: isRecord(args) ? args : {},
      context: isRecord(context) ? context : null,
    };
  }
}

/**
 * Only the one list that the user can edit is exchanged; the other arguments, such as
 * source_note_id, stay as they were proposed.
 */
function withOverrides({ name, args }: StoredAction, overrides?: ActionOverrides | null): ToolArguments {
  const { todos, edits } = overrides ?? {};
  if (name === 'create_todos' && Array.isArray(todos)) return { ...args, todos };
  if (name === 'edit_notes' && Array.isArray(edits)) return { ...args, edits };
  return args;
}
