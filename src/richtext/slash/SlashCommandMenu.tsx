/*
 * Shows the commands that match what is typed after a slash, in a list at the caret. The query is
 * read from the editor state, the rows follow from it, and the open menu is a component of its own
 * that is mounted only while there are rows. Choosing a row by key or click takes the same path
 * through `runSlashCommand`. The height follows the room around the caret.
 */
import type { Editor } from '@tiptap/core';
import { useEditorState } from '@tiptap/react';
import { LAYERS } from '../../theme/layers';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { clamp } from '../../utils/clamp';
import { FLOATING_MENU_MARGIN } from '../editor/placeContextMenu';
import { caretRect } from '../menus/anchors';
import { type EditorMenuProps, FloatingMenu } from '../menus/FloatingMenu';
import { EditorMenuCaption, EditorMenuItem } from '../menus/menuRows';
import { revealRow } from '../menus/revealRow';
import { useRowKeys } from '../menus/useRowKeys';
import { findSlashQuery, type SlashQuery } from './findSlashQuery';
import { matchSlashCommands, runSlashCommand, type SlashCommand } from './slashCommands';

const OFFSET = 8;
/**
 * In pixels. The lower bound wins even where the room is smaller, and the list then scrolls.
 */
const HEIGHT = { least: 100, most: 360 } as const;

/** Offers blocks to insert after a "/". */
export function SlashCommandMenu({ editor, containerRef }: EditorMenuProps) {
  // Not a frame later like the other tools: an Enter that follows at once must meet the rows of all that was typed.
  const slash = useEditorState({
    editor,
    selector: () => (editor.isFocused ? findSlashQuery(editor) : null),
  });
  // Worked out anew at each render, so the rows belong to the same query as `slash.range`.
  const rows = slash ? matchSlashCommands(editor, slash.query) : [];
  // With no match `OpenMenu` is unmounted, and its key handling goes with it, so Enter is the
  // editor's again.
  return slash && rows.length > 0 && <OpenMenu {...{ editor, containerRef, slash, rows }} />;
}

interface OpenMenuProps extends EditorMenuProps {
  readonly slash: SlashQuery;
  readonly rows: readonly SlashCommand[];
}

function OpenMenu({ editor, containerRef, slash, rows }: OpenMenuProps) {
  const onSelect = (command: SlashCommand) => runSlashCommand(editor, slash, command);
  // Closing deletes the slash and the query from the text. If they stayed, the same query would be
  // found again and the menu would still be open.
  const onClose = () => editor.commands.deleteRange(slash.range);
  const [active] = useRowKeys(slash.query, rows, { onSelect, onClose });
  return (
    <FloatingMenu
      role="listbox"
      aria-label="插入"
      containerRef={containerRef}
      findAnchor={() => caretRect(editor)}
      offset={OFFSET}
      style={{ maxHeight: clamp(roomByCaret(editor, containerRef.current), HEIGHT.least, HEIGHT.most) }}
      sx={menuSx}
    >
      <EditorMenuCaption>插入</EditorMenuCaption>
      {rows.map((command, index) => (
        <EditorMenuItem
          key={command.id}
          ref={index === active ? revealRow : undefined}
          role="option"
          aria-selected={index === active}
          active={index === active}
          shortcut={command.hint}
          onClick={() => onSelect(command)}
        >
          {command.title}
        </EditorMenuItem>
      ))}
    </FloatingMenu>
  );
}

/** On the side that has more. In a low editor a taller menu would hide what is being typed. */
function roomByCaret(editor: Editor, container: HTMLElement | null): number {
  const [caret, box] = [caretRect(editor), container?.getBoundingClientRect()];
  // Nothing can be measured without a caret or a container, so the full height is allowed.
  if (!caret || !box) return HEIGHT.most;
  // With the caret from 300 to 320 in a box from 0 to 500, there are 300 above and 180 below. 300
  // is taken, less the offset and the margin. A caret without a `bottom` counts as having no
  // height.
  const room = Math.max(caret.top - box.top, box.bottom - (caret.bottom ?? caret.top));
  return Math.floor(room) - OFFSET - FLOATING_MENU_MARGIN;
}

const menuSx = {
  ...scrollbarSx,
  zIndex: LAYERS.slashMenu,
  display: 'block',
  width: 260,
  overflowY: 'auto',
  scrollbarGutter: 'auto',
  overscrollBehavior: 'contain',
} as const;
