/*
 * Lays out the settings that govern how the window looks, from theme and profile to background,
 * mask and whiteboard style. The rows built here hold no value of their own: they read it from the
 * store through a selector and pass a new choice to saveSetting under a fixed key. What a row
 * shows therefore follows the store, not the click. The imported rows take no props and look after
 * their own reading and saving.
 */
import { useI18n } from '../../i18n/translate';
import { isMac } from '../../store/main/isMac';
import { useStore } from '../../store/useStore';
import { SegmentsRow } from '../shared/choiceRows';
import { SwitchRow } from '../shared/SwitchRow';
import { useSettingsPage, useSystemAbilities } from '../shared/useSettingsPage';
import { MoonIcon, ScreenIcon, SunIcon } from './appearanceIcons';
import { BackgroundRow } from './BackgroundRow';
import { PrimaryColorRow } from './PrimaryColorRow';
import { ProfileRow } from './ProfileRow';

/**
 * These values are both compared with the stored maskOpacity and written back to it, so renaming
 * one would leave an earlier choice without a matching segment. The labels can change freely.
 */
const MASKS = [
  { value: 'none', label: '无遮罩' },
  { value: 'light', label: '轻度' },
  { value: 'medium', label: '中度' },
  { value: 'heavy', label: '重度' },
] as const;

/**
 * The value 'neat' also appears below as the fallback for an unset style, so the two must be
 * renamed together.
 */
const WHITEBOARD_STYLES = [
  { value: 'neat', label: '规整' },
  { value: 'sketchy', label: '手绘' },
] as const;

export function AppearanceTab() {
  const { saveSetting } = useSettingsPage();
  const mask = useStore((state) => state.maskOpacity);
  // This may be empty. The row then shows 'neat' as chosen, but nothing is written until the user
  // picks a style.
  const whiteboardStyle = useStore((state) => state.whiteboardStyle);
  const isChristmas = useStore((state) => state.christmasMode);
  return (
    <>
      <ThemeRow />
      <ProfileRow />
      <PrimaryColorRow />
      <BackgroundRow />
      <SegmentsRow
        primary="背景遮罩"
        secondary="调节内容区域的背景遮罩强度"
        options={MASKS}
        value={mask}
        onChange={(choice) => saveSetting('maskOpacity', choice)}
      />
      <SegmentsRow
        primary="画布风格"
        secondary="规整：使用规范字体与直线；手绘：使用 Excalidraw 默认手绘风格（同时影响 Mermaid 生成的图表）"
        options={WHITEBOARD_STYLES}
        value={whiteboardStyle || 'neat'}
        onChange={(choice) => saveSetting('whiteboardStyle', choice)}
      />
      {!isMac && <TitleBarRow />}
      <SwitchRow
        primary="圣诞模式"
        secondary="来点惊喜如何？"
        checked={isChristmas}
        onChange={(isOn) => saveSetting('christmasMode', isOn)}
      />
    </>
  );
}

function ThemeRow() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  const theme = useStore((state) => state.theme);
  // The options are built while rendering because their labels come from t, unlike the constant
  // lists above.
  const options = [
    { value: 'light', label: t('settings.themeLight'), icon: SunIcon },
    { value: 'dark', label: t('settings.themeDark'), icon: MoonIcon },
    { value: 'system', label: t('settings.themeSystem'), icon: ScreenIcon },
  ] as const;
  return (
    <SegmentsRow
      primary={t('settings.theme')}
      secondary={t('settings.themeDesc')}
      options={options}
      value={theme}
      onChange={(choice) => saveSetting('theme', choice)}
    />
  );
}

function TitleBarRow() {
  const { t } = useI18n();
  const { saveSetting } = useSettingsPage();
  // Without this ability the row is still drawn, but marked as unsupported. On macOS the tab
  // leaves the row out altogether.
  const { frameless } = useSystemAbilities();
  const style = useStore((state) => state.titleBarStyle);
  const options = [
    { value: 'mac', label: t('settings.titleBarMac') },
    { value: 'windows', label: t('settings.titleBarWindows') },
  ] as const;
  return (
    <SegmentsRow
      primary={t('settings.titleBarStyle')}
      secondary={t('settings.titleBarStyleDesc')}
      unsupported={!frameless}
      options={options}
      value={style}
      onChange={(choice) => saveSetting('titleBarStyle', choice)}
    />
  );
}
