/*
 * Offers the switch for syncing in the background and, while that has an effect, how often it
 * happens. Both values come from the stored config and changes go straight to the handlers, so the
 * card holds no state.
 */
import { SelectRow } from '../../../shared/choiceRows';
import { SettingsCard } from '../../../shared/SettingsCard';
import { SwitchRow } from '../../../shared/SwitchRow';
import { Caption } from '../../../shared/texts';
import type { WebDavAccountProps } from './accountProps';

const AUTO_SYNC_INTERVAL_OPTIONS = [
  { value: 1, label: '每 1 分钟' },
  { value: 5, label: '每 5 分钟' },
  { value: 10, label: '每 10 分钟' },
  { value: 30, label: '每 30 分钟' },
  { value: 60, label: '每 1 小时' },
];

export function AutoSyncCard({ syncStatus: { enabled, config }, handlers }: WebDavAccountProps) {
  // A missing interval or 0 counts as 5 minutes, and a fraction is rounded: 7.6 becomes 8.
  const minutes = Math.round(config.autoSyncInterval || 5);
  const isOffered = AUTO_SYNC_INTERVAL_OPTIONS.some(({ value }) => value === minutes);
  // An interval that isn't on the list gets an entry of its own at the end. A stored 15 adds "每 15
  // 分钟", so the selection still has an option to match.
  const stored = isOffered ? [] : [{ value: minutes, label: `每 ${minutes} 分钟` }];
  return (
    <SettingsCard sx={{ paddingBottom: '2px' }}>
      <Caption component="h4" sx={{ fontWeight: 600 }}>
        自动同步
      </Caption>
      <SwitchRow
        primary="在后台定时同步"
        secondary={enabled ? '应用运行时按指定间隔自动同步' : '同步停用时不会后台同步'}
        checked={config.autoSync}
        disabled={!enabled}
        onChange={handlers.onToggleAutoSync}
      />
      {enabled && config.autoSync && (
        <SelectRow
          primary="同步频率"
          options={[...AUTO_SYNC_INTERVAL_OPTIONS, ...stored]}
          value={minutes}
          onChange={handlers.onSetInterval}
        />
      )}
    </SettingsCard>
  );
}
