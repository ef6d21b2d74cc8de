import Box from '@mui/material/Box';
import { useState } from 'react';
import { MB } from '../../../common/byteSizes';
import { errorMessage, NO_BACKUP_CHOSEN } from '../../../common/errorMessage';
import { requireData } from '../../api/requireData';
import { translate } from '../../i18n/translate';
import { confirmAction } from '../../ui/notify/notify';
import { ActionButton } from '../shared/ActionButton';
import { useSettingsPage } from '../shared/useSettingsPage';

/** Everything into one archive on this computer, and back. */
export function LocalBackup() {
  const { showSnackbar } = useSettingsPage();
  const [running, setRunning] = useState<'backup' | 'restore'>();
  const run = async (
    kind: typeof running,
    work: () => Promise<string>,
    tellFailure: (reason: string) => void,
  ) => {
    setRunning(kind);
    try {
      showSnackbar(await work());
    } catch (error) {
      if (errorMessage(error) !== NO_BACKUP_CHOSEN) tellFailure(errorMessage(error));
    } finally {
      setRunning(undefined);
    }
  };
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
        busy={running === 'backup'}
        disabled={running === 'restore'}
        onClick={() => run('backup', createBackup, (reason) => showSnackbar(`备份失败：${reason}`))}
      >
        创建备份
      </ActionButton>
      <ActionButton
        color="warning"
        busy={running === 'restore'}
        disabled={running === 'backup'}
        onClick={() => run('restore', restoreBackup, tellFailedRestore)}
      >
        从备份恢复
      </ActionButton>
    </Box>
  );
}

async function createBackup(): Promise<string> {
  const { size } = requireData(await appBridge.backup.create(), '未知错误');
  return `备份成功：${(size / MB).toFixed(1)} MB`;
}

async function restoreBackup(): Promise<string> {
  const { restoredItems } = requireData(await appBridge.backup.restore(), '未知错误');
  return `恢复成功：${restoredItems.join('、')}。原数据已另存，应用即将重启`;
}

/** Stands there until it has been read: it can come after minutes, and tells whether the notes have changed. */
function tellFailedRestore(reason: string): void {
  void confirmAction({
    title: translate('restore.failed'),
    message: reason,
    confirmText: translate('restore.read'),
    cancelText: '',
  });
}
