/*
 * Draws a dialog with three tabs for one conflict: the local version, the remote version, and both
 * under each other. The tab decides what `Versions` shows, while the buttons work the same on
 * every tab. Nothing is resolved here: the chosen side or the cancel goes to the caller, which
 * also controls `open` and so has to close the dialog.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Tab from '@mui/material/Tab';
import Tabs from '@mui/material/Tabs';
import { useState } from 'react';
import type { SyncConflict } from '../../../common/types/sync/sync';
import { CloudIcon } from '../../icons/cloudIcons';
import { WarningIcon } from '../../icons/controlIcons';
import { Caption } from '../shared/texts';
import { ConflictVersion, type ConflictVersionProps, formatChangeTime } from './ConflictVersion';
import { CompareIcon, LocalIcon } from './conflictIcons';

interface ConflictResolutionDialogProps {
  readonly open: boolean;
  readonly conflict: SyncConflict | null;
  readonly onResolve: (side: 'local' | 'remote') => void;
  readonly onCancel: () => void;
}

/**
 * A type that is missing here is called 文件 in the warning.
 */
const TYPE_LABELS: Readonly<Record<string, string>> = {
  note: '笔记',
  whiteboard: '画布',
  todos: '待办事项',
  settings: '设置',
};

/**
 * The order matters, since the index of a tab is also its meaning: 0 and 1 pick a side in
 * `Versions`, and 2 shows both.
 */
const TABS = [
  { label: '本地版本', Icon: LocalIcon },
  { label: '远程版本', Icon: CloudIcon },
  { label: '对比', Icon: CompareIcon },
] as const;

/** Asks which side to keep of something that was changed here and on another device. */
export function ConflictResolutionDialog({
  open,
  conflict,
  onResolve,
  onCancel,
}: ConflictResolutionDialogProps) {
  // The hook has to stand before the early return, as React needs the same hooks in every render.
  // While the component stays mounted the chosen tab outlives a conflict, so the next one opens on
  // it.
  const [tab, setTab] = useState(0);
  if (!conflict) return null;
  return (
    <Dialog
      open={open}
      fullWidth
      maxWidth="md"
      onClose={() => onCancel()}
      slotProps={{ paper: { sx: { minHeight: '60vh' } } }}
    >
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <WarningIcon color="warning" />
        检测到同步冲突
      </DialogTitle>
      <DialogContent dividers>
        <Alert severity="warning" sx={{ overflowWrap: 'anywhere' }}>
          <strong>{TYPE_LABELS[conflict.fileType] ?? '文件'}</strong>
          {` "${conflict.fileName || conflict.fileId}"在本地和云端都有修改。请选择要保留的版本。`}
        </Alert>
        <Tabs value={tab} onChange={(_event, chosen: number) => setTab(chosen)} sx={{ marginY: '12px' }}>
          {TABS.map(({ label, Icon }) => (
            <Tab
              key={label}
              label={label}
              icon={<Icon fontSize="small" />}
              iconPosition="start"
              sx={{ minHeight: '48px' }}
            />
          ))}
        </Tabs>
        <Stack role="tabpanel" aria-label={TABS[tab]?.label} spacing="12px">
          <Versions conflict={conflict} tab={tab} />
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button color="inherit" onClick={() => onCancel()} sx={{ marginRight: 'auto' }}>
          取消同步
        </Button>
        <Button variant="outlined" startIcon={<LocalIcon />} onClick={() => onResolve('local')}>
          使用本地版本
        </Button>
        <Button variant="contained" startIcon={<CloudIcon />} onClick={() => onResolve('remote')}>
          使用远程版本
        </Button>
      </DialogActions>
    </Dialog>
  );
}

function Versions({ conflict, tab }: { readonly conflict: SyncConflict; readonly tab: number }) {
  // A version with a `content` shows that, even if it is an empty string; one without, such as an
  // object of settings, is shown whole. A missing version stays null.
  const { localVersion } = conflict;
  // Of the other side there is only the text.
  const local = {
    label: '本地版本',
    content: localVersion?.content ?? localVersion,
    time: conflict.localTime,
  };
  const remote = { label: '远程版本', content: conflict.remoteVersion, time: conflict.remoteTime };
  // Tab 0 gives `local` and tab 1 `remote`. Tab 2 is past the end of the array and gives
  // undefined, which leads to the comparison below.
  const alone: ConflictVersionProps | undefined = [local, remote][tab];
  if (alone) {
    // The key makes React build the box anew on a change of tab, so the scroll position of one
    // version isn't carried over to the other. The time is repeated below because
    // `ConflictVersion` shows none when there is no content.
    return (
      <>
        <ConflictVersion key={tab} {...alone} />
        <Caption>最后修改：{formatChangeTime(alone.time)}</Caption>
      </>
    );
  }
  return (
    <>
      <ConflictVersion {...local} />
      <Divider>
        <Chip size="small" label="VS" />
      </Divider>
      <ConflictVersion {...remote} />
    </>
  );
}
