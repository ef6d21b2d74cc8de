/*
 * Connects the bar for multiple selection with the window's state: the stores tell what is
 * selected and whether the trash is open, and from this follow the actions on offer. The actions
 * themselves come from batchActions and take no ids here. Deleting for good is the exception in
 * that it passes through a small state of its own, which asks for a second click.
 */
import { useEffect } from 'react';
import { SuccessIcon } from '../../icons/controlIcons';
import { DeleteForeverIcon, RestoreIcon } from '../../icons/trashIcons';
import { useStore } from '../../store/useStore';
import type { CustomAction } from '../../ui/lists/MultiSelectBar';
import { useBriefValue } from '../../utils/hooks/useBriefValue';
import { lazily } from '../../utils/lazily';
import { waitForFirstPicture } from '../startup/firstPicture';
import {
  chooseTags,
  completeSelection,
  deleteSelection,
  deleteSelectionForGood,
  leaveMultiSelect,
  restoreSelection,
} from './batchActions';
import { useWindowStore } from './useWindowStore';

const ListSelectionBar = lazily(() => import('../multiSelect/ListSelectionBar'), 'ListSelectionBar');

/** What can be done with the items that are selected in a list. */
export function SelectionBar() {
  const selection = useWindowStore((state) => state.multiSelection);
  const controller = useWindowStore((state) => state.multiSelectController);
  const isTrashOpen = useStore((state) => state.noteTrashOpen);
  const deleteForGood = useDeleteForGood(selection);
  // It moves all that stands below it, so it must not come later than the boxes of the rows.
  useEffect(() => void waitForFirstPicture().then(ListSelectionBar.load), []);
  // This has to stay below the hooks, which React needs in the same number and order at each
  // drawing.
  if (!selection.isActive) return null;

  const { itemType, selectedIds } = selection;
  const isNotes = itemType === '笔记';
  const isTrash = isNotes && isTrashOpen;
  // An action that doesn't fit is passed as undefined. Notes in the trash thus get export, restore
  // and final deletion, but neither tags nor the plain deletion.
  return (
    <ListSelectionBar
      visible
      selectedCount={selection.selectedCount}
      totalCount={selection.totalCount}
      itemType={itemType}
      onSelectAll={() => controller?.selectAll()}
      onSelectNone={() => controller?.selectNone()}
      onClose={leaveMultiSelect}
      onDelete={isTrash ? undefined : deleteSelection}
      onSetTags={isNotes && !isTrash ? chooseTags : undefined}
      exportNoteIds={isNotes ? selectedIds : undefined}
      customActions={[
        ...(isTrash ? [RESTORE, deleteForGood] : []),
        ...(itemType === '待办事项' ? [COMPLETE] : []),
      ]}
    />
  );
}

const RESTORE: CustomAction = {
  key: 'restore',
  label: '批量恢复',
  icon: <RestoreIcon />,
  color: 'primary',
  onClick: restoreSelection,
};

const COMPLETE: CustomAction = {
  key: 'complete',
  label: '设为完成',
  icon: <SuccessIcon />,
  color: 'success',
  onClick: completeSelection,
};

const ARMED_MS = 3000;

/** Takes a second click, soon and on the same selection. */
function useDeleteForGood(selection: object): CustomAction {
  const [armedFor, setArmedFor] = useBriefValue<object>(ARMED_MS);
  // Compared by identity, not by ids: a new selection object disarms the button even if it holds
  // the same items.
  const isArmed = armedFor === selection;

  // isArmed is the value of the last drawing, so it still holds after the state is reset. The
  // first click only arms; the second disarms and deletes.
  const click = () => {
    setArmedFor(isArmed ? null : selection);
    if (isArmed) void deleteSelectionForGood();
  };
  return {
    key: 'delete-for-good',
    label: isArmed ? '确认删除' : '永久删除',
    icon: <DeleteForeverIcon />,
    color: isArmed ? 'error' : 'inherit',
    variant: isArmed ? 'contained' : 'text',
    onClick: click,
  };
}
