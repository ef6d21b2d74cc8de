/*
 * Shows the widget or the plugin screen, depending on the `type` filter in the shared store, and
 * holds the one snackbar for both. Each screen gets `toast` to report through, and a plugin's
 * request to open a note is announced in the same bar.
 */
import Alert from '@mui/material/Alert';
import Snackbar from '@mui/material/Snackbar';
import { useEffect } from 'react';
import { onPluginUiRequest } from '../api/plugins';
import { useStore } from '../store/useStore';
import { useSnackbar } from '../ui/notify/useSnackbar';
import { PluginsScreen } from './store/PluginsScreen';
import { WidgetsScreen } from './store/WidgetsScreen';

/** The screen on which plugins and widgets are found, added and managed. */
export function PluginStore() {
  const type = useStore((state) => state.pluginStoreFilters.type);
  const toast = useSnackbar();
  const { snackbar, showInfo, closeSnackbar } = toast;

  // Returns what `onPluginUiRequest` gives back, for React to clean up with. A request without a
  // `noteId` shows nothing.
  useEffect(
    () => onPluginUiRequest(({ noteId }) => noteId && showInfo(`插件请求打开笔记 ${noteId}`)),
    [showInfo],
  );

  return (
    <>
      {type === 'widget' ? <WidgetsScreen toast={toast} /> : <PluginsScreen toast={toast} />}
      <Snackbar
        key={snackbar.message}
        open={snackbar.open}
        autoHideDuration={3000}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
        onClose={closeSnackbar}
      >
        <Alert variant="filled" severity={snackbar.severity} onClose={closeSnackbar}>
          {snackbar.message}
        </Alert>
      </Snackbar>
    </>
  );
}
