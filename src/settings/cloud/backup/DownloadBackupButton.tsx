/*
 * Downloads a backup of one target through the app bridge, as long work named 'backupDownload'. A
 * click first asks which backups exist. Depending on how many are found, it ends with a warning,
 * downloads at once, or opens a menu. A choice from the menu then starts a second piece of long
 * work under the same name, so the button reads busy in both phases.
 */
import ListItemText from '@mui/material/ListItemText';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useRef, useState } from 'react';
import type { CloudBackupFile } from '../../../../common/types/files/backup';
import type { LongWorkEnding } from '../../../../common/types/system/longWork';
import { requireData } from '../../../api/requireData';
import { runLongWork, useIsRunning } from '../../../store/longWork';
import { ActionButton } from '../../shared/ActionButton';

interface DownloadBackupButtonProps {
  readonly targetId: string;
  readonly disabled: boolean;
}

/** Fetches the newest archive. Where several computers back up to the folder, the user chooses whose. */
export function DownloadBackupButton({ targetId, disabled }: DownloadBackupButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  // Doubles as the menu's open state: an empty list is a closed menu.
  const [choices, setChoices] = useState<readonly CloudBackupFile[]>([]);
  const isRunning = useIsRunning('backupDownload');
  const close = () => setChoices([]);

  const fetchFrom = ({ computer }: CloudBackupFile) => download(targetId, computer);
  const start = () =>
    runLongWork('backupDownload', async () => {
      const found = requireData(await appBridge.backup.findCloud(targetId), '未知原因');
      // Takes the first entry as the newest, so it relies on the order in which the core answers.
      // None found gives the warning, one is fetched directly, and two or more go to the menu,
      // where each computer must occur once, as it serves as the key.
      const [newest, ...others] = found;
      if (!newest) return { severity: 'warning', message: '这个网盘里还没有备份' };
      if (others.length === 0) return fetchFrom(newest);
      setChoices(found);
      // Ends this work without a message, for the download has yet to be chosen.
      return undefined;
    });
  const choose = (file: CloudBackupFile) => {
    close();
    void runLongWork('backupDownload', () => fetchFrom(file));
  };

  return (
    <>
      <ActionButton ref={button} variant="text" busy={isRunning} disabled={disabled} onClick={start}>
        下载最近备份
      </ActionButton>
      <Menu anchorEl={button.current} open={choices.length > 0} onClose={close}>
        {choices.map((file) => (
          <MenuItem key={file.computer} onClick={() => choose(file)}>
            <ListItemText
              primary={file.isThisComputer ? '这台电脑' : `另一台电脑（${file.computer.slice(0, 4)}）`}
              secondary={new Date(file.madeAt).toLocaleString(navigator.language)}
            />
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}

/**
 * Turns the core's answer into the ending to be shown. A cancelled download ends silently, and an
 * older archive is still saved but reported as a warning with its path.
 */
async function download(targetId: string, computer: string): Promise<LongWorkEnding | undefined> {
  const answer = await appBridge.backup.downloadCloud(targetId, computer);
  if (!answer.success) return { severity: 'error', message: `下载备份失败：${answer.error}` };
  if (answer.cancelled) return undefined;
  const { filePath, isOlder } = answer.data;
  const message = `备份已保存到 ${filePath}`;
  if (!isOlder) return { severity: 'success', message };
  return { severity: 'warning', message: `${message}。最近的一份不完整，这是它之前的一份` };
}
