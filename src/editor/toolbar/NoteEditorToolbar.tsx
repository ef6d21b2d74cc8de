import Box from '@mui/material/Box';
import { useMemo, useRef } from 'react';
import { translate } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { PreviewIcon, RewriteIcon, SplitIcon } from './commandIcons';
import { isTool, type ToolActions } from './Tool';
import { ToolRow } from './ToolRow';
import { keepTextFocus, moveByArrowKeys } from './toolbarFocus';
import { arrangeToolbar, countFitting } from './toolbarOrder';
import { barSx, toolsSx } from './toolbarStyles';
import { useWidth } from './useWidth';

export type SourceViewMode = 'edit' | 'preview' | 'split';

export interface NoteEditorToolbarProps {
  /** Puts a prefix and a suffix around the selection, or around the placeholder. */
  readonly onInsert: ToolActions['insert'];
  /** Gives the current line a prefix, or takes it away. */
  readonly onBlockFormat?: ToolActions['formatBlock'];
  readonly onClearFormat: ToolActions['clearFormat'];
  /** No tool works, but the view can still be changed. */
  readonly disabled?: boolean;
  readonly viewMode?: SourceViewMode;
  readonly onViewModeChange?: (mode: SourceViewMode) => void;
}

const VIEW_MODES = [
  { value: 'edit', label: '编辑模式', icon: RewriteIcon },
  { value: 'preview', label: '预览模式', icon: PreviewIcon },
  { value: 'split', label: '分屏模式', icon: SplitIcon },
] as const;

/** The tools that write into a note, in the order that the user has chosen, on one line. */
export function NoteEditorToolbar({
  onInsert,
  onBlockFormat = (prefix) => onInsert(prefix, '', ''),
  onClearFormat,
  disabled = false,
  viewMode,
  onViewModeChange,
}: NoteEditorToolbarProps) {
  const bar = useRef<HTMLDivElement>(null);
  const width = useWidth(bar);
  const chosenOrder = useStore(({ toolbarOrder }) => toolbarOrder);
  const entries = useMemo(() => arrangeToolbar(chosenOrder, isTool), [chosenOrder]);
  const hasViewSwitch = viewMode !== undefined && onViewModeChange !== undefined;

  return (
    <Box
      ref={bar}
      role="toolbar"
      aria-label="编辑工具栏"
      onMouseDownCapture={keepTextFocus}
      onKeyDown={moveByArrowKeys}
      sx={[toolsSx, barSx]}
    >
      {width !== undefined && (
        <ToolRow
          entries={entries}
          fitting={countFitting(entries, width, hasViewSwitch)}
          disabled={disabled}
          actions={{ insert: onInsert, formatBlock: onBlockFormat, clearFormat: onClearFormat }}
        />
      )}
      {hasViewSwitch && (
        <SegmentedControl
          iconOnly
          size="small"
          ariaLabel={translate('toolbar.view')}
          options={VIEW_MODES}
          value={viewMode}
          onChange={onViewModeChange}
          sx={{ marginLeft: 'auto' }}
        />
      )}
    </Box>
  );
}
