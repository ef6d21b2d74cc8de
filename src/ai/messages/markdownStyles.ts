/*
 * Builds the styles for rendered chat Markdown in two sizes. Both exported functions spread the
 * private base rules first and then put their own keys on top, so a key named again replaces the
 * base entry as a whole. The base sizes headings, tables and spacing in em, so they scale with the
 * font size each form sets.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { CODE_FONT } from '../../theme/codeFont';
import { markdownTaskListSx } from '../../ui/styles/taskLists';

/** On the assistant's own page. */
export function chatMarkdownSx(theme: Theme): CSSObject {
  // The last key is new rather than a replacement: long code lines wrap here, while the base alone
  // would let a block scroll sideways.
  return {
    ...markdownSx(theme, theme.palette.action.hover),
    fontSize: '14.5px',
    lineHeight: 1.7,
    '& pre code': { whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' },
  };
}

/** In the floating panel. */
export function bubbleMarkdownSx(theme: Theme): CSSObject {
  // The `& code` entry replaces the one from the base completely, which is why the font family has
  // to be given again beside the size.
  return {
    ...markdownSx(theme, alpha(theme.palette.text.primary, 0.06)),
    fontSize: '13.5px',
    lineHeight: 1.65,
    '& code': { fontFamily: CODE_FONT, fontSize: '0.78rem' },
  };
}

/**
 * Rules inside `:where` add no specificity, so `& h1` outranks the shared heading size. The rule
 * for the first child ties with them and wins only by standing later; moved up, it would leave a
 * gap above the first paragraph.
 */
function markdownSx(theme: Theme, tint: string): CSSObject {
  const { divider, primary } = theme.palette;
  return {
    minWidth: 0,
    overflowWrap: 'anywhere',
    userSelect: 'text',
    '& :where(p, ul, ol, blockquote, pre, .table-scroller)': { marginBlock: '0.55em' },
    '& :where(h1, h2, h3, h4, h5, h6)': {
      margin: '0.9em 0 0.4em',
      fontSize: '1em',
      fontWeight: 700,
      lineHeight: 1.4,
    },
    '& h1': { fontSize: '1.35em' },
    '& h2': { fontSize: '1.2em' },
    '& h3': { fontSize: '1.08em' },
    '& :where(ul, ol)': { paddingLeft: '1.7em' },
    '& li > :is(p, ul, ol)': { marginBlock: 0 }, // copied, a left margin would flatten lists in word processors
    '& blockquote': {
      marginInline: 0,
      paddingLeft: '0.9em',
      borderLeft: `3px solid ${primary.main}`,
      opacity: 0.85,
    },
    '& code': { fontFamily: CODE_FONT, fontSize: '0.87em' },
    '& :not(pre) > code': {
      padding: '0.12em 0.4em',
      borderRadius: '5px',
      backgroundColor: tint,
      lineHeight: 1,
    },
    '& pre': { padding: '0.6em 0.9em', borderRadius: '8px', backgroundColor: tint, lineHeight: 1.5 },
    '& :is(pre, .table-scroller)': { overflowX: 'auto' },
    '& table': { width: '100%', borderCollapse: 'collapse', fontSize: '0.94em', overflowWrap: 'normal' },
    '& :is(th, td)': { minWidth: '4em', padding: '0.35em 0.7em', border: `1px solid ${divider}` },
    '& th': { fontWeight: 700, textAlign: 'left', backgroundColor: tint },
    '& hr': { margin: '1em 0', border: 'none', borderTop: `1px solid ${divider}` },
    '& a[href]': { color: 'inherit', textDecoration: 'underline', textUnderlineOffset: '2px' },
    '& s': { opacity: 0.6 },
    ...markdownTaskListSx(theme),
    '& > :not(* + *)': { marginTop: 0 },
    '& > :last-child': { marginBottom: 0 },
  };
}
