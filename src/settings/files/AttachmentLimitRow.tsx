import TextField from '@mui/material/TextField';
import { useState } from 'react';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { SettingRow } from '../shared/SettingRow';
import { useAreSettingsLoaded, useSetting, useSettingsPage } from '../shared/useSettingsPage';

const LABEL = '附件最大大小 (MB)';
const DEFAULT_LIMIT = 50;

export function AttachmentLimitRow() {
  const { saveSetting } = useSettingsPage();
  const limit = useSetting('attachmentMaxSizeMB');
  const isLoaded = useAreSettingsLoaded();
  /** Half a number, such as "-", is none yet: it is read when the field is left. */
  const [typed, setTyped] = useState<string>();
  const save = (megabytes: number) => {
    setTyped(undefined);
    return saveSetting('attachmentMaxSizeMB', toLimit(megabytes));
  };
  // An empty field may hold half a number here, and 0 would be no limit.
  useOnLeaving(() => typed && save(Number(typed)));
  return (
    <SettingRow
      primary={LABEL}
      secondary="超过此大小的文件无法添加为附件，0 表示不限制"
      action={
        <TextField
          type="number"
          size="small"
          // Merely passing through the field saves it, and must not put the default over a limit that wasn't read.
          disabled={!isLoaded}
          value={typed ?? String(Number.isFinite(limit) ? limit : DEFAULT_LIMIT)}
          onChange={({ target }) => setTyped(target.value)}
          onBlur={({ target }) => save(target.validity.badInput ? Number.NaN : Number(target.value))}
          slotProps={{ htmlInput: { min: 0, step: 1, 'aria-label': LABEL } }}
          sx={{ width: '110px' }}
        />
      }
    />
  );
}

function toLimit(megabytes: number): number {
  return Number.isFinite(megabytes) && megabytes >= 0 ? Math.floor(megabytes) : DEFAULT_LIMIT;
}
