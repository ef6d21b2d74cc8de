import Button, { type ButtonProps } from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';

/** The small button of a row or a card. While its work runs it spins, and can't be pressed. */
export function ActionButton({
  busy,
  disabled,
  startIcon,
  ...button
}: ButtonProps & { readonly busy?: boolean }) {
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
