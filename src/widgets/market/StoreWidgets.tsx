/*
 * Shows the store's widgets as cards and, for the selected one, a drawer with a trial and its help
 * text. Both places use the same button, which adds the widget or, once it is there, opens it.
 * This component keeps only the ids being added; whether a widget is installed is read from its
 * entry, so the button changes when new entries come in.
 */
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import { useState } from 'react';
import type { StoreWidgetEntry } from '../../../common/types/widgets/widgetSummary';
import { useStore } from '../../store/useStore';
import { openWidgetHome } from '../../store/widgets';
import { CardGrid, EmptyCard } from '../../ui/storeCards/CardGrid';
import { PluginCard } from '../../ui/storeCards/PluginCard';
import { PluginDetailDrawer } from '../../ui/storeCards/PluginDetailDrawer';
import { filterPlugins } from '../../ui/storeCards/storeEntries';
import { addStoreWidget } from './marketActions';
import { HelpSection, PLAIN_CARD, useDetails, WidgetAvatar } from './marketParts';
import { WidgetTrialPreview } from './WidgetTrialPreview';

/** The widgets that can be tried and added. */
export function StoreWidgets({ entries }: { readonly entries: readonly StoreWidgetEntry[] }) {
  const filters = useStore((state) => state.pluginStoreFilters);
  // An empty result is only reported as "no match" when there were entries to filter.
  const shown = filterPlugins(entries, filters);
  const { entry: selected, open, select, close } = useDetails(entries);
  // A list, not a single id, because a second widget can be added while the first is still on its
  // way.
  const [adding, setAdding] = useState<readonly string[]>([]);

  // Both updates start from the newest list rather than the one this render saw. If a and b are
  // being added and a finishes first, [a, b] becomes [b] and b's button stays busy.
  const add = async (entry: StoreWidgetEntry) => {
    setAdding((ids) => [...ids, entry.id]);
    await addStoreWidget(entry);
    setAdding((ids) => ids.filter((id) => id !== entry.id));
  };
  // Made in one place for card and drawer, so an add started in one also shows as running in the
  // other.
  const button = (entry: StoreWidgetEntry, size: AddOrOpenProps['size']) => (
    <AddOrOpen entry={entry} size={size} isAdding={adding.includes(entry.id)} onAdd={() => add(entry)} />
  );

  return (
    <>
      <CardGrid>
        {shown.map((entry) => (
          <PluginCard
            {...PLAIN_CARD}
            key={entry.id}
            plugin={{ ...entry, author: null }}
            avatar={<WidgetAvatar icon={entry.icon} />}
            metaLabel={null}
            actions={button(entry, 'small')}
            onSelect={select}
          />
        ))}
      </CardGrid>
      {entries.length > 0 && shown.length === 0 && (
        <EmptyCard title="没有匹配的组件" hint="换个关键词，或者直接让 AI 生成一个" />
      )}
      <PluginDetailDrawer
        plugin={selected}
        open={open}
        onClose={close}
        avatar={selected && <WidgetAvatar icon={selected.icon} />}
        actions={selected && button(selected, 'medium')}
      >
        {selected && <WidgetTrialPreview storeId={selected.id} />}
        {selected?.help && <HelpSection text={selected.help} />}
      </PluginDetailDrawer>
    </>
  );
}

/**
 * What the button needs from its surroundings. It holds no state itself, so two buttons for one
 * entry cannot disagree.
 */
interface AddOrOpenProps {
  readonly entry: StoreWidgetEntry;
  /**
   * Small on a card, medium in the drawer.
   */
  readonly size: 'small' | 'medium';
  readonly isAdding: boolean;
  readonly onAdd: () => void;
}

/**
 * Opening needs the id of the user's own copy, which is not the store's id. An entry marked as
 * installed but without that id therefore still offers to add.
 */
function AddOrOpen({ entry: { installed, widgetId }, size, isAdding, onAdd }: AddOrOpenProps) {
  if (installed && widgetId) {
    return (
      <Button variant="outlined" size={size} onClick={() => openWidgetHome(widgetId)}>
        打开
      </Button>
    );
  }
  // Disabled while adding, so a second click cannot start the same add again.
  return (
    <Button
      variant="contained"
      size={size}
      disabled={isAdding}
      startIcon={isAdding && <CircularProgress size={14} color="inherit" />}
      onClick={onAdd}
    >
      添加到我的组件
    </Button>
  );
}
