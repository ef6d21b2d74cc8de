import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';

interface DeleteTodoDialogProps {
  readonly open: boolean;
  readonly content: string;
  /**
   * While it is true both buttons are disabled and the dialog has no close handler, so Escape and
   * a click beside it do nothing.
   */
  readonly isDeleting: boolean;
  readonly onConfirm: () => void;
  readonly onClose: () => void;
}

/** Unlike the page's common questions it stays until the todo is gone. */
export function DeleteTodoDialog({ open, content, isDeleting, onConfirm, onClose }: DeleteTodoDialogProps) {
  // The focus starts on the cancelling button, so an Enter pressed at once deletes nothing. Empty
  // `content` is replaced by a general word.
  return (
    <Dialog open={open} fullWidth maxWidth="xs" onClose={isDeleting ? undefined : onClose}>
      <DialogTitle>删除待办？</DialogTitle>
      <DialogContent sx={{ overflowWrap: 'anywhere' }}>“{content || '此待办'}”将被删除。</DialogContent>
      <DialogActions>
        <Button autoFocus disabled={isDeleting} onClick={onClose} sx={{ color: 'text.secondary' }}>
          取消
        </Button>
        <Button variant="contained" disableElevation color="error" disabled={isDeleting} onClick={onConfirm}>
          {isDeleting ? '删除中…' : '删除'}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
