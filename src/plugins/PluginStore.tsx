import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Snackbar from '@mui/material/Snackbar';
import Tooltip from '@mui/material/Tooltip';
import { useLayoutEffect } from 'react';
import { ZezarSparkleIcon } from '../icons/appIcons';
import { FileIcon } from '../icons/composerIcons';
import { useStore } from '../store/useStore';
import { askAiToCreateWidget } from '../store/widgets/askAi';
import { useSnackbar } from '../ui/notify/useSnackbar';
import { SearchField } from '../ui/SearchField';
import { thinScrollbarSx } from '../ui/styles/scrollbars';
import { importWidgetFile } from '../widgets/market/marketActions';
import { WidgetMarketPanel } from '../widgets/market/WidgetMarketPanel';

/** The screen on which widgets are found, added and managed. */
export function PluginStore() {
  const { type, search } = useStore((state) => state.pluginStoreFilters);
  const { setPluginStoreSearch, setPluginStoreType } = useStore.getState();
  const toast = useSnackbar();
  const { open, severity, message } = toast.snackbar;

  // Widgets are all that the store offers, whichever way led here.
  useLayoutEffect(() => {
    if (type !== 'widget') setPluginStoreType('widget');
  }, [type, setPluginStoreType]);

  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', gap: '16px', height: '100%' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <SearchField label="搜索组件" value={search} onChange={setPluginStoreSearch} />
        <Button
          variant="contained"
          startIcon={<ZezarSparkleIcon />}
          onClick={askAiToCreateWidget}
          sx={{ flex: 'none' }}
        >
          AI 生成
        </Button>
        <Tooltip title="从文件导入组件">
          <IconButton onClick={() => importWidgetFile(toast)}>
            <FileIcon fontSize="small" />
          </IconButton>
        </Tooltip>
      </Box>
      <Box sx={{ ...thinScrollbarSx, flex: 1, minHeight: 0 }}>
        <WidgetMarketPanel />
      </Box>
      <Snackbar
        key={message}
        open={open}
        autoHideDuration={3000}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
        onClose={toast.closeSnackbar}
      >
        <Alert variant="filled" severity={severity} onClose={toast.closeSnackbar}>
          {message}
        </Alert>
      </Snackbar>
    </Box>
  );
}
