/*
 * Shows the last sync failure as an alert with a title, advice and a retry button, and the raw
 * error text below. The wording comes from syncErrorAdvice, which picks it by error category and
 * server address.
 */
import Alert from '@mui/material/Alert';
import AlertTitle from '@mui/material/AlertTitle';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import type { SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { DEFAULT_WEBDAV_URL } from '../webDavProvider';
import { syncErrorAdvice } from './syncErrorAdvice';

interface SyncErrorDetailProps {
  readonly syncStatus: SyncServiceStatus;
  readonly onRetry: () => void;
}

/** What the user can do about the last failure. It shows also while sync is paused. */
export function SyncErrorDetail({ syncStatus, onRetry }: SyncErrorDetailProps) {
  const { lastError, lastErrorCategory, config } = syncStatus;
  // Depends on the error alone and not on `enabled`, which is why a paused account still shows it.
  if (!lastError) return null;
  // An empty address counts as the default one and so gets the preset provider's advice.
  const { title, advice } = syncErrorAdvice(lastErrorCategory, config.baseUrl || DEFAULT_WEBDAV_URL);
  return (
    <Alert
      severity="error"
      action={
        <Button size="small" color="inherit" onClick={() => onRetry()} sx={{ whiteSpace: 'nowrap' }}>
          重试同步
        </Button>
      }
    >
      <AlertTitle sx={{ fontSize: '14px', fontWeight: 600 }}>{title}</AlertTitle>
      {advice}
      <Typography component="p" variant="caption" sx={{ marginTop: '4px', overflowWrap: 'anywhere' }}>
        详情：{lastError}
      </Typography>
    </Alert>
  );
}
