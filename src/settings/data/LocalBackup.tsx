/*
 * Draws the buttons for creating and restoring a backup. Both start their work through
 * `runLongWork` under a name, and `useIsRunning` reads the same names, so a button is busy during
 * its own work and disabled during the other's. `describe` turns the answer into the closing
 * message, or into undefined when there is nothing to report.
 */
import Box from '@mui/material/Box';
import { NO_BACKUP_CHOSEN } from '../../../common/errorMessage';
import type { ResultEnvelope } from '../../../common/types/result';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { translate } from '../../i18n/translate';
import { runLongWork, useIsRunning } from '../../store/longWork';
import { ActionButton } from '../shared/ActionButton';
import { formatBytes } from '../shared/formatters';

/** Everything into one archive on this computer, and back. */
export function LocalBackup() {
  const isBackingUp = useIsRunning('backup');
  const isRestoring = useIsRunning('restore');
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        gap: '8px',
        padding: '12px 0 14px',
        borderBottom: 1,
        borderColor: 'divider',
      }}
    >
      <ActionButton
        variant="contained"
        busy={isBackingUp}
        disabled={isRestoring}
        onClick={() => runLongWork('backup', createBackup)}
      >
        创建备份
      </ActionButton>
      <ActionButton
        color="warning"
        busy={isRestoring}
        disabled={isBackingUp}
        onClick={() => runLongWork('restore', restoreBackup)}
      >
        从备份恢复
      </ActionButton>
    </Box>
  );
}

async function createBackup(): Promise<LongWorkEnding | undefined> {
  const answer = await appBridge.backup.create();
  return describe(answer, '备份失败', ({ size }) => `备份成功：${formatBytes(size)}`);
}

async function restoreBackup(): Promise<LongWorkEnding | undefined> {
  const answer = await appBridge.backup.restore();
  return describe(
    answer,
    translate('restore.failed'),
    ({ restoredItems }) => `恢复成功：${restoredItems.join('、')}。原数据已另存，应用即将重启`,
  );
}

/** Who has chosen no file knows that nothing happens. */
function describe<Data>(
  answer: ResultEnvelope<Data>,
  failure: string,
  success: (data: Data) => string,
): LongWorkEnding | undefined {
  // A success without data doesn't pass here: it ends as an error with the reason 未知错误, since
  // `success` needs the data for its message.
  if (answer.success && answer.data) return { severity: 'success', message: success(answer.data) };
  const reason = (!answer.success && answer.error) || '未知错误';
  // Compared with the bare reason, before the failure text is put in front. Any change to the
  // wording on one side alone would turn a cancelled file choice into an error message.
  if (reason === NO_BACKUP_CHOSEN) return undefined;
  return { severity: 'error', message: `${failure}：${reason}` };
}
