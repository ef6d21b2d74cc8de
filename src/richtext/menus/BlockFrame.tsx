import Box from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { shallow } from 'zustand/shallow';
import { glassSx } from '../../theme/glass';
import { LAYERS } from '../../theme/layers';
import type { FrameBox } from './anchors';
import { type EditorMenuProps, keepFocus } from './FloatingMenu';

interface FrameStyle extends FrameBox {
  readonly '--seen-height': string;
}

interface BlockFrameProps extends EditorMenuProps {
  readonly findBox: () => FrameBox | undefined;
  readonly children: ReactNode;
}

/**
 * Holds a bar where a block leaves room for it. Other than a menu that floats, it lies over no words that one may want to click,
 * and scrolls with them by itself.
 */
export function BlockFrame({ editor, containerRef, findBox, children }: BlockFrameProps) {
  const [box, setBox] = useState<FrameStyle>();
  const measure = useEffectEvent(() => {
    const container = containerRef.current;
    const found = findBox();
    if (!container || !found) return;
    const { top, left } = container.getBoundingClientRect();
    const next = {
      ...found,
      '--seen-height': `${container.clientHeight}px`,
      top: found.top - top + container.scrollTop,
      left: found.left - left + container.scrollLeft,
    };
    if (!shallow(next, box)) setBox(next);
  });
  useLayoutEffect(() => measure());
  useEffect(() => {
    // A picture above comes late, or a panel opens beside the text.
    const sizes = new ResizeObserver(measure);
    sizes.observe(editor.view.dom);
    return () => sizes.disconnect();
  }, [editor]);
  return (
    box && (
      <Box sx={frameSx} style={box} onMouseDownCapture={keepFocus}>
        {children}
      </Box>
    )
  );
}

const frameSx = {
  position: 'absolute',
  zIndex: LAYERS.textToolbar,
  pointerEvents: 'none',
  userSelect: 'none',
} as const;

export const BlockFrameBar = styled('div')(({ theme }) => ({
  ...glassSx(theme, 'card', { radius: 'sm', shadow: 'none' }),
  display: 'flex',
  pointerEvents: 'auto',
}));
