/*
 * Carries out the batch actions on what multiSelection in useWindowStore reports as selected. Most
 * go through runOnSelection, which reads the ids, runs the action, reports the result and leaves
 * the mode. Deleting conversations and setting tags take their own way, because there the mode is
 * left only after success.
 */
import { errorMessage } from '../../../common/errorMessage';
import type { Done, Failure } from '../../../common/types/result';
import { removeConversations } from '../../ai/history/removeConversations';
import { saveBeforeDeleting } from '../../store/saving/pageSaves';
import { useStore } from '../../store/useStore';
import { removeTodos } from '../../todos/shared/removeTodos';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { notifyError, reportResult } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import type { TagChoice } from '../multiSelect/BatchTagDialog';
import { useWindowStore } from './useWindowStore';
import { refreshTodoLists } from './windowTodos';

type ItemIds = MultiSelectReport['selectedIds'];

/**
 * Does nothing while no list has registered a controller.
 */
export function leaveMultiSelect(): void {
  useWindowStore.getState().multiSelectController?.exitMultiSelectMode();
}

export function deleteSelection(): Promise<void> {
  const { itemType } = useWindowStore.getState().multiSelection;
  if (itemType === '笔记') return deleteNotes();
  return itemType === '待办事项' ? deleteTodos() : deleteConversations();
}

const deleteNotes = () =>
  runOnSelection('批量删除笔记', async (ids) => {
    // Has to be finished before the deletion starts. If it rejects, no note is deleted and
    // runOnSelection reports the error.
    await saveBeforeDeleting();
    return useStore.getState().batchDeleteNotes(ids.map(Number));
  });

const deleteTodos = () =>
  runOnSelection('批量删除待办事项', async (ids) => {
    // If this rejects, the lists aren't refreshed and the success below isn't returned.
    await removeTodos(ids.map((id) => ({ id: Number(id) })));
    refreshTodoLists();
    return { success: true };
  });

async function deleteConversations(): Promise<void> {
  const { selectedIds } = useWindowStore.getState().multiSelection;
  if (await removeConversations(selectedIds.map(String))) leaveMultiSelect();
}

export const restoreSelection = () =>
  runOnSelection('批量恢复笔记', (ids) => useStore.getState().batchRestoreNotes(ids.map(Number)));

export const deleteSelectionForGood = () =>
  runOnSelection('批量永久删除笔记', (ids) => useStore.getState().batchPermanentDeleteNotes(ids.map(Number)));

export const completeSelection = () =>
  runOnSelection('批量完成待办事项', (ids) => changeTodos(useStore.getState().batchCompleteTodos, ids));

/** The selection stays until the tags are chosen. */
export function chooseTags(): void {
  // Filling taggedNoteIds is what opens the tag dialog. An empty selection leaves it closed.
  useWindowStore.setState(({ multiSelection }) => ({ taggedNoteIds: multiSelection.selectedIds }));
}

/**
 * Works on the ids that the dialog hands back, not on the current selection.
 */
export async function setTags({ noteIds, tags, replaceMode }: TagChoice): Promise<void> {
  const answer = await useStore.getState().batchSetTags(noteIds.map(Number), tags, replaceMode);
  if (!answer.success) return void reportResult(answer, '批量设置标签');
  const { totalCount, updatedCount, errors } = answer.data;
  // With 5 notes in total and 3 updated, the message counts 2 and quotes the first error only. The
  // selection stays.
  if (errors[0]) return notifyError(`${totalCount - updatedCount} 篇笔记没有设置标签：${errors[0]}`);
  debugLogger.log(`成功为 ${noteIds.length} 个笔记设置标签`);
  leaveMultiSelect();
}

async function changeTodos(
  change: (ids: readonly number[]) => Promise<Done | Failure>,
  ids: ItemIds,
): Promise<Done | Failure> {
  const answer = await change(ids.map(Number));
  if (answer.success) refreshTodoLists();
  return answer;
}

/** Shows what went wrong, and ends the mode in any case. */
async function runOnSelection(label: string, run: (ids: ItemIds) => Promise<Done | Failure>): Promise<void> {
  // Read once before the action begins. With nothing selected, nothing is reported and the mode
  // isn't left.
  const { selectedIds } = useWindowStore.getState().multiSelection;
  if (selectedIds.length === 0) return;
  // A rejection becomes an ordinary failure, so the two steps below still run.
  const answer = await run(selectedIds).catch((error) => ({ success: false, error: errorMessage(error) }));
  reportResult(answer, label);
  leaveMultiSelect();
}
