import Box from '@mui/material/Box';
import { glassPaneSx, PANE_GAP } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { loadWidth } from '../sidebar/sidebarWidth';
import { Loading } from './Loading';
import { useShownView } from './shownView';

/** Keeps the sidebar's place while it is being loaded, so that the content doesn't move. */
export function SidebarPlaceholder() {
  const opacity = usePaneOpacity();
  const hasPanel = useShownView() !== 'profile';
  if (!hasPanel) return null;
  return (
    <Box
      sx={[(theme) => glassPaneSx(theme, { opacity }), { flex: 'none', marginRight: `${PANE_GAP}px` }]}
      style={{ width: loadWidth() }}
    >
      <Loading />
    </Box>
  );
}
