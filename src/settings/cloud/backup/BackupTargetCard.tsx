/*
 * Shows one cloud backup target with its name, address, backup mode and last result, and offers to
 * edit, remove, download or run it. The card keeps no state and starts no backup itself: edit,
 * remove and run are passed to the parent, while the download button gets the target's id and does
 * its own work. The result line is chosen by describeLastRun from the fields of the target.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import type { CloudBackupTarget } from '../../../../common/types/files/backup';
import { EditIcon } from '../../../icons/listIcons';
import { TrashIcon } from '../../../icons/trashIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { onFirstClick } from '../../../utils/dom/onFirstClick';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { Caption, CardTitle } from '../../shared/texts';
import { DownloadBackupButton } from './DownloadBackupButton';

interface BackupTargetCardProps {
  readonly target: CloudBackupTarget;
  /**
   * Locks all four actions of the card together, so that none can be started from here while it is
   * set.
   */
  readonly busy: boolean;
  readonly onEdit: () => void;
  readonly onRemove: () => void;
  readonly onRun: () => void;
}

/**
 * The result line turns red only for an error. A warning keeps the ordinary secondary colour.
 */
export function BackupTargetCard({ target, busy, onEdit, onRemove, onRun }: BackupTargetCardProps) {
  return (
    <SettingsCard role="group" aria-label={target.name}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '6px' }}>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <CardTitle sx={{ overflowWrap: 'anywhere' }}>{target.name}</CardTitle>
          <Caption component="p" noWrap>
            {target.baseUrl}
          </Caption>
        </Box>
        <Chip size="small" variant="outlined" label={target.auto ? '每天自动备份' : '手动备份'} />
        <CompactIconButton title="编辑网盘" disabled={busy} onClick={onEdit}>
          <EditIcon />
        </CompactIconButton>
        <CompactIconButton
          title="移除连接（保留云端备份）"
          tone="danger"
          disabled={busy}
          onClick={onFirstClick(onRemove)}
        >
          <TrashIcon />
        </CompactIconButton>
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px', marginTop: '12px' }}>
        <Typography
          variant="caption"
          color={target.error ? 'error' : 'textSecondary'}
          sx={{ flex: '1 1 200px', overflowWrap: 'anywhere' }}
        >
          {describeLastRun(target)}
        </Typography>
        <Box sx={{ display: 'flex', gap: '8px', marginLeft: 'auto' }}>
          <DownloadBackupButton targetId={target.id} disabled={busy} />
          <ActionButton disabled={busy} onClick={onRun}>
            立即备份
          </ActionButton>
        </Box>
      </Box>
    </SettingsCard>
  );
}

/**
 * Picks one line by urgency: the error first, then the warning, then the last success, and
 * otherwise the hint that nothing has been backed up yet. A target with both an error and an
 * earlier success shows only the error.
 */
function describeLastRun({ error, warning, lastSuccess }: CloudBackupTarget): string {
  // An empty lastSuccess stays as it is instead of being turned into a date, so the next line can
  // pass over it. The time is written in the way of the browser's language.
  const success = lastSuccess && `上次完成 · ${new Date(lastSuccess).toLocaleString(navigator.language)}`;
  // With || an empty string falls through to the next candidate, which ?? would not allow.
  return error || warning || success || '尚未备份 · 保存连接后即可开始';
}
