import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { completionSweepSx } from '../shared/CompletionButton';
import { bareButtonSx } from './dayStyles';

export const WHITEBOARD_TINT = 'rgb(236, 72, 153)';
export const NOTE_TINT = 'rgb(120, 120, 128)';

/**
 * The ellipsis needs the hidden overflow and the single line as well.
 */
const oneLine: CSSObject = {
  overflow: 'hidden',
  textAlign: 'left',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
};
const chip: CSSObject = {
  boxSizing: 'border-box',
  height: '20px',
  borderRadius: '6px',
  fontSize: '12px',
  lineHeight: '20px',
};

/** The look of the todos and notes in the days of a month. */
export function chipStyles({ palette }: Theme): CSSObject {
  const isDark = palette.mode === 'dark';
  // The browser looks up --tint on the chip itself, so a priority has to set just that variable
  // and border, ground and hover follow. A share of 18 mixes 18% of the tint with 82%
  // transparency.
  const tinted = (share: number) => `color-mix(in srgb, var(--tint) ${share}%, transparent)`;
  // Used twice for notes. The whiteboard selector has an extra attribute and so outranks the plain
  // one, on hover as well.
  const noteGround = (tint: string) => ({
    backgroundColor: alpha(tint, isDark ? 0.16 : 0.09),
    '&:hover': { backgroundColor: alpha(tint, isDark ? 0.26 : 0.16) },
  });
  // Within a rule later spreads win, so the size and font of a chip have to follow the bare button
  // styles.
  return {
    '& .todo-chips': { overflowY: 'auto', scrollbarWidth: 'none' },
    '& .todo-chip': {
      ...chip,
      position: 'relative',
      display: 'flex',
      alignItems: 'center',
      gap: '1px',
      paddingRight: '4px',
      border: `1px solid ${tinted(18)}`,
      backgroundColor: tinted(10),
      '--tint': palette.text.secondary,
      '&[data-priority="urgent"]': { '--tint': palette.error.main },
      '&[data-priority="important"]': { '--tint': palette.warning.main },
      '&[data-priority="normal"]': { '--tint': palette.info.main },
      '&:hover': { borderColor: tinted(32), backgroundColor: tinted(18) },
      '&:active': { backgroundColor: tinted(26) },
      '&[data-celebrating="true"]': completionSweepSx,
      '& [data-mark="open"]': { color: 'var(--tint)' },
    },
    '& .todo-chip-waiting': { margin: '0 2px', fontSize: '14px', color: palette.text.disabled },
    '& .todo-chip-text': {
      ...bareButtonSx,
      ...oneLine,
      flex: 1,
      lineHeight: '18px',
      '&[data-done="true"]': { opacity: 0.6, textDecoration: 'line-through' },
    },
    '& .note-chip': {
      ...bareButtonSx,
      ...chip,
      ...oneLine,
      ...noteGround(NOTE_TINT),
      padding: '0 6px',
      '&[data-whiteboard="true"]': noteGround(WHITEBOARD_TINT),
    },
  };
}
