/*
 * Draws the top bar: the file's name and state on the left, the controls on the right, and the
 * window's own buttons where the system draws no frame. Each part picks its own values from the
 * editing store, and clicks call the editing object or the callbacks handed in. The bar doubles as
 * the handle for dragging the window, which the controls have to be exempted from.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Tooltip from '@mui/material/Tooltip';
import { useStore } from 'zustand';
import { CheckIcon } from '../../icons/actionIcons';
import { CopyIcon, MoreIcon } from '../../icons/listIcons';
import { WindowButtons } from '../../shell/titleBar/WindowButtons';
import { isMac } from '../../store/main/isMac';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { TOP_CENTRE } from '../../ui/notify/toasts';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { type FileMode, isDirty } from './fileState';
import { displayName, explainReadOnly } from './labels';

interface Part {
  readonly editing: ExternalFileEditing;
}

/**
 * The callback onMore receives the clicked button, since the menu is anchored to that element.
 */
interface FileTitleBarProps extends Part {
  readonly isCopied: boolean;
  readonly onCopyAll: () => void;
  readonly onMore: (button: Element) => void;
}

/**
 * Laid over the bar's own padding of 16px left and 12px right, replacing one side only: 84px and
 * 12px on a Mac, 16px and 146px elsewhere. With a system frame neither applies.
 */
const ROOM_FOR_BUTTONS = isMac ? { paddingLeft: '84px' } : { paddingRight: '146px' };

export function FileTitleBar({ editing, isCopied, onCopyAll, onMore }: FileTitleBarProps) {
  const file = useStore(editing.store, (state) => state.file);
  const mode = useStore(editing.store, (state) => state.mode);
  // Read from the root element at each render and not subscribed to, so a change there alone does
  // not redraw the bar.
  const hasSystemFrame = document.documentElement.dataset.frame === 'system';

  // Before a file is loaded its format is undefined, so the copy button is shown but disabled; it
  // goes away once a whiteboard arrives. The mode switch follows the store and not the click:
  // going to 预览 waits for the preview to be refreshed first, and until then 编辑 stays chosen.
  return (
    <Box component="header" sx={[barSx, !hasSystemFrame && ROOM_FOR_BUTTONS]}>
      <FileName editing={editing} />
      <Box sx={controlsSx}>
        {mode === 'edit' && <SaveButton editing={editing} />}
        {file?.format !== 'whiteboard' && (
          <CompactIconButton title={isCopied ? '已复制' : '复制全文'} disabled={!file} onClick={onCopyAll}>
            {isCopied ? <CheckIcon /> : <CopyIcon />}
          </CompactIconButton>
        )}
        <Tooltip title={explainReadOnly(file)} describeChild>
          <SegmentedControl<FileMode>
            size="small"
            ariaLabel="查看方式"
            value={mode}
            onChange={(chosen) => void editing.setMode(chosen)}
            options={[
              { value: 'preview', label: '预览', disabled: !file },
              { value: 'edit', label: '编辑', disabled: !file?.writable },
            ]}
          />
        </Tooltip>
        <CompactIconButton title="更多" onClick={({ currentTarget }) => onMore(currentTarget)}>
          <MoreIcon />
        </CompactIconButton>
      </Box>
      {!hasSystemFrame && <WindowButtons side={isMac ? 'left' : 'right'} />}
    </Box>
  );
}

function FileName({ editing }: Part) {
  const file = useStore(editing.store, (state) => state.file);
  // Asked here apart from the save button, because that one is gone in preview while unsaved edits
  // can remain; the dot still tells of them.
  const hasEdits = useStore(editing.store, isDirty);
  return (
    <Box sx={{ flex: 1, minWidth: 0, display: 'flex', alignItems: 'center', gap: '8px', overflow: 'hidden' }}>
      <Tooltip title={editing.path} describeChild>
        <Box sx={nameSx}>{displayName(editing.path, file)}</Box>
      </Tooltip>
      {hasEdits && (
        <Tooltip title="有未保存的修改">
          <Box role="img" sx={dotSx} />
        </Tooltip>
      )}
      {file && !file.writable && (
        <Box sx={{ flex: 'none', fontSize: '12px', color: 'text.secondary' }}>
          {file.format === 'document' ? '仅预览' : '只读'}
        </Box>
      )}
    </Box>
  );
}

/**
 * The answer of the save is ignored, since the writer reports failures itself: a conflict through
 * the store, an error through a notification. Edits typed during a save keep the label at 保存, but
 * the button stays disabled until the writer is done, and the writer takes them along in its next
 * pass.
 */
function SaveButton({ editing }: Part) {
  const hasEdits = useStore(editing.store, isDirty);
  const isSaving = useStore(editing.store, (state) => state.isSaving);
  return (
    <Button
      size="small"
      disableElevation
      variant={hasEdits ? 'contained' : 'text'}
      disabled={!hasEdits || isSaving}
      startIcon={isSaving && <CircularProgress size={12} color="inherit" />}
      onClick={() => void editing.saveExternalFile()}
      sx={{ height: '28px', minWidth: 0, minHeight: 0, whiteSpace: 'nowrap' }}
    >
      {hasEdits ? '保存' : '已保存'}
    </Button>
  );
}

/**
 * The anchor name lets other elements be placed relative to this bar through CSS anchor
 * positioning.
 */
const barSx = {
  anchorName: TOP_CENTRE,
  position: 'relative',
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  height: '46px',
  paddingLeft: '16px',
  paddingRight: '12px',
  borderBottom: 1,
  borderColor: 'divider',
  userSelect: 'none',
  WebkitAppRegion: 'drag',
} as const;

/**
 * Without no-drag, a press on these controls would be taken as dragging the window and the clicks
 * would be lost.
 */
const controlsSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  WebkitAppRegion: 'no-drag',
} as const;

const nameSx = {
  fontSize: '13.5px',
  fontWeight: 600,
  ...ellipsisSx,
} as const;

const dotSx = {
  flex: 'none',
  width: '7px',
  height: '7px',
  borderRadius: '50%',
  bgcolor: 'primary.main',
} as const;
