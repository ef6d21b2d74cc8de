/*
 * Draws the rows for closing the main window, starting as a minibar and hidden mode. All three
 * show the page model's values and save through it, so a failed save puts the control back.
 */
import { useI18n } from '../../i18n/translate';
import { SegmentsRow } from '../shared/choiceRows';
import { SwitchRow } from '../shared/SwitchRow';
import { useSetting, useSettingsPage, useSystemAbilities } from '../shared/useSettingsPage';

/**
 * The database holds a boolean, while the row needs two named choices: false shows as 'quit', and
 * choosing 'tray' saves true.
 */
const ON_CLOSE = [
  { value: 'tray', label: '隐藏到托盘' },
  { value: 'quit', label: '退出 Zezar' },
] as const;

export function WindowRows() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  // False until the core has answered, so hidden mode starts out as unsupported and may become
  // usable a moment later.
  const { contentProtection } = useSystemAbilities();
  const closesToTray = useSetting('close_to_tray');
  const startsAsMinibar = useSetting('defaultMinibarMode');
  const isHidden = useSetting('hiddenMode');
  return (
    <>
      <SegmentsRow
        primary="关闭主窗口时"
        secondary="隐藏到托盘时，快捷键和提醒仍然可用"
        options={ON_CLOSE}
        value={closesToTray ? 'tray' : 'quit'}
        onChange={(choice) => saveSetting('close_to_tray', choice === 'tray')}
      />
      <SwitchRow
        primary={t('settings.defaultMinibarMode')}
        secondary={t('settings.defaultMinibarModeDesc')}
        checked={startsAsMinibar}
        onChange={(isOn) => saveSetting('defaultMinibarMode', isOn)}
      />
      <SwitchRow
        primary={t('settings.hiddenMode')}
        secondary={t('settings.hiddenModeDesc')}
        unsupported={!contentProtection}
        checked={isHidden}
        onChange={(isOn) => saveSetting('hiddenMode', isOn)}
      />
    </>
  );
}
