/*
 * Styles the card as a face with a row inside it. The face shows what holds for the whole card,
 * checklist included: done, selected or celebrating. The row lays out the control, the text and
 * the time, and shows the control on hover or keyboard focus. `CARD_HEIGHT` ties both to the list,
 * which places its rows by it.
 */
import { alpha, styled } from '@mui/material/styles';
import { rowInlineActionSx } from '../../ui/styles/rowInlineActionSx';
import { completionSweepSx } from '../shared/CompletionButton';

/** With one line of text. */
export const CARD_HEIGHT = 46;

// All cards share these two styles and tell their state by attributes, which keeps scrolling cheap.

export const CardFace = styled('div')(({ theme: { palette, custom } }) => ({
  position: 'relative',
  overflow: 'hidden',
  borderRadius: '10px',
  border: `1px solid ${custom.surface.subtleBorder}`,
  backgroundColor: palette.background.paper,
  cursor: 'grab',
  userSelect: 'none',
  transition: 'border-color 180ms ease, box-shadow 180ms ease, opacity 180ms ease',
  '&:hover': { borderColor: custom.surface.strongBorder, boxShadow: custom.surface.shadowSoft },
  '&[data-done="true"]': {
    opacity: 0.6,
    '& .card-text': { color: palette.text.disabled, textDecoration: 'line-through' },
  },
  '&[data-selected="true"]': {
    borderColor: palette.primary.main,
    backgroundImage: `linear-gradient(${alpha(palette.primary.main, 0.08)} 0 0)`,
  },
  '&[data-celebrating="true"]': completionSweepSx,
}));

/**
 * The minimum height is 46 - 2 = 44px, because the face adds a border of 1px above and below. The
 * negative margins let a control of 32px count as 16px, so it doesn't stretch the row. While the
 * control is hidden a dot stands in its middle: 32 - 2 × 13 = 6px wide. Devices without hover
 * don't get the dot.
 */
export const CardRow = styled('div')(({ theme }) => ({
  ...theme.unstable_sx(rowInlineActionSx),
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  minHeight: `${CARD_HEIGHT - 2}px`,
  padding: '8px 12px 8px 4px',
  '&:active': { cursor: 'grabbing', backgroundColor: theme.custom.surface.hover },
  '& .card-control': {
    position: 'relative',
    display: 'flex',
    marginBlock: '-8px',
    color: theme.palette.text.disabled,
  },
  // It keeps its place while it is hidden, so that it never lies over the text.
  '&:not(:hover, :has(:focus-visible)) .card-control:has(.row-inline-action)::before': {
    content: '""',
    position: 'absolute',
    inset: '13px',
    borderRadius: '50%',
    backgroundColor: 'currentColor',
    '@media (hover: none)': { display: 'none' },
  },
  '& .card-text': {
    flex: 1,
    minWidth: 0,
    fontSize: '0.84rem',
    lineHeight: 1.45,
    overflowWrap: 'anywhere',
  },
  '& time': {
    fontSize: '0.72rem',
    fontWeight: 600,
    fontVariantNumeric: 'tabular-nums',
    whiteSpace: 'nowrap',
    color: theme.palette.text.secondary,
    opacity: 0.72,
    '&[data-today="true"]': { color: theme.palette.warning.main, opacity: 0.9 },
    '&[data-overdue="true"]': { color: theme.palette.error.main, opacity: 0.9 },
  },
}));
