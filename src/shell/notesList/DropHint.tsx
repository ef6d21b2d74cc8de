/*
 * Lays a notice over the element around it by CSS alone, without state or handlers: it stays
 * hidden until its direct parent carries data-file-drag-over="true".
 */
import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';

/** Shows while files are dragged over the element around it, which is marked then. */
export function DropHint() {
  // The parent must be positioned, or the inset would refer to an element further out. Without
  // pointer events the notice cannot become the target of the drag itself.
  return (
    <Box
      sx={(theme) => ({
        position: 'absolute',
        inset: '6px',
        zIndex: 1,
        display: 'none',
        placeItems: 'center',
        border: `2px dashed ${theme.palette.primary.main}`,
        borderRadius: '12px',
        fontSize: '13.5px',
        fontWeight: 600,
        color: accentTextColor(theme),
        backgroundColor: alpha(theme.palette.background.paper, 0.94),
        pointerEvents: 'none',
        '[data-file-drag-over="true"] > &': { display: 'grid' },
      })}
    >
      松开文件，打开为新笔记
    </Box>
  );
}
