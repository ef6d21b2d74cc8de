/*
 * Shows three settings of the note history, each read with `useSetting` and written back under the
 * same key with `saveSetting`. No value is held here, and the interval and limit rows stay in
 * place when snapshots are switched off.
 */
import { SegmentsRow } from '../shared/choiceRows';
import { SwitchRow } from '../shared/SwitchRow';
import { useSetting, useSettingsPage } from '../shared/useSettingsPage';

/**
 * The values are the seconds that get stored, so a label has to change together with its number:
 * 300 reads as 5 minutes.
 */
const INTERVALS = [
  { value: 30, label: '30 秒' },
  { value: 60, label: '1 分钟' },
  { value: 300, label: '5 分钟' },
  { value: 600, label: '10 分钟' },
];

/**
 * Each count gives both the stored value and the label: 20 becomes `{ value: 20, label: '20 份' }`.
 */
const LIMITS = [20, 50, 100, 200].map((value) => ({ value, label: `${value} 份` }));

/** Whether earlier versions of a note are kept, how often and how many. */
export function HistoryRows() {
  const { saveSetting } = useSettingsPage();
  const isEnabled = useSetting('noteHistoryEnabled');
  const interval = useSetting('noteHistoryIntervalSeconds');
  const limit = useSetting('noteHistoryLimit');
  return (
    <>
      <SwitchRow
        primary="自动保存历史快照"
        secondary="修改前保留旧内容；关闭后已有历史仍可查看和恢复"
        checked={isEnabled}
        onChange={(isOn) => saveSetting('noteHistoryEnabled', isOn)}
      />
      <SegmentsRow
        primary="快照最小间隔"
        secondary="间隔内的连续编辑共用一份快照，并非定时保存"
        options={INTERVALS}
        value={interval}
        onChange={(seconds) => saveSetting('noteHistoryIntervalSeconds', seconds)}
      />
      <SegmentsRow
        primary="每篇保留版本"
        secondary="下次生成快照时按此数量保留，优先删除最早的版本；恢复前仍会保存当前内容"
        options={LIMITS}
        value={limit}
        onChange={(count) => saveSetting('noteHistoryLimit', count)}
      />
    </>
  );
}
