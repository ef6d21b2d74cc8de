import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { isInTable } from '@tiptap/pm/tables';
import { memo } from 'react';
import { TrashIcon } from '../../../icons/trashIcons';
import { FLOATING_MENU_MARGIN } from '../../editor/placeContextMenu';
import { tableMarginBox } from '../anchors';
import { BlockFrame, BlockFrameBar } from '../BlockFrame';
import type { EditorMenuProps } from '../FloatingMenu';
import { holdStill } from '../holdStill';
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
    <BlockFrame editor={editor} containerRef={containerRef} findBox={() => tableMarginBox(editor)}>
      <Track>
        <Bar role="toolbar" aria-label="表格" aria-orientation="vertical" onPointerDown={holdStill}>
          <Buttons editor={editor} />
        </Bar>
      </Track>
    </BlockFrame>
  );
}

const Buttons = memo(function Buttons({ editor }: Pick<EditorMenuProps, 'editor'>) {
  return BUTTONS.map(({ label, title, command }) => (
    <Tooltip key={command} title={title} placement="left">
      <BlockBarButton
        danger={command.startsWith('delete')}
        onClick={() => editor.chain().focus()[command]().run()}
      >
        {label}
      </BlockBarButton>
    </Tooltip>
  ));
});

const BAR_HEIGHT = 176;

/** Where the bar can go while the text scrolls: along the table, and up from its first row when that is the last in sight. */
const Track = styled('div')({
  position: 'absolute',
  inset: `${-BAR_HEIGHT}px auto 0 0`,
  '&::before': { content: '""', display: 'block', height: BAR_HEIGHT },
});

const Bar = styled(BlockFrameBar)({
  position: 'sticky',
  insetBlock: FLOATING_MENU_MARGIN,
  flexDirection: 'column',
  // The text has 28 pixels of room at its side, and the words in the cells have 14.
  width: 34,
  marginLeft: 1,
  maxHeight: `calc(var(--seen-height) - ${2 * FLOATING_MENU_MARGIN}px)`,
  padding: '3px 0',
  '& > button': { height: 24, padding: 0, fontSize: '11px', lineHeight: 1 },
});
