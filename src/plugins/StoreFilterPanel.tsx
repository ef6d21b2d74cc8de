import Box from '@mui/material/Box';
import ListItemButton from '@mui/material/ListItemButton';
import { useI18n } from '../i18n/translate';
import { useStore } from '../store/useStore';
import { FilterOptionChip } from '../todos/filters/FilterOptionChip';
import { chipRowSx, FilterSection, filterPanelSx } from '../todos/filters/FilterSection';

const TABS = ['market', 'installed'] as const;

/** Beside the store: what it lists. */
export function StoreFilterPanel() {
  const { t } = useI18n();
  const { tab, category } = useStore((state) => state.pluginStoreFilters);
  const categories = useStore((state) => state.pluginStoreCategories);
  const { setPluginStoreTab, setPluginStoreCategory } = useStore.getState();
  const choices = [{ id: 'all', name: '全部组件' }, ...categories.map((name) => ({ id: name, name }))];
  return (
    <Box sx={filterPanelSx}>
      <Box sx={chipRowSx}>
        {TABS.map((name) => (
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
