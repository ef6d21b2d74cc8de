/*
 * Lays out the data tab: storage figures, trash retention, local backup, Obsidian exchange, the
 * legacy import and a row for the data folder. The sections get no props and look after their own
 * state, so their order can be changed freely. The tab's own work is to open the folder.
 */
import { useI18n } from '../../i18n/translate';
import { ActionButton } from '../shared/ActionButton';
import { SettingRow } from '../shared/SettingRow';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { useSettingsPage } from '../shared/useSettingsPage';
import { LegacyImportRow } from './LegacyImportRow';
import { LocalBackup } from './LocalBackup';
import { ObsidianImportExport } from './obsidian/ObsidianImportExport';
import { StorageUsageCard } from './StorageUsageCard';
import { TrashRetentionSettings } from './TrashRetentionSettings';

export function DataTab() {
  const { t } = useI18n();
  const { showSnackbar } = useSettingsPage();
  const openDataFolder = async () => {
    // A refusal comes back as an answer with `success` false and is shown in the snackbar; success
    // needs no message.
    const answer = await appBridge.system.openDataFolder();
    if (!answer.success) showSnackbar(answer.error, 'error');
  };
  return (
    <>
      <StorageUsageCard />
      <TrashRetentionSettings />

      <SettingsSectionLabel>本地备份与恢复</SettingsSectionLabel>
      <LocalBackup />

      <SettingsSectionLabel>Obsidian 导入导出</SettingsSectionLabel>
      <ObsidianImportExport />

      <LegacyImportRow />
      <SettingRow
        primary={t('settings.databaseLocation')}
        secondary="zezar.db"
        action={<ActionButton onClick={openDataFolder}>{t('settings.openFolder')}</ActionButton>}
      />
    </>
  );
}
