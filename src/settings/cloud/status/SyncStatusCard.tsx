import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import { alpha, type CSSObject, useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { SyncIcon } from '../../../icons/cloudIcons';
import { BusyButton } from '../../shared/BusyButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { describeSyncState } from './describeSyncState';
import { formatNextAutoSync } from './syncTimes';

interface SyncStatusCardProps {
  readonly syncStatus: SyncServiceStatus;
  readonly syncing: boolean;
  readonly onSyncNow: () => void;
}

/** How WebDAV sync stands, with the button that starts it. */
export function SyncStatusCard({ syncStatus, syncing, onSyncNow }: SyncStatusCardProps) {
  const { enabled, nextAutoSyncTime, config } = syncStatus;
  const { tone, icon: Icon, title, text } = describeSyncState(syncStatus, syncing);
  const color = useTheme().palette[tone].main;
  return (
    <SettingsCard sx={cardSx(color)}>
      <Box sx={badgeSx(color)}>
        <Icon sx={{ fontSize: '20px' }} />
      </Box>
      <Box role="status" sx={{ flex: '1 1 160px', minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography sx={{ fontSize: '14px', fontWeight: 600 }}>{title}</Typography>
        <Typography component="p" variant="caption" color="textSecondary">
          {text}
        </Typography>
        {enabled && config.autoSync && nextAutoSyncTime > 0 && (
          <Typography component="p" variant="caption" color="textSecondary">
            下次自动同步：{formatNextAutoSync(nextAutoSyncTime)}
          </Typography>
        )}
      </Box>
      {enabled && (
        <BusyButton variant="contained" busy={syncing} startIcon={<SyncIcon />} onClick={() => onSyncNow()}>
          {syncing ? '同步中' : '立即同步'}
        </BusyButton>
      )}
      {syncing && (
        <LinearProgress
          aria-label="正在同步"
          sx={{ position: 'absolute', inset: 'auto 0 0', height: '2px' }}
        />
      )}
    </SettingsCard>
  );
}

function cardSx(color: string): CSSObject {
  return {
    position: 'relative',
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: '12px',
    overflow: 'hidden',
    borderColor: alpha(color, 0.25),
    backgroundColor: alpha(color, 0.06),
  };
}

function badgeSx(color: string): CSSObject {
  return {
    display: 'grid',
    placeItems: 'center',
    width: '38px',
    height: '38px',
    borderRadius: '50%',
    color,
    backgroundColor: alpha(color, 0.14),
  };
}
