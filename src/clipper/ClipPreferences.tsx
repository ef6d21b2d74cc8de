/*
 * Draws the default tags and the switches that apply to every clip. It holds no state: the values
 * come from `settings`, and each change goes to `onSave` as a patch with just the field that
 * changed. A control therefore shows a new value only once the owner passes new settings.
 */
import Box from '@mui/material/Box';
import type { ClipSettings, ClipSettingsPatch } from '../../common/types/plugins/clip';
import { SettingRow } from '../settings/shared/SettingRow';
import { SettingsSectionLabel } from '../settings/shared/SettingsSectionLabel';
import { SwitchRow } from '../settings/shared/SwitchRow';
import { TagInput } from '../ui/tags/TagInput';

/**
 * `as const` keeps each name a literal type, which lets it index the settings. A further switch
 * needs only an entry here if its name is a boolean setting.
 */
const SWITCHES = [
  { name: 'aiSummary', title: 'AI 摘要', caption: '在笔记开头生成 3–5 条要点（需要已配置 AI，会消耗额度）' },
  { name: 'aiTags', title: 'AI 自动标签', caption: '根据内容补充标签，优先复用已有标签' },
  { name: 'createTodo', title: '创建阅读待办', caption: '每次剪藏同时创建一条“阅读：标题”待办' },
] as const;

interface ClipPreferencesProps {
  readonly settings: ClipSettings;
  readonly onSave: (patch: ClipSettingsPatch) => void;
}

/** What happens with every clip. Each change is saved at once. */
export function ClipPreferences({ settings, onSave }: ClipPreferencesProps) {
  return (
    <Box component="section">
      <SettingsSectionLabel>剪藏偏好</SettingsSectionLabel>
      <SettingRow
        primary="默认标签"
        secondary="每篇剪藏自动加上这些标签，在笔记列表里按标签就能筛出所有剪藏；扩展弹窗里还可以再增减"
      >
        <TagInput
          savesItself
          value={settings.defaultTags.join(',')}
          placeholder="例如：剪藏、稍后读"
          maxTags={10}
          onChange={(defaultTags) => onSave({ defaultTags })}
        />
      </SettingRow>
      {SWITCHES.map(({ name, title, caption }) => (
        <SwitchRow
          key={name}
          primary={title}
          secondary={caption}
          checked={settings[name]}
          onChange={(isOn) => onSave({ [name]: isOn })}
        />
      ))}
    </Box>
  );
}
