/*
 * Joins `useShortcuts` to the page: the list gets the table and the warnings from the hook and
 * sends a changed key back to it, while the button above resets them all. The tab itself keeps no
 * shortcut state.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useI18n } from '../../i18n/translate';
import { RestoreIcon } from '../../icons/trashIcons';
import { ShortcutCategoryList } from './ShortcutCategoryList';
import { useShortcuts } from './useShortcuts';

export function ShortcutsTab() {
  const { t } = useI18n();
  const { shortcuts, warnings, updateShortcutKey, resetAllShortcutKeys } = useShortcuts();
  return (
    <Box sx={{ display: 'grid', gap: '12px' }}>
      <Button
        size="small"
        startIcon={<RestoreIcon />}
        onClick={resetAllShortcutKeys}
        sx={{ justifySelf: 'end' }}
      >
        {t('settings.resetAll')}
      </Button>
      <ShortcutCategoryList shortcuts={shortcuts} warnings={warnings} onChange={updateShortcutKey} />
    </Box>
  );
}
