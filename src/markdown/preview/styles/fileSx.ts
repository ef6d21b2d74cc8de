/*
 * Builds the style rules for images, attachment cards and the audio player from the theme. Cards
 * and player share their frame, surface colours and rounding, so that they look alike in a text.
 * The accent is worked out once and used for the badge and the play button, each on a 13% tint of
 * the same colour.
 */
import type { CSSObject, Theme } from '@mui/material/styles';
import { accentTextColor } from '../../../theme/accentTextColor';

/** In pixels. */
export const MAX_IMAGE_HEIGHT = 400;

/** Images, and the cards and players that stand for other files. */
export function fileSx(theme: Theme): CSSObject {
  const { palette, custom } = theme;
  const accent = accentTextColor(theme);
  const { surface, radius } = custom;
  // Takes away the browser's own look of a button. It has to be spread first in a rule: the
  // border, background and padding that follow replace the plain values, and the shorthand font
  // would reset a fontSize that stood before it.
  const button: CSSObject = {
    border: 'none',
    font: 'inherit',
    color: 'inherit',
    backgroundColor: 'transparent',
    cursor: 'pointer',
  };
  // An image without a set size keeps its proportions under both limits: one of 1600 by 800 pixels
  // becomes 800 by 400 in a column of 1000, and 600 by 300 in one of 600. In the flex rows,
  // minWidth 0 lets names and the range shrink below their content, while badge, play button and
  // time keep their size.
  return {
    '& img': {
      display: 'block',
      maxWidth: '100%',
      maxHeight: `${MAX_IMAGE_HEIGHT}px`,
      margin: '0.6em auto',
      borderRadius: `${radius.sm}px`,
      cursor: 'zoom-in',
    },

    '& .markdown-attachment': {
      ...button,
      display: 'inline-flex',
      alignItems: 'center',
      gap: '10px',
      maxWidth: '100%',
      margin: '0.25em 0.5em 0.25em 0',
      padding: '8px 14px 8px 8px',
      borderRadius: `${radius.md}px`,
      border: `1px solid ${surface.strongBorder}`,
      backgroundColor: surface.control,
      verticalAlign: 'middle',
      textAlign: 'left',
      transition: 'background-color 150ms ease',
      '&:hover': { backgroundColor: surface.controlHover },
    },
    '& .markdown-attachment-badge': {
      display: 'grid',
      placeItems: 'center',
      flexShrink: 0,
      minWidth: '38px',
      height: '32px',
      padding: '0 6px',
      borderRadius: `${radius.sm}px`,
      fontSize: '11px',
      fontWeight: 700,
      color: accent,
      backgroundColor: `color-mix(in srgb, ${accent} 13%, transparent)`,
    },
    '& .markdown-attachment-name': { minWidth: 0, fontSize: '0.92em', lineHeight: 1.4 },

    '& .markdown-audio': {
      width: '100%',
      maxWidth: '460px',
      margin: '0.25em 0',
      padding: '8px 14px 8px 8px',
      borderRadius: `${radius.md}px`,
      border: `1px solid ${surface.strongBorder}`,
      backgroundColor: surface.control,
      fontSize: '13px',
      lineHeight: 1.6,
    },
    '& .markdown-audio-controls': { display: 'flex', alignItems: 'center', gap: '10px' },
    '& .markdown-audio-play': {
      ...button,
      flexShrink: 0,
      width: '32px',
      height: '32px',
      padding: 0,
      borderRadius: '50%',
      lineHeight: 1,
      fontVariantEmoji: 'text',
      color: accent,
      backgroundColor: `color-mix(in srgb, ${accent} 13%, transparent)`,
    },
    '& .md-ap-range': { flex: 1, minWidth: 0 },
    '& .markdown-audio-time': {
      flexShrink: 0,
      color: palette.text.secondary,
      fontVariantNumeric: 'tabular-nums',
    },
    '& .markdown-audio-transcribe': {
      ...button,
      marginTop: '4px',
      padding: '2px 8px',
      borderRadius: '6px',
      fontSize: '12px',
      color: palette.text.secondary,
      '&:hover:enabled': { color: palette.text.primary, backgroundColor: surface.hover },
      '&:disabled': { cursor: 'default' },
    },
    '& .markdown-audio-text': { padding: '4px 8px 2px', fontSize: '14px', whiteSpace: 'pre-wrap' },
  };
}
