import Box, { type BoxProps } from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import type { Editor } from '@tiptap/core';
import type { MouseEvent, RefObject } from 'react';
import { LAYERS } from '../../theme/layers';
import { floatingPanelSurfaceSx } from '../../ui/floatingPanel/floatingPanelSurfaceSx';
import type { Anchor } from './anchors';
import { type PositionOptions, useFloatingMenuPosition } from './useFloatingMenuPosition';

export interface EditorMenuProps {
  readonly editor: Editor;
  /** What scrolls the text. */
  readonly containerRef: RefObject<HTMLElement | null>;
}

interface FloatingMenuProps
  extends PositionOptions,
    Pick<BoxProps, 'children' | 'role' | 'aria-label' | 'sx' | 'style'> {
  readonly findAnchor: () => Anchor | null;
}

/** A small surface that stands by something in the text. */
export function FloatingMenu(props: FloatingMenuProps) {
  const { findAnchor, containerRef, placement, align, offset, style, ...surface } = props;
  const { menuRef, position } = useFloatingMenuPosition(findAnchor, {
    containerRef,
    placement,
    align,
    offset,
  });
  return (
    <Surface ref={menuRef} style={{ ...style, ...position }} onMouseDownCapture={keepFocus} {...surface} />
  );
}

/** For presses on a menu: the focus and the selection stay in the text. Only a field needs them. */
export function keepFocus(event: MouseEvent): void {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
}

const Surface = styled(Box)(({ theme }) => ({
  ...floatingPanelSurfaceSx(theme),
  position: 'absolute',
  zIndex: LAYERS.textToolbar,
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: 2,
  // Else it would get narrower the further right it stands.
  width: 'max-content',
  padding: 4,
  userSelect: 'none',
  // A selection that the mouse draws in the text goes on beneath.
  ':active ~ &': { pointerEvents: 'none' },
}));
