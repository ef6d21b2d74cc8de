import Button, { type ButtonProps } from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';

interface DialogButtonsProps extends ButtonProps {
  readonly onCancel: () => void;
  /** Then neither can be pressed. */
  readonly isBusy?: boolean;
}

/** Below a dialog: "cancel", and the button that confirms, to which all other props go. */
export function DialogButtons({ onCancel, isBusy = false, disabled, ...confirm }: DialogButtonsProps) {
  return (
    <DialogActions>
      <Button disabled={isBusy} onClick={onCancel} sx={{ color: 'text.secondary' }}>
        取消
      </Button>
      <Button variant="contained" disabled={isBusy || disabled} {...confirm} />
    </DialogActions>
  );
}
