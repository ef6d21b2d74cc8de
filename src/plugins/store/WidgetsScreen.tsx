/*
 * Fills the store's layout with the widget market and two buttons, one for creation by AI and one
 * for import from a file. It keeps no state, and the panel gets no props: the search text goes
 * from the layout to the shared store.
 */
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { FileIcon } from '../../icons/composerIcons';
import { askAiToCreateWidget } from '../../store/widgets/askAi';
import type { ToastActions } from '../../ui/notify/useSnackbar';
import { importWidgetFile } from '../../widgets/market/marketActions';
import { WidgetMarketPanel } from '../../widgets/market/WidgetMarketPanel';
import { StoreLayout } from './StoreLayout';

/** The store while it shows widgets. */
export function WidgetsScreen({ toast }: { readonly toast: ToastActions }) {
  // The icon button has no text of its own; the tooltip's title also gives it its accessible name.
  const buttons = (
    <>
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
    </>
  );
  return (
    <StoreLayout searchLabel="搜索组件" buttons={buttons}>
      <WidgetMarketPanel />
    </StoreLayout>
  );
}
