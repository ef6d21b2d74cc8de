/*
 * Draws one note as a row: icons for a pin and a whiteboard, title, preview, time, and either a
 * checkbox or a menu button. The row keeps no state of its own; the states it is given become data
 * attributes, and rowSx turns those into looks. Mouse events go back to the list through the
 * actions with the note added, so one set of handlers serves many rows. The memo compares the
 * props one by one, so a row is skipped while its note, texts, states and actions stay the same.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import IconButton from '@mui/material/IconButton';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { type ElementType, type MouseEvent, memo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { ZezarPinIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import { MoreIcon } from '../../icons/listIcons';
import { clickByKey } from '../../ui/lists/listKeys';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { rowInlineActionSx } from '../../ui/styles/rowInlineActionSx';

/**
 * The note comes along with the event, so a handler needs no closure of its own for each row.
 */
type NoteHandler = (event: MouseEvent<HTMLElement>, note: PageNote) => void;

/** The same object for every row and every drawing, so that only rows that changed are drawn anew. */
export interface NoteRowActions {
  readonly onClick: NoteHandler;
  readonly onContextMenu: NoteHandler;
  /**
   * A list whose rows can't be dragged leaves it out.
   */
  readonly onMouseDown?: NoteHandler;
  readonly onMenuClick: NoteHandler;
}

interface NoteListItemProps {
  readonly note: PageNote;
  /**
   * In multi-select mode it also names the checkbox for screen readers.
   */
  readonly title: string;
  /** Without it the line below the title holds the time alone. */
  readonly preview?: string | null;
  readonly timeLabel: string;
  /**
   * Gives the row its tint and border. The bold title and aria-current hang on isCurrent instead.
   */
  readonly selected: boolean;
  /** It is the open note, also while others are being selected. */
  readonly isCurrent: boolean;
  /**
   * Keeps the hover look and the menu button in place while the pointer is away in the menu.
   */
  readonly menuOpen: boolean;
  readonly multiSelectMode?: boolean;
  /**
   * Counts only together with multiSelectMode: without that there is neither a checkbox nor the
   * data-checked attribute.
   */
  readonly checked?: boolean;
  readonly actions: NoteRowActions;
  readonly muted?: boolean;
  readonly timeColor?: string;
  readonly component?: ElementType;
  /** Lists in which the arrow keys move the focus have one row that the Tab key reaches. */
  readonly tabIndex?: number;
  /** Title and time share one line. */
  readonly compact?: boolean;
}

/**
 * NoteRows gives a row a slot of a fixed height, this plus a gap, so the content has to fit. Title
 * 20, gap 3 and detail 18 make 41; with 14 of padding and 2 of border that is 57 of the 58 pixels.
 * Whoever changes a font or a padding in rowSx has to add this up again.
 */
export const NOTE_ROW_HEIGHT = 58;
/**
 * Here the lines stand side by side and the vertical padding is gone, so the title's 20 pixels and
 * the border fit easily.
 */
export const COMPACT_ROW_HEIGHT = 38;

/** A note in the notes list or in the trash. */
export const NoteListItem = memo(function NoteListItem({
  note,
  title,
  preview,
  timeLabel,
  selected,
  isCurrent,
  menuOpen,
  multiSelectMode = false,
  checked = false,
  actions,
  muted = false,
  timeColor,
  component = 'li',
  tabIndex = 0,
  compact = false,
}: NoteListItemProps) {
  // The icon below needs Boolean too: a bare 0 before && would be drawn as the text 0.
  const isStrong = Boolean(note.is_pinned) || isCurrent;
  // A state that is off is passed as undefined, which leaves the attribute out. The selectors in
  // rowSx only ask whether it is there, so data-selected="false" would match as well. The checkbox
  // has no handler of its own: a click on it bubbles up to the row.
  return (
    <Box
      component={component}
      role="listitem"
      tabIndex={tabIndex}
      aria-current={isCurrent || undefined}
      data-menu-open={menuOpen || undefined}
      data-selected={selected || undefined}
      data-checked={(multiSelectMode && checked) || undefined}
      data-compact={compact || undefined}
      sx={rowSx}
      onClick={(event: MouseEvent<HTMLElement>) => actions.onClick(event, note)}
      onContextMenu={(event: MouseEvent<HTMLElement>) => actions.onContextMenu(event, note)}
      onMouseDown={(event: MouseEvent<HTMLElement>) => actions.onMouseDown?.(event, note)}
      onKeyDown={clickByKey}
    >
      {multiSelectMode && (
        <Checkbox
          size="small"
          checked={checked}
          tabIndex={-1}
          slotProps={{ input: { 'aria-label': title } }}
        />
      )}
      <span className="note-lines">
        <span className="note-title">
          {Boolean(note.is_pinned) && <ZezarPinIcon className="note-pin" />}
          {note.note_type === 'whiteboard' && <ZezarWhiteboardIcon />}
          <Box
            component="span"
            className="note-line"
            sx={{ fontWeight: isStrong ? 600 : 500, color: muted ? 'text.secondary' : 'text.primary' }}
          >
            {title}
          </Box>
        </span>
        <span className="note-detail">
          {preview && <span className="note-line">{preview}</span>}
          <Box component="span" className="note-time" sx={timeColor ? { color: timeColor } : undefined}>
            {timeLabel}
          </Box>
        </span>
      </span>
      {!multiSelectMode && (
        <IconButton
          className="note-menu-button row-inline-action"
          aria-label="更多操作"
          aria-haspopup="menu"
          onMouseDown={(event) => event.stopPropagation()}
          onClick={(event) => {
            // Otherwise the click would go on to the row and count as a click on the note. The
            // press is stopped for the same reason, as it could start a drag.
            event.stopPropagation();
            actions.onMenuClick(event, note);
          }}
        >
          <MoreIcon />
        </IconButton>
      )}
    </Box>
  );
});

