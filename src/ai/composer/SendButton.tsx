/*
 * Draws one button for two actions: loading decides its name, its icon, its colour and whether a
 * click stops or sends.
 */
import IconButton from '@mui/material/IconButton';
import { StopIcon } from '../../icons/assistantIcons';
import { SendIcon } from '../../icons/composerIcons';
import { composerIconButtonSx } from '../../ui/styles/composer';
import { onFirstClick } from '../../utils/dom/onFirstClick';

interface SendButtonProps {
  readonly label: string;
  readonly loading: boolean;
  /**
   * Counts only for sending. While loading the button stays enabled even with an empty draft, or
   * the reply could not be stopped.
   */
  readonly isReady: boolean;
  readonly onSend: () => void;
  readonly onStop: () => void;
}

/** While a reply grows it stops that. */
export function SendButton({ label, loading, isReady, onSend, onStop }: SendButtonProps) {
  const name = loading ? '停止生成' : label;
  return (
    <IconButton
      aria-label={name}
      title={name}
      disabled={!loading && !isReady}
      onClick={onFirstClick(() => (loading ? onStop() : onSend()))}
      sx={(theme) => composerIconButtonSx(theme, { active: isReady, danger: loading })}
    >
      {loading ? <StopIcon fontSize="small" /> : <SendIcon fontSize="small" />}
    </IconButton>
  );
}
