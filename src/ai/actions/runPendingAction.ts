import { changesStoredNote, embedsTodos } from '../../../common/chat/storedNotes';
import { errorMessage } from '../../../common/errorMessage';
import type { ActionOverrides, ActionSnapshot } from '../../../common/types/ai/actionExecution';
import type { ActionOutcome, PendingAction } from '../../../common/types/ai/conversation';
import { requireBridge } from '../../api/bridge';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import type { ActionDeps } from './actionDeps';
import {
  NOTE_RELOAD_ACTIONS,
  NOTE_RESULT_ACTIONS,
  TODO_ACTIONS,
  WHITEBOARD_ACTIONS,
  WIDGET_ACTIONS,
} from './actionKinds';
import { clearActionProgress, ensureActionProgressListener } from './actionProgress';
import { type ActionTask, STOPPED_MESSAGE, startActionTask } from './actionTasks';
import { applySettingsChanges } from './aiSettings';
import { executeWidgetAction } from './executeWidgetAction';
import { actionSnapshot, type Executed } from './execution';

export interface ActionRun {
  readonly action: PendingAction;
  readonly overrides?: ActionOverrides | null;
  readonly deps?: ActionDeps;
}

/** How a card ended, and what the page has to read again because of it. */
interface RunOutcome extends ActionOutcome {
  readonly finalAction: ActionSnapshot;
  readonly reloadNotes: boolean;
  readonly reloadTodos: boolean;
}

/** Carries out a confirmed card. Never fails: a failure is an outcome. */
export async function runPendingAction(run: ActionRun): Promise<RunOutcome> {
  const { action } = run;
  if (!action.actionId) return failure(action, '待确认操作无效', '');
  try {
    // Must come before the change, which would otherwise work on a note that lacks what was just
    // typed. If saving fails, the card isn't started.
    if (changesStoredNote(action)) await flushEditorSaves();
  } catch (error) {
    const text = `当前笔记有未保存的修改且保存失败，已暂停 AI 修改：${errorMessage(error)}`;
    return failure(action, text, text);
  }

  const runsInPage = WHITEBOARD_ACTIONS.has(action.name) || WIDGET_ACTIONS.has(action.name);
  // The core has to be told to stop its own work. Work in the page watches the task instead, so it
  // needs no callback.
  const onCancel = runsInPage ? undefined : () => requireBridge().ai.cancelPendingAction(action.actionId);
  // Stays undefined when starting throws, as it does for a card that is already running, so this
  // call can't dispose of the other run's task.
  let task: ActionTask | undefined;
  try {
    ensureActionProgressListener();
    task = startActionTask(action.actionId, { onCancel });
    // The awaits matter: without them a rejection would escape the catch, and the cleanup would
    // run while the work was still going on.
    return runsInPage ? success(action, await executeInPage(run, task)) : await runInCore(run, task);
  } catch (error) {
    const text = errorMessage(error) || '未知错误';
    // Once the task is stopped, any error counts as the stop, whatever its own text says.
    if (task?.signal.aborted) return { ...failure(action, text, STOPPED_MESSAGE), cancelled: true };
    // An AbortError that didn't come from this task's signal is still told as cancelled, but with
    // the usual failure message.
    return { ...failure(action, text), cancelled: error instanceof Error && error.name === 'AbortError' };
  } finally {
    task?.dispose();
    clearActionProgress(action.actionId);
  }
}

async function executeInPage({ action, overrides = null, deps = {} }: ActionRun, task: ActionTask) {
  if (WIDGET_ACTIONS.has(action.name)) return executeWidgetAction(action, task);
  // Loaded only when a whiteboard card is run. If loading fails, the card ends as a failure like
  // any other.
  const { executeWhiteboardAction } = await import('./executeWhiteboardAction');
  return executeWhiteboardAction(action, overrides, deps, task);
}

async function runInCore({ action, overrides = null }: ActionRun, task: ActionTask): Promise<RunOutcome> {
  const answer = await requireBridge().ai.executePendingAction(
    action.actionId,
    overrides,
    actionSnapshot(action),
  );
  // A stop that came too late changes nothing: what is written must not be offered for another try.
  if (answer.success) {
    const { message, id, noteId, settingsChanges } = answer.result;
    // Throws when the settings can't be stored, so the card then ends as a failure although the
    // core had answered with success.
    if (action.name === 'update_settings') await applySettingsChanges(settingsChanges ?? []);
    return success(action, { action: answer.action, message, noteId: id ?? noteId });
  }
  // Without a stop this is a plain failure. After one, the core's answer may still name a note,
  // and then the outcome carries its id and asks for the notes to be reloaded.
  if (!task.signal.aborted) return failure(action, answer.error || '未知错误');
  const text = answer.error || '已停止';
  const resultNoteId = answer.result?.note_id ?? null;
  return {
    ...failure(action, text, text),
    cancelled: true,
    resultNoteId,
    reloadNotes: resultNoteId !== null,
  };
}

/**
 * An executor that names no action leaves the card itself as the final one. The note id is kept
 * only for tools that lead to a note, and becomes a number: "7" gives 7, while a missing id or
 * text that isn't a number gives null.
 */
function success(card: PendingAction, { action = card, message, noteId, resultData }: Executed): RunOutcome {
  return {
    success: true,
    cancelled: false,
    message: message || '操作已完成',
    finalAction: action,
    resultNoteId: (NOTE_RESULT_ACTIONS.has(card.name) && Number(noteId)) || null,
    resultData: resultData ?? null,
    reloadNotes: NOTE_RELOAD_ACTIONS.has(card.name) || embedsTodos(card),
    reloadTodos: TODO_ACTIONS.has(card.name),
  };
}

/**
 * The message puts a prefix before the error unless the caller passes one of its own, as is done
 * for texts that already read as whole sentences.
 */
function failure(card: PendingAction, error: string, message = `操作失败：${error}`): RunOutcome {
  return {
    success: false,
    cancelled: false,
    message,
    error,
    finalAction: card,
    resultNoteId: null,
    resultData: null,
    reloadNotes: false,
    reloadTodos: false,
  };
}
