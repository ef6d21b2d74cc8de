import Button, { type ButtonProps } from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';

/** A small outlined button that spins, and can't be pressed, while its work runs. */
export function BusyButton({
  busy,
  disabled,
  startIcon,
  ...button
}: ButtonProps & { readonly busy: boolean }) {
  return (
    <Button
      size="small"
      variant="outlined"
      {...button}
      disabled={busy || disabled}
      startIcon={busy ? <CircularProgress aria-hidden size={14} color="inherit" /> : startIcon}
    />
  );
}
