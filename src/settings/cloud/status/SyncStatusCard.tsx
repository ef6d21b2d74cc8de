/*
 * Draws the card that sums up WebDAV sync: a tinted badge, a title with its text, the time of the
 * next automatic sync and a button to sync now. The wording, icon and tone all come from
 * describeSyncState, and the one tone colours both card and badge. The button and the next time
 * appear only while sync is enabled.
 */
import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import { alpha, type CSSObject, useTheme } from '@mui/material/styles';
import type { SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { SyncIcon } from '../../../icons/cloudIcons';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { Caption, CardTitle } from '../../shared/texts';
import { describeSyncState } from './describeSyncState';
import { formatNextAutoSync } from './syncTimes';

interface SyncStatusCardProps {
  readonly syncStatus: SyncServiceStatus;
  /**
   * Given by the caller and used in place of the `syncing` field that the status has itself.
   */
  readonly syncing: boolean;
  readonly onSyncNow: () => void;
}

/** How WebDAV sync stands, with the button that starts it. */
export function SyncStatusCard({ syncStatus, syncing, onSyncNow }: SyncStatusCardProps) {
  const { enabled, nextAutoSyncTime, config } = syncStatus;
  const { tone, icon: Icon, title, text } = describeSyncState(syncStatus, syncing);
  // The tones are named like the palette entries of the theme, so a new tone needs an entry there
  // with a `main` colour.
  const color = useTheme().palette[tone].main;
  return (
    <SettingsCard sx={cardSx(color)}>
      <Box sx={badgeSx(color)}>
        <Icon sx={{ fontSize: '20px' }} />
      </Box>
      <Box role="status" sx={{ flex: '1 1 160px', minWidth: 0, overflowWrap: 'anywhere' }}>
        <CardTitle>{title}</CardTitle>
        <Caption component="p">{text}</Caption>
        {enabled && config.autoSync && nextAutoSyncTime > 0 && (
          <Caption component="p">下次自动同步：{formatNextAutoSync(nextAutoSyncTime)}</Caption>
        )}
      </Box>
      {enabled && (
        <ActionButton variant="contained" busy={syncing} startIcon={<SyncIcon />} onClick={() => onSyncNow()}>
          {syncing ? '同步中' : '立即同步'}
        </ActionButton>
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

/**
 * `position: relative` ties the progress line to the bottom edge of this card, and `overflow:
 * hidden` clips it at the corners. Without the first, the line would attach itself to some outer
 * element.
 */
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
    width: '34px',
    height: '34px',
    borderRadius: '50%',
    color,
    backgroundColor: alpha(color, 0.14),
  };
}
