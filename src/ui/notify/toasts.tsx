import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Snackbar, { type SnackbarProps } from '@mui/material/Snackbar';
import { useState } from 'react';
import { cutText } from '../../../common/cutText';
import { CloseIcon } from '../../icons/controlIcons';
import type { NotifyAction, Severity } from './notify';
import type { SnackbarState } from './useSnackbar';

const PLACE = {
  anchorOrigin: { vertical: 'top', horizontal: 'center' },
  autoHideDuration: 6000,
  sx: { WebkitAppRegion: 'no-drag' },
} as const satisfies SnackbarProps;

/** The anchor of what stands at the top centre of the window. Notices appear below it, as one goes on using it. */
export const TOP_CENTRE = '--top-centre';
/** A notice with a button stands above one without. */
const BUTTON_NOTICE = '--notice-with-button';
const TOP = `anchor(${TOP_CENTRE} bottom, 16px)`;

/** A notice can tell of what a stranger has written. */
const NOTICE_CHARS = 1000;

/** The class of a notice in the lower right corner. */
export const CORNER_TOAST = 'corner-toast';

interface PlainToastProps {
  readonly toast: SnackbarState;
  readonly onClose: () => void;
}

export function PlainToast({ toast, onClose }: PlainToastProps) {
  const { open, message, severity, stay } = toast;
  return (
    // A new text is a new toast: it stays for its full time.
    <Snackbar
      key={`${severity} ${message}`}
      {...PLACE}
      className={stay?.place === 'corner' ? CORNER_TOAST : undefined}
      sx={[PLACE.sx, !stay && belowButtonNoticeSx]}
      anchorOrigin={{
        vertical: stay ? 'bottom' : 'top',
        horizontal: stay?.place === 'corner' ? 'right' : 'center',
      }}
      autoHideDuration={stay?.ms ?? PLACE.autoHideDuration}
      open={open}
      onClose={onClose}
    >
      <Alert variant="filled" severity={severity} closeText="关闭" onClose={onClose}>
        {cutText(message, NOTICE_CHARS)}
      </Alert>
    </Snackbar>
  );
}

const belowButtonNoticeSx = {
  '&&': { top: `calc(anchor(${BUTTON_NOTICE} bottom, ${TOP}) + 8px)`, transition: 'top 0.2s' },
} as const;

/** For something that lasts: it stands there as long as that does, and in the title bar, where it covers nothing. */
export function StateToast({ isShown, message }: { readonly isShown: boolean; readonly message: string }) {
  return (
    <Snackbar
      {...PLACE}
      autoHideDuration={null}
      open={isShown}
      sx={{
        // In the smallest windows it is as wide as the title bar.
        '&&': { top: '3px', '@media (max-width: 400px)': { top: 'auto', bottom: '3px' } },
        pointerEvents: 'none',
      }}
    >
      <Alert
        variant="filled"
        severity="info"
        icon={false}
        sx={{
          padding: '0 12px',
          fontSize: '12px',
          whiteSpace: 'nowrap',
          '& .MuiAlert-message': { padding: '4px 0' },
        }}
      >
        {message}
      </Alert>
    </Snackbar>
  );
}

export interface ActionToastState {
  readonly action: NotifyAction;
  readonly message: string;
  readonly severity: Severity;
  readonly arrivedAt: number;
}

interface ActionToastProps {
  readonly toast: ActionToastState;
  /** Called when it has faded out. */
  readonly onClosed: () => void;
}

export function ActionToast({ toast: { action, message, severity }, onClosed }: ActionToastProps) {
  const [open, setOpen] = useState(true);
  const close = () => setOpen(false);
  return (
    <Snackbar
      {...PLACE}
      sx={{ ...PLACE.sx, anchorName: BUTTON_NOTICE, '&&': { top: `calc(${TOP} + 8px)` } }}
      open={open}
      // People go on working before they think of the action, so a click elsewhere leaves it there.
      onClose={(_event, reason) => reason !== 'clickaway' && close()}
      slotProps={{ transition: { onExited: onClosed } }}
    >
      <Alert
        variant="filled"
        severity={severity}
        action={
          <>
            <Button
              color="inherit"
              size="small"
              sx={{ fontWeight: 700, whiteSpace: 'nowrap' }}
              onClick={() => {
                action.onClick();
                close();
              }}
            >
              {action.label}
            </Button>
            <IconButton color="inherit" size="small" aria-label="关闭" onClick={close}>
              <CloseIcon fontSize="inherit" />
            </IconButton>
          </>
        }
      >
        {cutText(message, NOTICE_CHARS)}
      </Alert>
    </Snackbar>
  );
}
