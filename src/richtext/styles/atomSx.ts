import type { CSSObject, Theme } from '@mui/material/styles';
import { CODE_FONT } from '../../theme/codeFont';

/** What can only be taken as a whole: source that is kept as it came, and the cards of embeds. */
export function atomSx({ palette, custom }: Theme): CSSObject {
  const { surface, radius } = custom;
  return {
    '& :is(.verbatim-block, .verbatim-inline)': {
      fontFamily: CODE_FONT,
      fontSize: '0.82em',
      color: palette.text.secondary,
      whiteSpace: 'pre-wrap',
      cursor: 'default',
    },
    '& .verbatim-block': {
      marginBottom: '1em',
      padding: '0.4em 0.9em',
      borderRadius: `${radius.sm}px`,
      border: `1px dashed ${surface.strongBorder}`,
      lineHeight: 1.6,
    },
    '& .embed-card': {
      marginBottom: '1em',
      padding: '0.8em 1.1em',
      borderRadius: `${radius.md}px`,
      border: `1px solid ${surface.strongBorder}`,
      backgroundColor: surface.control,
      color: palette.text.secondary,
      cursor: 'default',
    },
  };
}
