/*
 * Lists the backup targets and offers to add, edit, remove and run them. The data and actions come
 * from useCloudBackups, while this page itself holds only which target is being edited. That one
 * value also decides whether the dialog is on screen. Messages from all actions share a single
 * notice, which goes to the panel and, if it is an error, to the open dialog as well.
 */
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { CloudIcon, CloudUploadIcon } from '../../../icons/cloudIcons';
import { PlusIcon } from '../../../icons/controlIcons';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { Caption, CardTitle } from '../../shared/texts';
import { PanelAlert } from '../PanelAlert';
import { BackupTargetCard } from './BackupTargetCard';
import { BackupTargetDialog, type EditedTarget, NEW_TARGET } from './BackupTargetDialog';
import { useCloudBackups } from './useCloudBackups';

/** The WebDAV servers that receive whole backups, apart from the sync. */
export function CloudBackupSettings() {
  const { targets, busy, notice, clear, save, run, remove } = useCloudBackups();
  // Undefined means that the dialog is closed.
  const [edited, setEdited] = useState<EditedTarget>();
  // Clears the notice first, or the dialog would open with the error of an earlier action. Called
  // without a target, it closes the dialog.
  const edit = (target?: EditedTarget) => {
    clear();
    setEdited(target);
  };

  // The dialog is mounted only while a target is edited, and it relies on this: its draft is set
  // up once per mounting. The arrow around run() matters too, because RunAll hands onRun to a
  // click handler, and the click event would otherwise arrive as the list of ids.
  return (
    <Stack spacing="12px" data-setting-label="多网盘备份" sx={{ marginTop: '32px' }}>
      <Heading busy={busy} onAdd={() => edit(NEW_TARGET)} />
      <PanelAlert message={notice} onClose={clear} isRepeated={Boolean(edited)} />
      {targets.map((target) => (
        <BackupTargetCard
          key={target.id}
          target={target}
          busy={busy}
          onEdit={() => edit(target)}
          onRemove={() => remove(target.id)}
          onRun={() => run([target.id])}
        />
      ))}
      {targets.length === 0 ? <NoTargets /> : <RunAll busy={busy} onRun={() => run()} />}
      {edited && (
        <BackupTargetDialog
          target={edited}
          error={notice?.type === 'error' ? notice.text : undefined}
          onSave={save}
          onClose={() => edit()}
        />
      )}
    </Stack>
  );
}

function Heading({ busy, onAdd }: { readonly busy: boolean; readonly onAdd: () => void }) {
  return (
    <div>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <CloudUploadIcon sx={{ fontSize: '20px', color: 'text.secondary' }} />
        <CardTitle component="h3" sx={{ flex: 1 }}>
          多网盘备份
        </CardTitle>
        <ActionButton startIcon={<PlusIcon />} disabled={busy} onClick={onAdd}>
          添加网盘
        </ActionButton>
      </Box>
      <Caption component="p" sx={{ marginTop: '4px' }}>
        在主同步之外，把笔记、历史版本和附件完整备份到其他 WebDAV 网盘。每个网盘保留本设备最近 5 份备份。
      </Caption>
    </div>
  );
}

/**
 * Also appears until the first answer of the core, as the list starts out empty.
 */
function NoTargets() {
  return (
    <SettingsCard sx={{ paddingY: '24px', borderStyle: 'dashed', background: 'none', textAlign: 'center' }}>
      <CloudIcon sx={{ fontSize: '28px', color: 'text.disabled' }} />
      <Typography variant="body2">再添一个网盘，多留一份安心。</Typography>
      <Caption>支持坚果云、NAS 和其他 WebDAV 服务。</Caption>
    </SettingsCard>
  );
}

/**
 * Here busy covers a run started by the core as well as one started from this window, so the
 * button shows progress in both cases.
 */
function RunAll({ busy, onRun }: { readonly busy: boolean; readonly onRun: () => void }) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '12px' }}>
      <Caption sx={{ flex: '1 1 200px' }}>
        下载 ZIP 后，可在「数据管理」恢复。自动备份在应用运行时执行。
      </Caption>
      <ActionButton variant="contained" busy={busy} onClick={onRun}>
        {busy ? '正在备份…' : '备份到所有网盘'}
      </ActionButton>
    </Box>
  );
}
