/*
 * Renders the two selects for sync direction and interval, shared by the CalDAV and Google pages.
 */
import type { CalendarSyncDirection } from '../../../../common/types/todos/calendar';
import { SelectRow } from '../../shared/choiceRows';

/**
 * Each page passes its whole config here, as it contains both fields.
 */
interface SyncOptions {
  readonly syncDirection: CalendarSyncDirection;
  readonly syncInterval: string;
}

interface SyncOptionRowsProps {
  readonly options: SyncOptions;
  readonly intervalLabel: string;
  /**
   * Receives just the field that changed, so the parent has to merge it into its config.
   */
  readonly onChange: (changes: Partial<SyncOptions>) => void;
}

const DIRECTIONS = [
  { value: 'bidirectional', label: '双向同步' },
  { value: 'upload', label: '仅上传' },
  { value: 'download', label: '仅下载' },
];

/**
 * Minutes as text, matching the type of syncInterval: '180' is three hours. Both pages default to
 * '30', which must stay among these values to be shown as selected.
 */
const INTERVALS = [
  { value: '15', label: '15 分钟' },
  { value: '30', label: '30 分钟' },
  { value: '60', label: '1 小时' },
  { value: '180', label: '3 小时' },
  { value: '360', label: '6 小时' },
];

/** Which way and how often the todos travel. */
export function SyncOptionRows({ options, intervalLabel, onChange }: SyncOptionRowsProps) {
  return (
    <>
      <SelectRow
        primary="同步方向"
        options={DIRECTIONS}
        value={options.syncDirection}
        onChange={(syncDirection) => onChange({ syncDirection })}
      />
      <SelectRow
        primary={intervalLabel}
        options={INTERVALS}
        value={options.syncInterval}
        onChange={(syncInterval) => onChange({ syncInterval })}
      />
    </>
  );
}