/**
 * The order of the state rules matters. Hover, selected and checked weigh the same in CSS, so the
 * later one wins: a selected row keeps its tint under the pointer, and a checked one keeps its own
 * colour.
 */
function rowSx(theme: Theme): CSSObject {
  const { palette } = theme;
  const primary = palette.primary.main;
  const isDark = palette.mode === 'dark';
  // The numbers of the mask follow from the button: it ends 8 pixels from the edge and is 28 wide,
  // while the lines end at the padding of 10, so it covers their last 8 + 28 - 10 = 26 pixels.
  // Just these are transparent. Without hover the lines keep 32 pixels free instead, 6 more than
  // the button covers. :focus-within also holds for the focused row itself, so its button is
  // visible in time for the next Tab.
  return {
    ...rowInlineActionSx,
    position: 'relative',
    display: 'flex',
    alignItems: 'center',
    gap: '6px',
    boxSizing: 'border-box',
    minHeight: `${NOTE_ROW_HEIGHT}px`,
    padding: '7px 10px',
    border: '1px solid transparent',
    borderRadius: '10px',
    listStyle: 'none',
    cursor: 'pointer',
    userSelect: 'none',
    transition: 'background-color 120ms ease, border-color 120ms ease',
    '&:hover, &[data-menu-open]': { backgroundColor: palette.action.hover },
    '&[data-selected]': {
      backgroundColor: alpha(primary, isDark ? 0.18 : 0.09),
      borderColor: alpha(primary, isDark ? 0.4 : 0.26),
    },
    '&[data-checked]': { backgroundColor: palette.action.selected, borderColor: primary },
    '&:focus-visible': { outline: `2px solid ${alpha(primary, 0.6)}`, outlineOffset: '-2px' },

    '& .MuiCheckbox-root': { margin: '0 -2px 0 -6px' },
    '& .note-lines': { flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column', gap: '3px' },
    '& .note-line': { minWidth: 0, ...ellipsisSx },
    '& .note-title': {
      display: 'flex',
      alignItems: 'center',
      gap: '5px',
      fontSize: '13.5px',
      lineHeight: '20px',
      '& .MuiSvgIcon-root': { flexShrink: 0, fontSize: '14px', color: palette.text.secondary },
      '& .note-pin': { color: palette.iconAccent },
    },
    '& .note-detail': {
      display: 'flex',
      alignItems: 'baseline',
      gap: '8px',
      fontSize: '12px',
      lineHeight: '18px',
      color: palette.text.secondary,
    },
    '& .note-time': {
      flexShrink: 0,
      marginLeft: 'auto',
      fontSize: '11.5px',
      fontVariantNumeric: 'tabular-nums',
    },
    '&[data-compact]': {
      minHeight: `${COMPACT_ROW_HEIGHT}px`,
      paddingBlock: 0,
      '& .note-lines': { flexDirection: 'row', alignItems: 'center', gap: '8px' },
      '& .note-title': { flex: 1, minWidth: 0 },
    },
    '& .note-menu-button': {
      position: 'absolute',
      right: '8px',
      top: '50%',
      width: '28px',
      height: '28px',
      marginTop: '-14px',
      padding: 0,
      '& .MuiSvgIcon-root': { fontSize: '18px' },
    },
    // The words make way for the button: over a long title it could not be made out.
    '&:is(:hover, :has(:focus-visible), [data-menu-open]):has(.note-menu-button) .note-lines': {
      maskImage: 'linear-gradient(to left, transparent 26px, #000 44px)',
      '& .note-time': { opacity: 0 },
    },
    '@media (hover: none)': { '&:has(.note-menu-button) .note-lines': { paddingRight: '32px' } },
    // Out of sight it isn't a stop of the Tab key either: that would be one more in every row.
    '@media (hover: hover)': {
      '&:not(:hover, :focus-within, [data-menu-open]) .note-menu-button': { visibility: 'hidden' },
    },
  };
}
