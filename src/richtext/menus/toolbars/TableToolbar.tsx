import Tooltip from '@mui/material/Tooltip';
import { isInTable } from '@tiptap/pm/tables';
import { memo } from 'react';
import { TrashIcon } from '../../../icons/trashIcons';
import { tableCellAnchorRect } from '../anchors';
import { type EditorMenuProps, FloatingMenu } from '../FloatingMenu';
import { BlockBarButton } from '../menuRows';

const BUTTONS = [
  { label: '上行', title: '在上方添加行', command: 'addRowBefore' },
  { label: '下行', title: '在下方添加行', command: 'addRowAfter' },
  { label: '左列', title: '在左侧添加列', command: 'addColumnBefore' },
  { label: '右列', title: '在右侧添加列', command: 'addColumnAfter' },
  { label: '删行', title: '删除当前行', command: 'deleteRow' },
  { label: '删列', title: '删除当前列', command: 'deleteColumn' },
  { label: <TrashIcon sx={{ fontSize: 16 }} />, title: '删除整个表格', command: 'deleteTable' },
] as const;

/** Adds and deletes rows and columns around the cell with the caret. */
export function TableToolbar({ editor, containerRef }: EditorMenuProps) {
  if (!editor.isFocused || !isInTable(editor.state)) return null;
  return (
    <FloatingMenu
      role="toolbar"
      aria-label="表格"
      containerRef={containerRef}
      findAnchor={() => tableCellAnchorRect(editor)}
      placement="top"
      align="center"
      offset={8}
    >
      <Buttons editor={editor} />
    </FloatingMenu>
  );
}

const Buttons = memo(function Buttons({ editor }: Pick<EditorMenuProps, 'editor'>) {
  return BUTTONS.map(({ label, title, command }) => (
    <Tooltip key={command} title={title} placement="top">
      <BlockBarButton
        danger={command.startsWith('delete')}
        onClick={() => editor.chain().focus()[command]().run()}
      >
        {label}
      </BlockBarButton>
    </Tooltip>
  ));
});
