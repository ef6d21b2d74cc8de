import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { type ReactNode, useEffect, useRef } from 'react';
import { useNoticeRoom } from '../shared/useNoticeRoom';

export interface PanelMessage {
  readonly type: 'success' | 'info' | 'warning' | 'error';
  /** Its line breaks are shown. */
  readonly text: string;
}

interface PanelAlertProps {
  readonly message: PanelMessage | undefined;
  readonly onClose: () => void;
  /** A button under the text. */
  readonly action?: (message: PanelMessage) => ReactNode;
  /** The message also stands where the user is looking, so the page isn't scrolled to it. */
  readonly isRepeated?: boolean;
  /** An action is running that will end with another message. */
  readonly isNextAwaited?: boolean;
}

/** How the last action on a page ended. */
export function PanelAlert({ message, onClose, action, isRepeated, isNextAwaited = false }: PanelAlertProps) {
  const alert = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The button that was pressed may lie a screen further down.
    if (message && !isRepeated) alert.current?.scrollIntoView?.({ block: 'nearest' });
  }, [message, isRepeated]);

  const [shown, leaveRoom] = useNoticeRoom(message, isNextAwaited);
  if (!shown) return null;
  const button = action?.(shown);
  return (
    <Alert
      ref={alert}
      severity={shown.type}
      closeText="关闭"
      onClose={() => {
        leaveRoom();
        onClose();
      }}
      sx={{ scrollMargin: '16px', visibility: message ? undefined : 'hidden' }}
    >
      <Box sx={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>{shown.text}</Box>
      {button && <Box sx={{ marginTop: '8px' }}>{button}</Box>}
    </Alert>
  );
}
