/*
 * Lays out the version history of one note: a list to choose from, a preview of the choice and a
 * button that restores it. The useVersions hook holds the data and the state of the requests, and
 * this component turns them into what is shown. While the list loads a spinner fills the body; an
 * empty list gives way to an explanation. While a chosen version is still missing, a spinner
 * stands in for the preview and the restore button is disabled.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteHistoryPolicy } from '../../../common/types/notes/noteHistory';
import { HistoryIcon } from '../../icons/HistoryIcon';
import { useVersions } from './useVersions';
import { VersionList } from './VersionList';
import { Spinner, VersionPreview } from './VersionPreview';

interface VersionHistoryDialogProps {
  readonly noteId: number;
  readonly onClose: () => void;
  /** The dialog closes when this is done. */
  readonly onRestored: (note: NoteRecord) => unknown;
}

/** Shows what a note once held, and brings it back. */
export default function VersionHistoryDialog({ noteId, onClose, onRestored }: VersionHistoryDialogProps) {
  const { isLoading, versions, policy, selectedId, version, isRestoring, error, select, restore } =
    useVersions(noteId);
  // Handed to restore as what follows a restored note. The caller's work is awaited first, so the
  // dialog stays open until it is done, and if it fails onClose isn't reached.
  const finish = async (restored: NoteRecord) => {
    await onRestored(restored);
    onClose();
  };

  // While a restore runs, onClose is undefined, so Escape and a click on the backdrop do nothing;
  // the list and both buttons are disabled as well. The preview is keyed by version id, so another
  // version mounts a new one and no state, such as a scroll position, carries over.
  return (
    <Dialog
      open
      fullWidth
      maxWidth="md"
      onClose={isRestoring ? undefined : onClose}
      slotProps={{ paper: { sx: { height: 'min(680px, calc(100vh - 64px))' } } }}
    >
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: '8px', paddingBottom: '2px' }}>
        <HistoryIcon sx={{ fontSize: 20, color: 'text.secondary' }} />
        历史版本
      </DialogTitle>
      <Typography variant="body2" color="textSecondary" sx={{ padding: '0 24px 14px' }}>
        查看过去的内容。恢复前会保留当前版本，随时可以找回来。
      </Typography>
      {error && (
        <Alert severity="error" sx={{ margin: '0 24px 14px' }}>
          {error}
        </Alert>
      )}
      <Box sx={bodySx}>
        {isLoading && <Spinner />}
        {!isLoading && versions.length === 0 && <NoVersions policy={policy} />}
        {versions.length > 0 && (
          <>
            <VersionList
              versions={versions}
              selectedId={selectedId}
              disabled={isRestoring}
              onSelect={select}
            />
            {version ? <VersionPreview key={version.id} version={version} /> : <Spinner />}
          </>
        )}
      </Box>
      <DialogActions sx={{ padding: '14px 24px' }}>
        <Typography variant="caption" color="textSecondary" sx={{ flex: { xs: '1 100%', sm: 1 } }}>
          {`本机历史 · 最多 ${policy.limit} 份${policy.enabled ? '' : ' · 自动快照已关闭'}`}
        </Typography>
        <Button disabled={isRestoring} onClick={onClose} sx={{ color: 'text.secondary' }}>
          取消
        </Button>
        <Button variant="contained" disabled={!version || isRestoring} onClick={() => restore(finish)}>
          {isRestoring ? '恢复中…' : '恢复此版本'}
        </Button>
      </DialogActions>
    </Dialog>
  );
}

/**
 * The words depend on the policy: with snapshots on, an intervalSeconds of 60 tells that edits
 * within 60 seconds share one snapshot; with them off, it says where to turn them on.
 */
function NoVersions({ policy }: { readonly policy: NoteHistoryPolicy }) {
  return (
    <Box sx={{ margin: 'auto', padding: '24px', display: 'grid', justifyItems: 'center', gap: '6px' }}>
      <HistoryIcon sx={{ fontSize: 52, marginBottom: '6px', color: 'text.disabled', opacity: 0.6 }} />
      <Typography sx={{ fontWeight: 600 }}>还没有历史版本</Typography>
      <Typography variant="body2" color="textSecondary" align="center">
        {policy.enabled
          ? `修改前自动保存旧内容，${policy.intervalSeconds} 秒内的连续编辑共用一份快照。`
          : '自动快照已关闭，可在设置 → 编辑器中开启。'}
      </Typography>
    </Box>
  );
}

/**
 * List and preview stand below each other on narrow screens and side by side from sm up. With a
 * minHeight of 0 there, the body can shrink below its content, so its parts scroll and not the
 * whole dialog.
 */
const bodySx = {
  flex: 1,
  minHeight: { xs: 160, sm: 0 }, // In a note's smallest window the whole dialog scrolls.
  display: 'flex',
  flexDirection: { xs: 'column', sm: 'row' },
  borderBlock: '1px solid',
  borderColor: 'divider',
} as const;
