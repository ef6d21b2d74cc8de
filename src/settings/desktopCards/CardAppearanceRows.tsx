/*
 * Shows the rows for the look of desktop cards: two sliders, then switches for the glass effect
 * and for clicks that pass through. useCardAppearance reads the look once and holds a local copy.
 * The sliders change that copy through preview and pass their final value to save, while the
 * switches go to save directly. save updates the copy too and sends only the changed fields to the
 * core. The abilities of the system and the platform decide which rows are disabled or left out.
 */
import { useEffect, useState } from 'react';
import { APPEARANCE_RANGES, clickThroughActive } from '../../../common/desktopCardLook';
import type { DesktopCardAppearance, DesktopCardSettings } from '../../../common/types/widgets/desktopCard';
import { requireData } from '../../api/requireData';
import { reportFailure } from '../../ui/notify/notify';
import { PercentSlider } from '../shared/PercentSlider';
import { SettingRow } from '../shared/SettingRow';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { SwitchRow } from '../shared/SwitchRow';
import { usePlatform, useSystemAbilities } from '../shared/useSettingsPage';

/**
 * Each name is a key of both APPEARANCE_RANGES and the appearance, which ties a slider to its
 * bounds and its value. An entry with another name would not compile.
 */
const SLIDERS = [
  { name: 'opacity', label: '不透明度', hint: '卡片底色的深浅', step: 0.01 },
  { name: 'scale', label: '大小', hint: '卡片和文字一起缩放', step: 0.05 },
] as const;

/** The look that all cards share. Nothing is shown before it is known. */
export function CardAppearanceRows() {
  const abilities = useSystemAbilities();
  const platform = usePlatform();
  const { appearance, preview, save } = useCardAppearance();
  if (!appearance) return null;

  // The glass effect also rules the last row: while blur is on, click-through is disabled and its
  // caption gives the reason. Its check mark comes from clickThroughActive, not straight from the
  // stored flag.
  const { blur, blurSupported } = appearance;
  // On these two the row would ask for the very system that it is shown on.
  const hasGlassRow = blurSupported || !['darwin', 'win32'].includes(platform);
  return (
    <>
      <SettingsSectionLabel>外观</SettingsSectionLabel>
      {SLIDERS.map(({ name, label, hint, step }) => {
        // Only the opacity depends on an ability of the system; the size slider stays usable.
        const unsupported = name === 'opacity' && !abilities.opacity;
        return (
          <SettingRow
            key={name}
            primary={label}
            secondary={hint}
            unsupported={unsupported}
            action={
              <PercentSlider
                {...APPEARANCE_RANGES[name]}
                label={label}
                step={step}
                value={appearance[name]}
                disabled={unsupported}
                onChange={(value) => preview({ [name]: value })}
                onCommit={(value) => save({ [name]: value })}
              />
            }
          />
        );
      })}
      {hasGlassRow && (
        <SwitchRow
          primary="玻璃效果"
          secondary={
            blurSupported ? '支持的 macOS 使用液态玻璃，其他系统使用毛玻璃' : '需要 macOS 或 Windows 11'
          }
          disabled={!blurSupported}
          checked={blur}
          onChange={(isOn) => save({ blur: isOn })}
        />
      )}
      <SwitchRow
        primary="点击穿透"
        secondary={blur ? '关闭玻璃效果后可用' : '鼠标点击会穿过卡片，顶部仍可拖动和设置'}
        disabled={blur}
        unsupported={!abilities.clickThrough}
        checked={clickThroughActive(appearance)}
        onChange={(isOn) => save({ clickThrough: isOn })}
      />
    </>
  );
}

function useCardAppearance() {
  const [appearance, setAppearance] = useState<DesktopCardAppearance>();
  useEffect(() => {
    // Without a successful answer the appearance stays undefined, and the whole section stays
    // hidden.
    appBridge.widgets.getDesktopAppearance().then(
      (answer) => answer.success && setAppearance(answer.data),
      (error) => console.warn('读取桌面卡片外观失败:', error),
    );
  }, []);
  // Before the look is known this does nothing, so a few changed fields are never taken for a
  // whole appearance. Later changes are merged into the latest copy, which keeps quick steps of a
  // slider from undoing each other.
  const preview = (changes: Partial<DesktopCardSettings>) =>
    setAppearance((shown) => shown && { ...shown, ...changes });
  // Shows the change before the core has answered. requireData makes an error of a refused answer,
  // so that a refusal and a broken call end in the same report.
  const save = (changes: Partial<DesktopCardSettings>) => {
    preview(changes);
    appBridge.widgets
      .setDesktopAppearance(changes)
      .then((answer) => requireData(answer, ''))
      .catch((error) => reportFailure(error, '保存设置'));
  };
  return { appearance, preview, save };
}
