/*
 * Draws the rows about starting: the tour, the start with the system, the first page and the check
 * for updates. Their values come from three places: the page model for what the database holds,
 * the home store for the first page, and the local preferences for the update check. Each change
 * goes back to where its value came from.
 */
import { useI18n } from '../../i18n/translate';
import { STARTUP_VIEWS, useHomeStore } from '../../store/home';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { ActionButton } from '../shared/ActionButton';
import { SelectRow } from '../shared/choiceRows';
import { SettingRow } from '../shared/SettingRow';
import { SwitchRow } from '../shared/SwitchRow';
import { useSetting, useSettingsPage } from '../shared/useSettingsPage';

/** What happens when the program starts. A copy from the store is started and updated by the system. */
export function StartRows() {
  const { t } = useI18n();
  const { saveSetting, savePref } = useSettingsPage();
  const isStoreBuild = useStore((state) => state.appDistribution === 'microsoft-store');
  // Read in a store copy too, though it is not shown there, because hooks must run in the same
  // order on every render.
  const autoLaunch = useSetting('autoLaunch');
  const startupView = useHomeStore((state) => state.startupView);
  // A preference that was never set counts as on; just an explicit false switches the check off.
  const checksForUpdates = usePrefsStore((state) => state.autoCheckUpdates !== false);
  return (
    <>
      <SettingRow primary="首次使用引导" action={<ActionButton onClick={showTour}>重新查看</ActionButton>} />
      {isStoreBuild ? (
        <SettingRow
          primary={t('settings.autoLaunch')}
          secondary="在 Windows 设置的「启动应用」里开关"
          action={
            <ActionButton onClick={() => appBridge.system.openSystemPage('startup-apps')}>
              打开设置
            </ActionButton>
          }
        />
      ) : (
        <SwitchRow
          primary={t('settings.autoLaunch')}
          secondary={t('settings.autoLaunchDesc')}
          checked={autoLaunch}
          onChange={(isOn) => saveSetting('autoLaunch', isOn)}
        />
      )}
      <SelectRow
        primary="启动时打开"
        secondary="打开 Zezar 后先进入的页面"
        label="启动时打开的页面"
        options={STARTUP_VIEWS}
        value={startupView}
        onChange={useHomeStore.getState().setStartupView}
      />
      {!isStoreBuild && (
        <SwitchRow
          primary="自动检查更新"
          secondary="每次启动时看看有没有新版本，有的话提醒你，不会自动下载"
          label="启动时自动检查更新"
          checked={checksForUpdates}
          onChange={(isOn) => savePref('autoCheckUpdates', isOn)}
        />
      )}
    </>
  );
}

/**
 * The tour is asked for by a window event, so this row needs no link to whatever draws it.
 */
function showTour(): void {
  window.dispatchEvent(new Event('zezar:show-onboarding'));
}
