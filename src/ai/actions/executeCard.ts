import { canExecute, findAction } from '../../../common/chat/cards';
import type { ActionOutcome } from '../../../common/types/ai/conversation';
import { requireBridge } from '../../api/bridge';
import { useStore } from '../../store/useStore';
import { notifyError, notifyFailure } from '../../ui/notify/notify';
import { emitAiNotesUpdatedFor } from '../../utils/notes/aiNotesUpdated';
import { selectMessages } from '../session/messages';
import { noteOperations } from './actionDeps';
import { type ActionRun, runPendingAction } from './runPendingAction';

interface Confirmation extends Omit<ActionRun, 'action'> {
  readonly conversationId: string;
  readonly actionId: string;
  readonly onTodoUpdated?: () => void;
}

/** Begin, run, finish. The core lets only one click in one window begin a card, and hands out its own copy of it. */
export async function executeCard(confirmation: Confirmation): Promise<void> {
  const { conversationId, actionId, overrides, deps, onTodoUpdated } = confirmation;
  const begun = await requireBridge().ai.session.beginAction(conversationId, actionId);
  if (!begun.success) {
    // A card that another click has begun shows it. One that still waits could not be marked as begun.
    const card = findAction(selectMessages(useStore.getState(), conversationId), actionId);
    if (canExecute(card)) notifyError(`操作失败：${begun.error}`);
    return;
  }

  const run = await runPendingAction({ action: begun.action, overrides, deps });
  const { finalAction, reloadNotes, reloadTodos, ...outcome } = run;
  await report(confirmation, outcome);

  if (reloadTodos) onTodoUpdated?.();
  if (!reloadNotes) return;
  // The core has pushed the changed notes already. After a long load, editors would give up what was typed meanwhile.
  emitAiNotesUpdatedFor(finalAction);
  await noteOperations(deps).loadNotes();
}

async function report({ conversationId, actionId }: Confirmation, outcome: ActionOutcome): Promise<void> {
  try {
    const answer = await requireBridge().ai.session.finishAction(conversationId, actionId, outcome);
    if (!answer.success) throw new Error(answer.error);
  } catch (error) {
    notifyFailure(error, '保存执行结果失败');
  }
}
