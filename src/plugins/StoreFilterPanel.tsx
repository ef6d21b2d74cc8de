/*
 * Draws the filters of the plugin store: the type, the tabs that this type has, and the
 * categories. The panel keeps no state of its own. It reads the current choice from
 * `pluginStoreFilters` and hands each click to a setter of the shared store.
 */
import Box from '@mui/material/Box';
import ListItemButton from '@mui/material/ListItemButton';
import { useI18n } from '../i18n/translate';
import { useStore } from '../store/useStore';
import { FilterOptionChip } from '../ui/filters/FilterOptionChip';
import { chipRowSx, FilterSection, filterPanelSx } from '../ui/filters/FilterSection';
import { SegmentedControl } from '../ui/SegmentedControl';

const TYPES = [
  { value: 'plugin', label: '插件' },
  { value: 'widget', label: '组件' },
] as const;

/**
 * Widgets have no `local` tab. Each name is also part of a translation key, so a new tab needs a
 * text under `plugins.` as well.
 */
const TABS = { plugin: ['market', 'installed', 'local'], widget: ['market', 'installed'] } as const;

/** Offered while the market names none. */
const PLUGIN_CATEGORIES = ['featured', 'productivity', 'integration', 'insights'] as const;

/** Beside the store: what it lists. */
export function StoreFilterPanel() {
  const { t } = useI18n();
  const { type, tab, category } = useStore((state) => state.pluginStoreFilters);
  const categories = useStore((state) => state.pluginStoreCategories);
  // Taken with `getState()`, so the panel doesn't subscribe to the setters. Values that change
  // must come through `useStore`, as above.
  const { setPluginStoreType, setPluginStoreTab, setPluginStoreCategory } = useStore.getState();
  const isWidget = type === 'widget';
  // `all` stands first. A category from the market is its own id and label, while the built-in
  // ones are ids with translated labels. With an empty list, plugins get five choices, `all` and
  // the four built-in ones, but widgets only `all`.
  const choices = [
    { id: 'all', name: isWidget ? '全部组件' : t('plugins.allPlugins') },
    ...(isWidget || categories.length > 0
      ? categories.map((name) => ({ id: name, name }))
      : PLUGIN_CATEGORIES.map((id) => ({ id, name: t(`plugins.${id}`) }))),
  ];
  return (
    <Box sx={filterPanelSx}>
      <SegmentedControl
        fullWidth
        ariaLabel="插件类型"
        options={TYPES}
        value={type}
        onChange={setPluginStoreType}
        sx={{ flex: 'none' }}
      />
      <Box sx={chipRowSx}>
        {TABS[type].map((name) => (
          <FilterOptionChip
            key={name}
            value={name}
            label={t(`plugins.${name}`)}
            isSelected={name === tab}
            onClick={setPluginStoreTab}
          />
        ))}
      </Box>
      <FilterSection title={t('plugins.categories')}>
        {choices.map(({ id, name }) => (
          <ListItemButton
            key={id}
            selected={id === category}
            aria-pressed={id === category}
            onClick={() => setPluginStoreCategory(id)}
            sx={{
              margin: '2px 0',
              padding: '7px 12px',
              fontSize: '14px',
              fontWeight: id === category ? 600 : 400,
            }}
          >
            {name}
          </ListItemButton>
        ))}
      </FilterSection>
    </Box>
  );
}
