/*
 * Draws three groups of switches for the AI settings. The first two groups take the settings form
 * as a prop, show its fields and write one field at a time back through updateAiField. The last
 * group takes no form and works on the home store instead.
 */
import { useHomeStore } from '../../store/home/useHomeStore';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { SwitchRow } from '../shared/SwitchRow';
import type { AiSettingsForm } from './useAiSettings';

/**
 * While config.enabled is off the switch can't be moved but still shows the stored value, so
 * turning the assistant off loses no choice.
 */
export function CanvasSection({ form: { config, updateAiField } }: { readonly form: AiSettingsForm }) {
  return (
    <section>
      <SettingsSectionLabel>画布</SettingsSectionLabel>
      <SwitchRow
        primary="允许 AI 绘制 SVG"
        secondary="开启时 AI 可以在画布里画插画、海报等矢量图；关闭后只用可编辑的图形和文字，也不会改动已有 SVG 的画面"
        disabled={!config.enabled}
        checked={config.canvasSvgEnabled}
        onChange={(isOn) => updateAiField('canvasSvgEnabled', isOn)}
      />
    </section>
  );
}

/**
 * Both fields are stored independently; they share nothing but the lock that config.enabled puts
 * on them.
 */
export function AutoOrganiseSection({ form: { config, updateAiField } }: { readonly form: AiSettingsForm }) {
  return (
    <section>
      <SettingsSectionLabel>自动整理</SettingsSectionLabel>
      <SwitchRow
        primary="自动 AI 标题"
        secondary="仅当笔记标题为空（或为「未命名」）时生成简洁标题"
        disabled={!config.enabled}
        checked={config.autoTitleEnabled}
        onChange={(isOn) => updateAiField('autoTitleEnabled', isOn)}
      />
      <SwitchRow
        primary="自动 AI 标签"
        secondary="根据正文推荐标签；保留你已有的标签，只追加建议供你点击采纳"
        disabled={!config.enabled}
        checked={config.autoTagsEnabled}
        onChange={(isOn) => updateAiField('autoTagsEnabled', isOn)}
      />
    </section>
  );
}

export function EntrySection() {
  // The store keeps the opposite of what the switch says, so both directions negate: aiBarHidden
  // true gives an unchecked switch, and switching on stores false.
  const isHidden = useHomeStore((state) => state.aiBarHidden);
  return (
    <section>
      <SettingsSectionLabel>入口</SettingsSectionLabel>
      <SwitchRow
        primary="首页显示「问 ZezarAI」输入框"
        secondary="在首页直接提问；也可以在首页点输入框右侧的 × 隐藏"
        checked={!isHidden}
        onChange={(isOn) => useHomeStore.getState().setAiBarHidden(!isOn)}
      />
    </section>
  );
}
