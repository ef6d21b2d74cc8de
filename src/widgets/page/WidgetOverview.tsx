/*
 * Lays out a widget's overview: its help text, a card for each instance and the deleted instances.
 * The live instances come from the caller, while the deleted ones are asked for here. The cards
 * share one context menu and one note picker, and the items are built for an instance when its
 * menu opens. Opening a card only sets the active instance in the store, and the page that reads
 * it changes the view.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { InstanceSummary, ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { CloseIcon } from '../../icons/controlIcons';
import { useWidgetStore } from '../../store/widgets';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { HelpText } from '../HelpText';
import { useInstances } from '../instanceHooks';
import { DeletedInstances } from './DeletedInstances';
import { useInstanceMenu } from './useInstanceMenu';
import { WidgetInstanceCard } from './WidgetInstanceCard';

interface WidgetOverviewProps {
  readonly widget: ListedWidget;
  readonly instances: readonly InstanceSummary[];
}

export function WidgetOverview({ widget, instances }: WidgetOverviewProps) {
  // May have no value yet, which `DeletedInstances` accepts and draws as nothing.
  const deleted = useInstances(widget.id, { deleted: true });
  const [menu, openMenu] = useContextMenu();
  // One call serves all cards, because `listItems` takes the instance as an argument. It is called
  // below without a second argument, which hides the item for viewing data, as no data dialog is
  // drawn here.
  const { listItems, notePicker } = useInstanceMenu(widget);
  return (
    <Box sx={{ ...thinScrollbarSx, boxSizing: 'border-box', height: '100%', padding: '24px' }}>
      <Intro widget={widget} />
      <Typography component="h2" sx={{ marginBottom: '12px', fontSize: '14px', fontWeight: 650 }}>
        实例
      </Typography>
      <Box sx={gridSx}>
        {instances.map((instance) => (
          <WidgetInstanceCard
            key={instance.id}
            instance={instance}
            onOpen={() => useWidgetStore.getState().setActiveInstance(widget.id, instance.id)}
            onMenu={(anchor) => openMenu(anchor, listItems(instance))}
          />
        ))}
      </Box>
      {instances.length === 0 && (
        <Typography variant="body2" color="textSecondary">
          还没有实例，点左上角「新建实例」开始使用。
        </Typography>
      )}
      <DeletedInstances instances={deleted} />
      <ItemContextMenu {...menu} />
      {notePicker}
    </Box>
  );
}

/**
 * Whether it is dismissed is kept in the store by widget id and not in local state, so the toggle
 * in the toolbar can bring the text back.
 */
function Intro({ widget: { id, manifest } }: { readonly widget: ListedWidget }) {
  const isDismissed = useWidgetStore((state) => state.isIntroDismissed(id));
  // With `||` an empty help text also falls back to the description.
  const text = manifest.help || manifest.description;
  if (isDismissed || !text) return null;
  return (
    <Box component="section" aria-label="使用说明" sx={introSx}>
      <HelpText text={text} />
      <CompactIconButton
        title="关闭说明"
        onClick={() => useWidgetStore.getState().setIntroDismissed(id, true)}
      >
        <CloseIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * Columns are at least 240px wide and share what is left. A width of 500px fits two, as 2 × 240 +
 * 12 = 492, and each becomes 244px wide. The inner `min` matters in a narrow pane: at 200px the
 * minimum drops to 200px, so the single column does not overflow.
 */
const gridSx = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(min(240px, 100%), 1fr))',
  gap: '12px',
} as const;

const introSx = {
  display: 'grid',
  gridTemplateColumns: '1fr auto',
  gap: '12px',
  marginBottom: '24px',
  padding: '14px 12px 14px 18px',
  borderRadius: '14px',
  backgroundColor: 'action.hover',
} as const;
