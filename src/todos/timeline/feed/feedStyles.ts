import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { glassSx } from '../../../theme/glass';
import { scrollbarSx } from '../../../ui/styles/scrollbars';

/** From so many bubbles on, laying them all out would take seconds: after an import, or a jump over years. */
export const LONG_FEED_ITEMS = 600;

export const feedAreaSx: CSSObject = {
  ...scrollbarSx,
  scrollbarGutter: 'stable both-edges',
  height: '100%',
  overflowY: 'auto',
  overflowAnchor: 'none',
  // A bubble out of sight has a guessed height then, and only the browser can hold the view while it is corrected.
  '&[data-long="true"]': {
    overflowAnchor: 'auto',
    '& [data-timeline-bubble]': { contentVisibility: 'auto' },
  },
};

/** The column of the feed. It carries the styles of its chips and bubbles, of which there can be thousands. */
export function feedStyles(theme: Theme): CSSObject {
  const { primary, text } = theme.palette;
  return {
    display: 'flex',
    flexDirection: 'column',
    gap: '8px',
    boxSizing: 'border-box',
    minHeight: '100%',
    // As wide as the composer, which has no scroll bars at its sides.
    maxWidth: '876px',
    marginInline: 'auto',
    padding: '12px 12px 0',
    '& .older-hint': { textAlign: 'center', fontSize: '12px', color: text.disabled },
    '& .day-chip': {
      ...glassSx(theme, 'chip', { radius: 'pill' }),
      ...UNBLURRED,
      alignSelf: 'center',
      margin: '12px 0 4px',
      padding: '3px 12px',
      font: 'inherit',
      fontSize: '12px',
      color: text.secondary,
      cursor: 'pointer',
      transition: 'color 200ms ease, background-color 200ms ease',
      '&:hover': { color: text.primary },
      '&[data-highlighted="true"]': { color: primary.contrastText, backgroundColor: primary.main },
    },
    '& [data-timeline-bubble]': {
      ...glassSx(theme, 'card', { radius: '16px 16px 6px 16px' }),
      ...UNBLURRED,
      alignSelf: 'flex-end',
      boxSizing: 'border-box',
      maxWidth: 'min(660px, 74%)',
      containIntrinsicSize: 'auto 320px auto 72px',
      padding: '10px 14px 8px',
      cursor: 'pointer',
      '&:hover': { borderColor: alpha(text.primary, 0.2) },
      '&[data-open="true"]': {
        borderColor: primary.main,
        boxShadow: `0 0 0 3px ${alpha(primary.main, 0.16)}`,
      },
    },
  };
}

/** Only the pane lies behind them, which is blurred already, and each blur would be a layer of its own. */
const UNBLURRED = { backdropFilter: 'none', WebkitBackdropFilter: 'none' } as const;
