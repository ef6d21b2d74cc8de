import Box from '@mui/material/Box';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { usePluginViewByNav } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';
import { parseWidgetViewId } from '../../store/widgets/widgetViews';
import { paneSurfaceSx } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { PieceBoundary } from '../../ui/PieceBoundary';
import { focusView } from '../../utils/dom/focusView';
import { VIEWS, WidgetPage } from '../views';
import { Loading } from './Loading';
import { useShownView } from './shownView';

/** Shows the current view. */
export function ContentPane() {
  const shownView = useShownView();
  const isLeaving = useStore((state) => state.currentView !== shownView);
  const opacity = usePaneOpacity();
  const keptViews = useKeptViews(shownView);
  const Screen = keptViews.includes(shownView) ? undefined : VIEWS[shownView]?.Screen;
  const PluginScreen = usePluginViewByNav(shownView)?.lazyComponent;
  const widgetId = parseWidgetViewId(shownView);
  // Before a dialog that comes with the view takes the focus: it gives it back to where it was.
  useLayoutEffect(() => {
    if (shownView && document.activeElement === document.body) focusView();
  }, [shownView]);

  return (
    // What is typed after the choice of another view is no longer meant for this one.
    <Box component="main" inert={isLeaving} sx={[paneSx, (theme) => paneSurfaceSx(theme, opacity)]}>
      {keptViews.map((view) => (
        <Box key={view} sx={{ height: '100%', display: view === shownView ? 'block' : 'none' }}>
          <KeptScreen view={view} />
        </Box>
      ))}
      <Place key={shownView}>
        {Screen && <Screen />}
        {widgetId !== null && <WidgetPage widgetId={widgetId} />}
        {PluginScreen && <PluginScreen />}
      </Place>
    </Box>
  );
}

/** The views that were open once and go on while they are hidden. */
function useKeptViews(shownView: string): readonly string[] {
  const [keptViews, setKeptViews] = useState<readonly string[]>([]);
  if (!VIEWS[shownView]?.isKept || keptViews.includes(shownView)) return keptViews;
  const more = [...keptViews, shownView];
  setKeptViews(more);
  return more;
}

function KeptScreen({ view }: { readonly view: string }) {
  const Screen = VIEWS[view]?.Screen;
  return <Place>{Screen && <Screen />}</Place>;
}

function Place({ children }: { readonly children: ReactNode }) {
  return <PieceBoundary fallback={<Loading />}>{children}</PieceBoundary>;
}

const paneSx = { flex: 1, minWidth: 0, overflow: 'hidden' } as const;
