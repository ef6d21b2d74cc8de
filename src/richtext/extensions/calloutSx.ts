import type { CSSObject } from '@mui/material/styles';

/** The colours come with each callout. */
export const calloutSx: CSSObject = {
  '& blockquote.callout-block': { marginBottom: '1em', padding: '0.8em 1.1em' },
  '& .callout-header': {
    display: 'flex',
    alignItems: 'center',
    gap: '8px',
    marginBottom: '0.4em',
    fontSize: '12.5px',
    fontWeight: 700,
    userSelect: 'none',
    pointerEvents: 'none',
  },
  '& .callout-icon': {
    display: 'grid',
    placeItems: 'center',
    width: '20px',
    height: '20px',
    borderRadius: '6px',
    fontSize: '12px',
    lineHeight: 1,
  },
  '& .callout-source-tag': { display: 'none' },
};
