/*
 * Lays out the window: the title bar on top, the rail beside a column with toolbar, selection bar,
 * sidebar and content, and the dialogs after it all. Most pieces have a boundary of their own, so
 * that one that loads or fails leaves its neighbours standing.
 */
import Box from '@mui/material/Box';
import { useI18n } from '../../i18n/translate';
import { PANE_GAP } from '../../theme/panes';
import { PieceBoundary } from '../../ui/PieceBoundary';
import { NavRail } from '../rail/NavRail';
import { TitleBar } from '../titleBar/TitleBar';
import { ContentPane } from './ContentPane';
import { SelectionBar } from './SelectionBar';
import { Sidebar } from './Sidebar';
import { SidebarPlaceholder } from './SidebarPlaceholder';
import { SidebarScrim } from './SidebarScrim';
import { useNarrowWindow, useSidebarShown } from './sidebarState';
import { Toolbar } from './Toolbar';
import { ViewColumn } from './ViewColumn';
import { WindowDialogs } from './WindowDialogs';

/** The frame around the current view. */
export function MainWindow() {
  useI18n(); // In another language everything in it is drawn anew.
  const isNarrow = useNarrowWindow();
  const isSidebarShown = useSidebarShown();
  // A narrow window gets the scrim with an open sidebar, and no placeholder: the sidebar then
  // floats above the content, so there is no place to keep for it.
  return (
    <>
      <Box sx={windowSx}>
        <TitleBar />
        <Box sx={bodySx}>
          <PieceBoundary>
            <NavRail />
          </PieceBoundary>
          <ViewColumn>
            <PieceBoundary>
              <Toolbar />
            </PieceBoundary>
            <PieceBoundary>
              <SelectionBar />
            </PieceBoundary>
            <Box sx={contentSx}>
              {isNarrow && isSidebarShown && <SidebarScrim />}
              <PieceBoundary fallback={isSidebarShown && !isNarrow && <SidebarPlaceholder />}>
                <Sidebar />
              </PieceBoundary>
              <ContentPane />
            </Box>
          </ViewColumn>
        </Box>
      </Box>
      <WindowDialogs />
    </>
  );
}

const GAP = `${PANE_GAP}px`;

const windowSx = { display: 'flex', flexDirection: 'column', height: '100vh' } as const;
/**
 * Without minHeight 0 a tall content would push the row beyond the window instead of shrinking to
 * fit.
 */
const bodySx = { flex: 1, minHeight: 0, display: 'flex', gap: GAP, padding: `0 ${GAP} ${GAP}` } as const;
/**
 * The scrim is positioned absolutely, and this box is what it fills. The toolbar above remains
 * uncovered.
 */
const contentSx = { position: 'relative', flex: 1, minHeight: 0, display: 'flex' } as const;
