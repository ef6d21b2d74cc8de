import type { CSSObject, Theme } from '@mui/material/styles';
import { CODE_FONT } from '../../../theme/codeFont';
import { withoutOuterMargins } from './withoutOuterMargins';

/** Headings, paragraphs, lists, quotes, tables, code and formulas. */
export function blockSx({ palette, custom }: Theme): CSSObject {
  const { surface } = custom;
  return {
    '& :is(h1, h2, h3, h4, h5, h6)': {
      marginBlock: '1.5em 0.5em',
      fontWeight: 650,
      lineHeight: 1.4,
      letterSpacing: 0,
    },
    '& h1': { fontSize: '1.65em' },
    '& h2': { fontSize: '1.35em' },
    '& h3': { fontSize: '1.17em' },
    '& h4': { fontSize: '1.05em' },
    '& h5': { fontSize: '1em' },
    '& h6': { fontSize: '0.92em', color: palette.text.secondary },
    '& p': { marginBlock: '0 0.85em' },
    // What is left of a paragraph around an embedded note.
    '& p:empty': { display: 'none' },
    '& :is(ul, ol)': { marginBlock: '0 0.85em', paddingLeft: '1.7em' },
    '& li': { marginBlock: '0.2em' },
    '& li::marker': { color: palette.text.secondary },
    '& li > :is(p, ul, ol)': { marginBlock: '0.2em' },
    '& blockquote': {
      margin: '0 0 0.85em',
      padding: '0.15em 0 0.15em 1em',
      borderLeft: `3px solid ${surface.strongBorder}`,
      color: palette.text.secondary,
    },
    '& hr': { height: '1px', marginBlock: '2em', border: 'none', backgroundColor: surface.strongBorder },

    // A table is its own scroller: it keeps to the column, and its rows may be wider.
    '& table': {
      display: 'block',
      width: '100%',
      marginBlock: '0 1em',
      overflowX: 'auto',
      borderCollapse: 'collapse',
      whiteSpace: 'nowrap',
      fontSize: '0.94em',
    },
    // Equal shares, of which each column takes more when it needs more. Without them the rows would end where their text does.
    '& :is(th, td)': {
      width: '1%',
      padding: '0.45em 0.9em',
      border: `1px solid ${surface.strongBorder}`,
      // As "left" it would be an alignment of its own in the copies that browsers make.
      textAlign: 'start',
    },
    '& th': { fontWeight: 600, backgroundColor: surface.inset },
    // Pictures shrink until the text beside them has its width, and nothing would be left of them. Many columns hold small ones.
    '& td:has(img)': { minWidth: 'min(120px, 480px / sibling-count())' },

    '& code': { fontFamily: CODE_FONT, fontSize: '0.88em' },
    '& :not(pre) > code': {
      padding: '0.15em 0.4em',
      borderRadius: '5px',
      backgroundColor: surface.active,
      boxDecorationBreak: 'clone',
      lineHeight: 1, // or its line would be higher than the others
    },
    '& pre': {
      marginBlock: '0 1em',
      padding: '0.9em 1.1em',
      overflowX: 'auto',
      borderRadius: `${custom.radius.md}px`,
      border: `1px solid ${surface.subtleBorder}`,
      backgroundColor: surface.inset,
      lineHeight: 1.6,
      overflowWrap: 'normal',
    },

    '& .math-block': {
      margin: '0 0 calc(1em - 4px)',
      paddingBottom: '4px',
      overflowX: 'auto',
      overflowY: 'hidden',
      textAlign: 'center',
    },
    '& .math-inline math': { fontSize: '1.1em' },
    '& .math-block math': { fontSize: '1.2em' },
    '& .math-error': { whiteSpace: 'pre-wrap', color: palette.error.main },
    '& .markdown-render-error': { color: palette.error.main },

    ...withoutOuterMargins('& :is(li, blockquote)'),
  };
}
