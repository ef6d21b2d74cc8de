import Alert from '@mui/material/Alert';
import Snackbar from '@mui/material/Snackbar';
import { useStore } from 'zustand';
import { useSettingsPage } from '../shared/useSettingsPage';

/** At the bottom: the program's own notices stand at the top, and a failed save shows both. */
export function SettingsNotice() {
  const { state, closeSnackbar } = useSettingsPage();
  const { open, message, severity, count, stays } = useStore(state, ({ notice }) => notice);
  return (
    <Snackbar
      key={count}
      open={open}
      autoHideDuration={stays ? null : 3000}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
      onClose={(_event, reason) => reason !== 'clickaway' && closeSnackbar()}
      // The kit would leave a long text half the page's width.
      sx={{ position: 'absolute', width: 'max-content', maxWidth: 'calc(100% - 48px)' }}
    >
      <Alert
        variant="filled"
        severity={severity}
        closeText="关闭"
        onClose={closeSnackbar}
        sx={{ '& .MuiAlert-message': { maxHeight: '50vh' } }}
      >
        {message}
      </Alert>
    </Snackbar>
  );
}
