/*
 * Builds the menu items for an instance and the note picker that one of them needs. Choosing that
 * item stores the instance in `inserted`, which opens the picker, and the chosen note then gets a
 * link to it. The other items act at once through the shared widget actions or a callback of the
 * caller.
 */
import { useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import type { InstanceSummary, ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { isInstanceOnHome, useHomeStore } from '../../store/home/useHomeStore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { useWidgetStore } from '../../store/widgets';
import {
  confirmDeleteWidgetInstance,
  pinInstanceToDesktop,
  putInstanceOnHome,
  renameWidgetInstance,
} from '../../store/widgets/widgetActions';
import { appendWidgetLinkToNote } from '../../store/widgets/widgetLinks';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';
import { NotePickerDialog } from '../../ui/notePicker/NotePickerDialog';
import { askAboutWidgetsAgain } from '../useWidgetAnswer';

/** What can be done with an instance. The caller draws `notePicker`, which one of the items opens. */
export function useInstanceMenu(widget: ListedWidget) {
  // The instance that waits for a note. It doubles as the picker's open flag, so null means
  // closed.
  const [inserted, setInserted] = useState<InstanceSummary | null>(null);

  const insertInto = async (note: PageNote) => {
    if (!inserted) return;
    // The link goes behind the stored text, which a save that is still due would replace.
    await flushEditorSaves();
    await appendWidgetLinkToNote(note, widget.name, inserted);
    // This comes last, because answers read before the link is stored would not include it.
    askAboutWidgetsAgain();
  };
  const remove = async (instance: InstanceSummary) => {
    // Without a confirmed delete the instance stays open. After one, clearing the active instance
    // leads back to the overview.
    if (await confirmDeleteWidgetInstance(instance))
      useWidgetStore.getState().setActiveInstance(widget.id, null);
  };
  // The label for the home page is read when this is called and is not updated later, so the list
  // should be built when the menu opens and not be kept. Without `onShowData` the item for the
  // data is hidden.
  const listItems = (instance: InstanceSummary, onShowData?: () => void): readonly ContextMenuItem[] => [
    { label: '插入到笔记…', onClick: () => setInserted(instance) },
    {
      label: isInstanceOnHome(useHomeStore.getState(), instance.id) ? '从首页移除' : '放到首页',
      onClick: () => putInstanceOnHome(instance.id),
    },
    { label: '固定到桌面', onClick: () => pinInstanceToDesktop(instance.id) },
    { label: '查看数据', hidden: !onShowData, onClick: onShowData },
    { label: '重命名', onClick: () => renameWidgetInstance(instance) },
    { divider: true },
    { label: '删除实例', danger: true, onClick: () => remove(instance) },
  ];

  const notePicker = (
    <NotePickerDialog
      title="插入到笔记"
      description="在所选笔记的末尾显示这个组件。"
      open={inserted !== null}
      onClose={() => setInserted(null)}
      onSelect={insertInto}
    />
  );
  return { listItems, notePicker };
}
