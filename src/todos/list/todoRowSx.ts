import { alpha, type CSSObject, lighten, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { cutLinesSx } from '../../ui/styles/cutLinesSx';
import { rowInlineActionSx } from '../../ui/styles/rowInlineActionSx';
import { completionSweepSx } from '../shared/CompletionButton';

/** With one line of text and one of chips. */
export const TODO_ROW_HEIGHT = 58;

const TAG_COLOR = '#9c27b0';

/** For what stands around the rows. On each row it would be worked out again and again while one scrolls. */
export function todoRowsSx(theme: Theme): CSSObject {
  return { '& :where(.todo-row)': rowSx(theme) };
}

function rowSx(theme: Theme): CSSObject {
  const { palette } = theme;
  return {
    ...rowInlineActionSx,
    position: 'relative',
    display: 'flex',
    alignItems: 'center',
    gap: '4px',
    boxSizing: 'border-box',
    minHeight: `${TODO_ROW_HEIGHT}px`,
    padding: '7px 10px 7px 3px',
    border: '1px solid transparent',
    borderRadius: '10px',
    cursor: 'pointer',
    userSelect: 'none',
    transition: 'background-color 120ms ease, border-color 120ms ease',
    '&:hover, &[data-menu-open]': { backgroundColor: palette.action.hover },
    '&[data-checked]': { backgroundColor: palette.action.selected, borderColor: palette.primary.main },
    '&[data-celebrating]': completionSweepSx,
    '&[data-completed] .todo-title': { textDecoration: 'line-through', opacity: 0.6 },
    '&:focus-visible': { outline: `2px solid ${alpha(palette.primary.main, 0.6)}`, outlineOffset: '-2px' },
    // Above the blur that lies around the button beside it.
    '& .MuiCheckbox-root': { zIndex: 1, marginRight: '-6px', padding: '4px' },
    '& .todo-menu-button': { position: 'absolute', right: '8px', top: 'calc(50% - 14px)' },
    '& .todo-menu-button, & .todo-lead > *': { width: '28px', height: '28px', padding: 0 },
    '& .todo-menu-button svg': { fontSize: '18px' },
    ...leadSx,
    ...linesSx(theme),
  };
}

/** A row that was clicked has the focus, but shows no buttons once the pointer has left it. */
const WITHOUT_BUTTONS = '&:not(:hover, :focus-visible, :has(:focus-visible), [data-menu-open])';

/** While the leading control is hidden, a dot in the colour of the priority holds its place. */
const leadSx: CSSObject = {
  '& .todo-lead': { position: 'relative', display: 'flex', forcedColorAdjust: 'none' },
  '@media (hover: hover)': {
    '&:not(:hover, :focus-within, [data-menu-open]) .row-inline-action': { visibility: 'hidden' },
    [`${WITHOUT_BUTTONS} .todo-lead:has(.row-inline-action)::before`]: {
      content: '""',
      position: 'absolute',
      inset: '11px',
      borderRadius: '50%',
      backgroundColor: 'currentColor',
    },
    '&:focus-visible .row-inline-action > *': { opacity: 1 },
  },
  '@media (hover: none)': { '& .todo-lines': { paddingRight: '28px' } },
};

function linesSx(theme: Theme): CSSObject {
  const { palette } = theme;
  const legible = (color: string) => (palette.mode === 'dark' ? lighten(color, 0.4) : color);
  return {
    '& .todo-lines': { flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column', gap: '4px' },
    '& .todo-title': {
      ...cutLinesSx(2),
      fontSize: '13.5px',
      fontWeight: 500,
      lineHeight: '20px',
    },
    '& .todo-chips': { display: 'flex', flexWrap: 'wrap', gap: '4px' },
    '& .todo-chips > *': {
      padding: '0 6px',
      overflow: 'hidden',
      borderRadius: '5px',
      fontSize: '11px',
      fontWeight: 500,
      lineHeight: '18px',
      textOverflow: 'ellipsis',
      whiteSpace: 'nowrap',
      backgroundColor: 'color-mix(in srgb, currentColor 12%, transparent)',
    },
    '& .todo-due': { color: accentTextColor(theme) },
    '& .todo-overdue': { color: palette.error.main },
    '& .todo-tag': { color: legible(TAG_COLOR) },
  };
}
