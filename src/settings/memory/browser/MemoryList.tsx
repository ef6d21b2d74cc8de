/*
 * Draws memories as rows that share a single menu. A right click or the button of a row reports an
 * anchor and its memory to the list, which keeps both and opens the menu there. Choosing an entry
 * hands that memory to the caller, which does the editing or deleting.
 */
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import type { CSSObject, Theme } from '@mui/material/styles';
import { memo, useCallback, useState } from 'react';
import { EditIcon, MoreIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import type { ContextMenuAnchor } from '../../../ui/menus/AnchoredMenu';
import { ItemContextMenu } from '../../../ui/menus/ItemContextMenu';
import { rowInlineActionSx } from '../../../ui/styles/rowInlineActionSx';
import { LayerSquare } from '../LayerSquare';
import { memoryCaption, type ShownMemory } from './memoryCaption';

interface MemoryListProps {
  readonly memories: readonly ShownMemory[];
  readonly onEdit: (memory: ShownMemory) => void;
  readonly onDelete: (memory: ShownMemory) => void;
}

export function MemoryList({ memories, onEdit, onDelete }: MemoryListProps) {
  // Anchor and memory are set together, so the menu can't stand at one row and act on another.
  // Undefined means closed.
  const [menu, setMenu] = useState<{ readonly anchor: ContextMenuAnchor; readonly memory: ShownMemory }>();
  // Has to keep its identity, or the memo of Row would be in vain. As it is, opening the menu
  // redraws the row that gains the highlight and the one that loses it, not the hundreds between.
  const openMenu = useCallback<RowProps['onMenu']>((anchor, memory) => setMenu({ anchor, memory }), []);
  return (
    <>
      <Box component="ul" sx={listSx}>
        {memories.map((memory) => (
          <Row key={memory.id} memory={memory} isMenuOpen={menu?.memory.id === memory.id} onMenu={openMenu} />
        ))}
      </Box>
      <ItemContextMenu
        anchor={menu?.anchor}
        onClose={() => setMenu(undefined)}
        items={[
          { label: '编辑', icon: <EditIcon />, onClick: () => menu && onEdit(menu.memory) },
          { label: '删除', icon: <TrashIcon />, danger: true, onClick: () => menu && onDelete(menu.memory) },
        ]}
      />
    </>
  );
}

interface RowProps {
  readonly memory: ShownMemory;
  readonly isMenuOpen: boolean;
  readonly onMenu: (anchor: ContextMenuAnchor, memory: ShownMemory) => void;
}

/**
 * Memo compares the props by identity, so a reload that brings new memory objects redraws the rows
 * even where the text is the same.
 */
const Row = memo(function Row({ memory, isMenuOpen, onMenu }: RowProps) {
  return (
    <li
      data-menu-open={isMenuOpen || undefined}
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening over ours. The menu is then placed at the
        // pointer, whereas the button passes itself as the element to hang from.
        event.preventDefault();
        onMenu({ x: event.clientX, y: event.clientY }, memory);
      }}
    >
      <LayerSquare layer={memory.memory_layer} />
      <div>
        <p>{memory.content}</p>
        <small>{memoryCaption(memory)}</small>
      </div>
      <IconButton
        size="small"
        className="row-inline-action"
        aria-label="更多操作"
        aria-haspopup="menu"
        onClick={(event) => onMenu({ el: event.currentTarget }, memory)}
      >
        <MoreIcon fontSize="inherit" />
      </IconButton>
    </li>
  );
});

/** One style for all rows, of which there can be hundreds. */
function listSx({ palette }: Theme): CSSObject {
  // `[data-menu-open]` matches whatever the value is, and React would write false out as "false".
  // That is why Row passes undefined for a closed menu, which leaves the attribute out.
  return {
    margin: '8px 0 0',
    padding: 0,
    '& > li': {
      ...rowInlineActionSx,
      display: 'flex',
      alignItems: 'flex-start',
      gap: '10px',
      padding: '10px 8px 10px 12px',
      borderRadius: '10px',
      '&:hover, &[data-menu-open]': { backgroundColor: palette.action.hover },
      '& > span': { marginTop: '7px' },
      '& > div': { flex: 1, minWidth: 0 },
    },
    '& p': {
      margin: 0,
      fontSize: '14px',
      lineHeight: 1.55,
      whiteSpace: 'pre-wrap',
      overflowWrap: 'anywhere',
    },
    '& small': { fontSize: '12px', fontVariantNumeric: 'tabular-nums', color: palette.text.secondary },
  };
}
