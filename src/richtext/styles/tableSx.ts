import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { thinScrollbarLook } from '../../ui/styles/scrollbars';

/** Other than in the preview, a wrapper scrolls a table, and its columns keep their widths while one types in them. */
export function tableSx({ palette }: Theme): CSSObject {
  return {
    '& .tableWrapper': { ...thinScrollbarLook, marginBottom: '1em', overflowX: 'auto' },
    '& table': {
      display: 'table',
      // Otherwise half of the outer lines is too much for the wrapper, which then scrolls.
      boxSizing: 'border-box',
      // The resizing of columns writes another one onto the table.
      minWidth: 'var(--least-table-width) !important',
      margin: 0,
      tableLayout: 'fixed',
      whiteSpace: 'inherit',
    },
    '& :is(th, td)': { position: 'relative', width: 'auto', verticalAlign: 'top' },
    '& :is(th, td) > p': { margin: 0 },
    '& .selectedCell::after': {
      content: '""',
      position: 'absolute',
      inset: 0,
      backgroundColor: alpha(palette.primary.main, 0.14),
      pointerEvents: 'none',
    },
    '& .column-resize-handle': {
      position: 'absolute',
      inset: '-1px -1px 0 auto',
      width: '3px',
      backgroundColor: palette.primary.main,
      pointerEvents: 'none',
    },
    '&.resize-cursor': { cursor: 'col-resize' },
  };
}
