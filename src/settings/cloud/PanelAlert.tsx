import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { type ReactNode, useEffect, useRef } from 'react';

export interface PanelMessage {
  readonly type: 'success' | 'info' | 'warning' | 'error';
  /** Its line breaks are shown. */
  readonly text: string;
}

interface PanelAlertProps {
  readonly message: PanelMessage | undefined;
  readonly onClose: () => void;
  /** A button under the text. */
  readonly action?: ReactNode;
  /** The message also stands where the user is looking, so the page isn't scrolled to it. */
  readonly isRepeated?: boolean;
}

/** How the last action on a page ended. */
export function PanelAlert({ message, onClose, action, isRepeated }: PanelAlertProps) {
  const alert = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The button that was pressed may lie a screen further down.
    if (message && !isRepeated) alert.current?.scrollIntoView?.({ block: 'nearest' });
  }, [message, isRepeated]);

  if (!message) return null;
  return (
    <Alert
      ref={alert}
      severity={message.type}
      closeText="关闭"
      onClose={onClose}
      sx={{ scrollMargin: '16px' }}
    >
      <Box sx={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>{message.text}</Box>
      {action && <Box sx={{ marginTop: '8px' }}>{action}</Box>}
    </Alert>
  );
}
