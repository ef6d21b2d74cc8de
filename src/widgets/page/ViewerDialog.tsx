import Button from '@mui/material/Button';
import Dialog, { type DialogProps } from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import type { ReactNode } from 'react';

export interface Closable {
  readonly open: boolean;
  readonly onClose: () => void;
}

interface ViewerDialogProps extends Closable, Pick<DialogProps, 'maxWidth'> {
  readonly title: string;
  /** They exist only while it is open, so they read afresh each time. */
  readonly children: ReactNode;
}

/** A dialog that has nothing to confirm. */
export function ViewerDialog({ title, children, ...dialog }: ViewerDialogProps) {
  return (
    <Dialog {...dialog} fullWidth>
      <DialogTitle>{title}</DialogTitle>
      <DialogContent>{children}</DialogContent>
      <DialogActions>
        <Button onClick={dialog.onClose}>关闭</Button>
      </DialogActions>
    </Dialog>
  );
}
