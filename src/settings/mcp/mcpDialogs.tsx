/*
 * Holds the dialogs around installing and removing the server: two questions and one plain
 * message. They keep no state and start no work themselves; the owner decides when each is shown
 * and acts on the callbacks. The questions stay mounted and follow an open flag, while the message
 * is shown for as long as it is rendered.
 */
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogContentText from '@mui/material/DialogContentText';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import { DialogButtons } from '../../ui/DialogButtons';
import { DownloadIcon } from './DownloadIcon';

/**
 * Shared by both questions.
 */
interface QuestionProps {
  readonly open: boolean;
  /**
   * The confirm button calls this alone and not onClose as well, so the owner has to close the
   * dialog in its handler.
   */
  readonly onConfirm: () => void;
  /**
   * Runs on the cancel button and also when Material UI reports Escape or a click on the backdrop.
   * It must therefore mean "no" and start nothing.
   */
  readonly onClose: () => void;
}

/**
 * The size is passed in as finished text and followed by the unit here, so '45' reads '45 MB'.
 */
export function InstallDialog({
  open,
  megabytes,
  onConfirm,
  onClose,
}: QuestionProps & { readonly megabytes: string }) {
  return (
    <Dialog open={open} fullWidth maxWidth="xs" onClose={onClose}>
      <DialogTitle>MCP Server 未安装</DialogTitle>
      <DialogContent sx={{ display: 'grid', gap: '6px' }}>
        <Typography variant="body2">首次使用 MCP 功能需要下载组件</Typography>
        <Typography variant="body2" color="textSecondary">{`组件大小约 ${megabytes} MB`}</Typography>
        <Typography variant="body2">是否立即下载？</Typography>
      </DialogContent>
      <DialogButtons onCancel={onClose} startIcon={<DownloadIcon />} onClick={onConfirm}>
        立即下载
      </DialogButtons>
    </Dialog>
  );
}

export function UninstallDialog({ open, onConfirm, onClose }: QuestionProps) {
  return (
    <Dialog open={open} fullWidth maxWidth="xs" onClose={onClose}>
      <DialogTitle>确认卸载</DialogTitle>
      <DialogContent>
        <DialogContentText>确定要卸载 MCP Server？卸载后需要重新下载才能使用。</DialogContentText>
      </DialogContent>
      <DialogButtons onCancel={onClose} color="error" onClick={onConfirm}>
        确认卸载
      </DialogButtons>
    </Dialog>
  );
}

export function MessageDialog({
  message,
  onClose,
}: {
  /**
   * Line breaks in the text are kept when shown, and long unbroken parts such as paths may wrap.
   */
  readonly message: string;
  readonly onClose: () => void;
}) {
  // Open without a condition: the owner closes the dialog by no longer rendering it, so onClose
  // has to clear whatever made it appear.
  return (
    <Dialog open fullWidth maxWidth="xs" onClose={onClose}>
      <DialogTitle>提示</DialogTitle>
      <DialogContent>
        <DialogContentText sx={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>
          {message}
        </DialogContentText>
      </DialogContent>
      <DialogActions>
        <Button variant="contained" onClick={onClose}>
          确定
        </Button>
      </DialogActions>
    </Dialog>
  );
}
