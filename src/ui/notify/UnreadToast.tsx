/*
 * Joins all collected notices into a single toast in the corner. It has no time limit and doesn't
 * react to clicks elsewhere; the button calls onClose, and the owner then empties the pile.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Snackbar from '@mui/material/Snackbar';
import { cutText } from '../../../common/cutText';
import { useI18n } from '../../i18n/translate';
import type { Severity } from './notify';
import { CORNER_TOAST } from './toasts';

export interface UnreadNotice {
  readonly severity: Severity;
  readonly message: string;
}

/**
 * Limits the joined text as a whole, not each message, so a long early notice can push later ones
 * out.
 */
const NOTICE_CHARS = 2000;

/** Problems that came while the user typed or was away. All stand there together until they have read them. */
export function UnreadToast({
  notices,
  onClose,
}: {
  readonly notices: readonly UnreadNotice[];
  readonly onClose: () => void;
}) {
  const { t } = useI18n();
  // One error colours the whole toast. Without any it is a warning, even if the notices are only
  // of milder kinds.
  const isError = notices.some(({ severity }) => severity === 'error');
  return (
    <Snackbar
      open
      className={CORNER_TOAST}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      sx={{ WebkitAppRegion: 'no-drag', maxWidth: '420px' }}
    >
      <Alert
        variant="filled"
        severity={isError ? 'error' : 'warning'}
        sx={{ maxHeight: '50vh', whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}
        action={
          <Button
            color="inherit"
            size="small"
            sx={{ fontWeight: 700, whiteSpace: 'nowrap' }}
            onClick={onClose}
          >
            {t('restore.read')}
          </Button>
        }
      >
        {cutText(notices.map(({ message }) => message).join('\n\n'), NOTICE_CHARS)}
      </Alert>
    </Snackbar>
  );
}
