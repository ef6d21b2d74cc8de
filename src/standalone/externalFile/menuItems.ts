/*
 * Builds the entries of the context menu and of the "more" menu from the state that the editing
 * object has at that moment. The lists are snapshots: labels and disabled flags are fixed when a
 * list is made, so it has to be built anew for each opening. The clicks call methods of the
 * editing object or the text actions, and drop the promises they get.
 */
import { isMac } from '../../store/main/isMac';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';
import { menuKey } from '../../ui/menus/menuKey';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { isDirty } from './fileState';
import { copyText, pasteInto, runEditCommand, selectPreview } from './textActions';

const DIVIDER: ContextMenuItem = { divider: true };

/** For a secondary click on the text area, or on the preview when there is none. */
export function externalFileContextMenuItems(
  editing: ExternalFileEditing,
  area: HTMLTextAreaElement | null,
  copyAll: () => void,
): ContextMenuItem[] {
  // With a text area the entries act on its text; without one, on what is selected in the page.
  return [
    ...(area ? editItems(editing, area) : previewItems(editing)),
    DIVIDER,
    { label: '复制全文', onClick: copyAll },
    copyPathItem(editing),
    DIVIDER,
    revealItem(editing),
    importItem(editing),
  ];
}

/**
 * Reloading is disabled while there are unsaved edits.
 */
export function moreMenuItems(editing: ExternalFileEditing): ContextMenuItem[] {
  return [
    copyPathItem(editing),
    revealItem(editing),
    { label: '重新载入', disabled: isDirty(editing.state), onClick: () => void editing.load() },
    DIVIDER,
    importItem(editing),
  ];
}

function editItems(editing: ExternalFileEditing, area: HTMLTextAreaElement): ContextMenuItem[] {
  // The selection is taken when the menu is built, so copying still has these words if the click
  // moves the focus. Empty, it disables cutting and copying.
  const selected = area.value.slice(area.selectionStart, area.selectionEnd);
  return [
    { label: '撤销', onClick: () => runEditCommand(area, 'undo') },
    { label: '重做', onClick: () => runEditCommand(area, 'redo') },
    DIVIDER,
    { label: '剪切', disabled: !selected, onClick: () => runEditCommand(area, 'cut') },
    copyItem(selected),
    { label: '粘贴', onClick: () => void pasteInto(area) },
    { label: '全选', onClick: () => runEditCommand(area, 'selectAll') },
    DIVIDER,
    {
      label: `保存（${menuKey('S')}）`,
      disabled: !isDirty(editing.state),
      // Offered only while something differs from what was last read or written.
      onClick: () => void editing.saveExternalFile(),
    },
    { label: '切换到预览', onClick: () => void editing.setMode('preview') },
  ];
}

function previewItems(editing: ExternalFileEditing): ContextMenuItem[] {
  // getSelection may answer null, which becomes an empty string and disables copying.
  return [
    copyItem(String(getSelection() ?? '')),
    { label: '全选', onClick: selectPreview },
    DIVIDER,
    {
      label: `编辑（${menuKey('E')}）`,
      disabled: !editing.state.file?.writable,
      // Stays disabled both before a file is loaded and for one that can't be written.
      onClick: () => void editing.setMode('edit'),
    },
    { label: '重新载入', onClick: () => void editing.load() },
  ];
}

function copyItem(selected: string): ContextMenuItem {
  return { label: '复制', disabled: !selected, onClick: () => void copyText(selected) };
}

function copyPathItem({ path }: ExternalFileEditing): ContextMenuItem {
  return { label: '复制文件路径', onClick: () => void copyText(path) };
}

function revealItem({ path }: ExternalFileEditing): ContextMenuItem {
  return {
    label: isMac ? '在访达中显示' : '在文件夹中显示',
    // Without the catch, a refusal would end as an unhandled rejection; it is only logged.
    onClick: () => void appBridge.externalFiles.reveal(path).catch((error) => console.error(error)),
  };
}

function importItem(editing: ExternalFileEditing): ContextMenuItem {
  // Disabled without a file, and while an import runs, so that a menu opened then can't start a
  // second one.
  const { file, isImporting } = editing.state;
  return { label: '导入为笔记', disabled: !file || isImporting, onClick: () => void editing.importAsNote() };
}
