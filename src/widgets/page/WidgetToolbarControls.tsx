/*
 * Offers a button for a new instance or, while one is open, the way back to the overview and the
 * instance's name. The back button only clears the active instance in the store, and the page and
 * this toolbar both follow from that.
 */
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { inOneLine } from '../../../common/cutText';
import { ChevronLeftIcon, PlusIcon } from '../../icons/controlIcons';
import { useWidgetStore } from '../../store/widgets';
import { promptNewWidgetInstance } from '../../store/widgets/widgetActions';
import { TOOLBAR_TEXT } from '../../theme/panes';
import { useActiveWidgetInstance } from '../instanceHooks';
import { useListedWidget } from './useListedWidget';

/** At the left end of the toolbar above a widget's page. */
export function WidgetToolbarControls({ widgetId }: { readonly widgetId: string }) {
  const widget = useListedWidget(widgetId);
  const instance = useActiveWidgetInstance(widgetId);
  if (!widget) return null;
  if (!instance) {
    return (
      <Button variant="contained" startIcon={<PlusIcon />} onClick={() => promptNewWidgetInstance(widget)}>
        新建实例
      </Button>
    );
  }
  // The name is left out when it equals the widget's: in the widget `习惯` an instance `早晨` is
  // named, while one called `习惯` gets only the back button. The full names are compared, and
  // `inOneLine` is applied just for display.
  return (
    <>
      <Button
        color="inherit"
        startIcon={<ChevronLeftIcon />}
        onClick={() => useWidgetStore.getState().setActiveInstance(widgetId, null)}
      >
        全部实例
      </Button>
      {instance.name !== widget.name && (
        <Typography
          noWrap
          className={TOOLBAR_TEXT}
          title={inOneLine(instance.name)}
          sx={{ maxWidth: '360px', fontSize: '14px', fontWeight: 650 }}
        >
          {inOneLine(instance.name)}
        </Typography>
      )}
    </>
  );
}
