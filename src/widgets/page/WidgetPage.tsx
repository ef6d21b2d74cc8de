/*
 * Decides what a widget's page shows: nothing while the instances are unknown, a notice when the
 * widget is missing, the frame of the active instance, or else the overview.
 */
import Box from '@mui/material/Box';
import { useWidgetStore } from '../../store/widgets';
import { askAiToFixWidget } from '../../store/widgets/askAi';
import { WidgetFrame } from '../frame/WidgetFrame';
import { useInstances } from '../instanceHooks';
import { useListedWidget } from './useListedWidget';
import { WidgetOverview } from './WidgetOverview';

/** A widget's own page: all of its instances, or the one that is open. */
export function WidgetPage({ widgetId }: { readonly widgetId: string }) {
  const widget = useListedWidget(widgetId);
  const isListLoaded = useWidgetStore(({ loaded }) => loaded);
  const activeId = useWidgetStore(({ activeInstance }) => activeInstance[widgetId]);
  const instances = useInstances(widgetId);
  if (!instances) return null;
  // A missing widget means something only once the list has loaded. Until then this returns false,
  // which draws nothing.
  if (!widget) return isListLoaded && <Box sx={missingSx}>这个组件已删除或尚未同步到本设备</Box>;

  // An id whose instance is gone finds nothing, so the page falls back to the overview even while
  // the store still holds that id.
  const active = instances.find(({ id }) => id === activeId);
  if (!active) return <WidgetOverview widget={widget} instances={instances} />;
  // The key gives each instance its own frame, so a change of instance mounts a new one.
  return (
    <WidgetFrame
      key={active.id}
      instanceId={active.id}
      size="full"
      surface="page"
      onFixRequest={(errors) => askAiToFixWidget(widget, active.id, errors)}
      sx={{ boxSizing: 'border-box', padding: '12px' }}
    />
  );
}

const missingSx = {
  display: 'grid',
  placeItems: 'center',
  height: '100%',
  fontSize: '14px',
  color: 'text.secondary',
} as const;
