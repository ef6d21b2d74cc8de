/*
 * Draws the toolbar of the block mode from its props alone and keeps no state. Copying,
 * duplicating and deleting hand the chosen ranges to the block functions and then call `onExit`.
 * Selecting all and clearing only call back, so the owner of the choice changes it and renders the
 * bar again with new counts.
 */
import Box from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import type { Editor, Range } from '@tiptap/core';
import { LAYERS } from '../../theme/layers';
import { floatingPanelSurfaceSx } from '../../ui/floatingPanel/floatingPanelSurfaceSx';
import { notifyError } from '../../ui/notify/notify';
import { keepFocus } from '../menus/FloatingMenu';
import { BlockBarButton } from '../menus/menuRows';
import { copyBlocks, deleteBlocks, duplicateBlocks } from './chosenBlocks';

interface BlockBarProps {
  readonly editor: Editor;
  /**
   * Positions in the document as it is now. After an edit they have to be read anew, since the
   * block functions act on just these ranges.
   */
  readonly chosen: readonly Range[];
  readonly total: number;
  readonly onSelectAll: () => void;
  readonly onClear: () => void;
  readonly onExit: () => void;
}

/** Counts the chosen blocks and acts on them. */
export function BlockBar({ editor, chosen, total, onSelectAll, onClear, onExit }: BlockBarProps) {
  const disabled = chosen.length === 0;
  // The mode ends only once the copy has succeeded. A failure shows a message and leaves the
  // choice as it was, so that the user can try again.
  const copy = () => copyBlocks(editor, chosen).then(onExit, () => notifyError('复制失败'));
  // Builds a click handler for a function that edits at once. The edit comes before `onExit`,
  // which also clears the choice.
  const change = (act: typeof deleteBlocks) => () => {
    act(editor, chosen);
    onExit();
  };
  return (
    <Bar role="toolbar" aria-label="块多选" onMouseDown={keepFocus}>
      <Box sx={{ flex: 'auto', paddingInline: '8px', fontSize: '13px', color: 'text.secondary' }}>
        {`已选 ${chosen.length} / ${total} 块`}
      </Box>
      <BlockBarButton disabled={total === 0} onClick={onSelectAll}>
        全选
      </BlockBarButton>
      <BlockBarButton disabled={disabled} onClick={onClear}>
        取消
      </BlockBarButton>
      <BlockBarButton disabled={disabled} onClick={copy}>
        复制
      </BlockBarButton>
      <BlockBarButton disabled={disabled} onClick={change(duplicateBlocks)}>
        复制一份
      </BlockBarButton>
      <BlockBarButton disabled={disabled} danger onClick={change(deleteBlocks)}>
        删除
      </BlockBarButton>
      <BlockBarButton onClick={onExit}>退出</BlockBarButton>
    </Bar>
  );
}

/** It stays at the top while the text scrolls, and has room of its own there, so that it never hides the first block. */
const Bar = styled('div')(({ theme }) => ({
  ...floatingPanelSurfaceSx(theme),
  position: 'sticky',
  top: 8,
  order: -1,
  zIndex: LAYERS.blockBar,
  display: 'flex',
  flex: 'none',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: 2,
  minWidth: 240,
  margin: '8px 16px 0',
  padding: 4,
  userSelect: 'none',
}));
