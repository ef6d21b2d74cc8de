/*
 * Turns the plugin lists into cards: the tab picks a list, the filters narrow it, and the
 * installed list adds the state of each entry that remains. Filters and selection lie in the
 * shared store, where selecting a card writes the id that the drawer reads.
 */
import { useStore } from '../../store/useStore';
import { CardGrid, EmptyCard } from '../../ui/storeCards/CardGrid';
import { PluginCard } from '../../ui/storeCards/PluginCard';
import { filterPlugins, type StoreEntry } from '../../ui/storeCards/storeEntries';
import { describeInstalled, type PluginLists } from './pluginLists';
import type { PluginActions } from './usePluginActions';

const NO_MATCH = { title: '暂无插件匹配当前筛选条件', hint: '试试调整搜索关键词或切换分类' };
const NO_LOCAL = {
  title: '暂无本地开发插件，请创建插件或点击"刷新本地插件"',
  hint: '系统会自动扫描开发环境和用户数据目录的插件',
};

interface PluginCardsProps {
  readonly lists: PluginLists;
  /**
   * While this holds, an empty result draws nothing, so the notice doesn't flash up before the
   * answer is there.
   */
  readonly isWaiting: boolean;
  readonly handlersOf: PluginActions['handlersOf'];
}

/** The plugins of the present tab that pass the filters. */
export function PluginCards({ lists, isWaiting, handlersOf }: PluginCardsProps) {
  const filters = useStore((state) => state.pluginStoreFilters);
  const select = useStore((state) => state.setPluginStoreSelectedPluginId);
  const shown = filterPlugins(listTab(lists, filters.tab), filters);
  if (shown.length === 0)
    return !isWaiting && <EmptyCard {...(filters.tab === 'local' ? NO_LOCAL : NO_MATCH)} />;
  return (
    <CardGrid>
      {shown.map((entry) => {
        // Whether a plugin is enabled is read from the installed list alone; without a match there
        // it counts as disabled, even if the entry calls itself installed.
        const installed = lists.installed.find(({ id }) => id === entry.id);
        return (
          <PluginCard
            {...handlersOf(entry.id)}
            key={`${entry.sourceLabel}:${entry.id}`}
            plugin={entry}
            isInstalled={entry.installed || installed !== undefined}
            isEnabled={installed?.enabled ?? false}
            hasUpdate={entry.hasUpdate}
            onSelect={select}
          />
        );
      })}
    </CardGrid>
  );
}

function listTab(
  lists: PluginLists,
  tab: string,
): readonly (StoreEntry & { readonly hasUpdate?: boolean })[] {
  if (tab === 'market') return lists.market;
  // Any other tab shows the installed list.
  return tab === 'local' ? lists.local : lists.installed.map(describeInstalled);
}
