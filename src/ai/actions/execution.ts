import type { ActionSnapshot } from '../../../common/types/ai/actionExecution';
import type { PendingAction, WidgetActionResult } from '../../../common/types/ai/conversation';
import { requireBridge } from '../../api/bridge';

/** What an executor answers when it has made its change. It throws when it hasn't. */
export interface Executed {
  readonly message?: string;
  /** As it was carried out, the user's choices included. */
  readonly action?: ActionSnapshot;
  readonly noteId?: number | string | null;
  readonly resultData?: WidgetActionResult;
}

/** The core forgets an action after a few minutes, and can rebuild it from this. */
export function actionSnapshot({ name, args, context }: PendingAction): ActionSnapshot {
  return { name, args: args ?? {}, context: context ?? null };
}

/** Takes an action that the page carries out itself out of the core's hands. */
export async function consumeAction(card: PendingAction): Promise<ActionSnapshot> {
  const answer = await requireBridge().ai.consumePendingAction(card.actionId, actionSnapshot(card));
  if (!answer.success) throw new Error(answer.error || '待确认操作不存在或已过期');
  const { args, context } = answer.action;
  return { name: card.name, args: args ?? card.args ?? {}, context: context ?? card.context ?? null };
}
