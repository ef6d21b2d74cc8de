/*
 * Lets the user choose how long a picture must have been unused and starts the cleanup with that
 * number of days. Counting, asking and deleting happen behind onCleanup; the card only shows that
 * it is busy, and it is blocked while a sync runs.
 */
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { useState } from 'react';
import { TrashIcon } from '../../../../icons/trashIcons';
import { ActionButton } from '../../../shared/ActionButton';
import { SettingRow } from '../../../shared/SettingRow';
import { SettingsCard } from '../../../shared/SettingsCard';
import type { WebDavAccountProps } from './accountProps';

/**
 * In days; 0 sets no age limit and is labelled "全部".
 */
const RETENTION_DAYS = [0, 7, 30, 90];

export function StorageMaintenanceCard({ syncing, cleaningImages, handlers }: WebDavAccountProps) {
  // The choice lives only as long as the card. Pausing the sync removes the card, and 30 is chosen
  // again when it returns.
  const [retentionDays, setRetentionDays] = useState(30);
  // The radio group reports its value as a string, so "30" is turned back into 30 before it is
  // kept and handed on.
  return (
    <SettingsCard sx={{ paddingY: '2px' }}>
      <SettingRow
        primary="存储维护"
        secondary="清理云端中已不再被任何笔记引用的图片，释放空间。"
        action={
          <ActionButton
            startIcon={<TrashIcon />}
            busy={cleaningImages}
            disabled={syncing}
            onClick={() => handlers.onCleanup(retentionDays)}
          >
            清理未引用图片
          </ActionButton>
        }
      >
        <RadioGroup
          row
          aria-label="清理范围"
          value={retentionDays}
          onChange={(_event, days) => setRetentionDays(Number(days))}
        >
          {RETENTION_DAYS.map((days) => (
            <FormControlLabel
              key={days}
              value={days}
              control={<Radio size="small" />}
              label={days === 0 ? '全部' : `超过 ${days} 天`}
            />
          ))}
        </RadioGroup>
      </SettingRow>
    </SettingsCard>
  );
}
