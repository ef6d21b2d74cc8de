import Box from '@mui/material/Box';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { usePluginViewByNav } from '../../store/plugins/usePluginViewStore';
import { useStore } from '../../store/useStore';
import { parseWidgetViewId } from '../../store/widgets/widgetViews';
import { paneSurfaceSx } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { PieceBoundary } from '../../ui/PieceBoundary';
import { focusView } from '../../utils/dom/focusView';
import { lazily } from '../../utils/lazily';
import { VIEWS } from '../views';
import { Loading } from './Loading';

const WidgetPage = lazily(() => import('../../widgets/page/WidgetPage'), 'WidgetPage');

/** Shows the current view. */
export function ContentPane() {
  const currentView = useStore((state) => state.currentView);
  const opacity = usePaneOpacity();
  const keptViews = useKeptViews(currentView);
  const Screen = keptViews.includes(currentView) ? undefined : VIEWS[currentView]?.Screen;
  const PluginScreen = usePluginViewByNav(currentView)?.lazyComponent;
  const widgetId = parseWidgetViewId(currentView);
  // Before a dialog that comes with the view takes the focus: it gives it back to where it was.
  useLayoutEffect(() => {
    if (currentView && document.activeElement === document.body) focusView();
  }, [currentView]);

  return (
    <Box component="main" sx={[paneSx, (theme) => paneSurfaceSx(theme, opacity)]}>
      {keptViews.map((view) => (
        <Box key={view} sx={{ height: '100%', display: view === currentView ? 'block' : 'none' }}>
          <KeptScreen view={view} />
        </Box>
      ))}
      <Place key={currentView}>
        {Screen && <Screen />}
        {widgetId !== null && <WidgetPage widgetId={widgetId} />}
        {PluginScreen && <PluginScreen />}
      </Place>
    </Box>
  );
}

/** The views that were open once and go on while they are hidden. */
function useKeptViews(currentView: string): readonly string[] {
  const [keptViews, setKeptViews] = useState<readonly string[]>([]);
  if (!VIEWS[currentView]?.isKept || keptViews.includes(currentView)) return keptViews;
  const more = [...keptViews, currentView];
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
