/*
 * Draws a round grip that moves the window by script. A press notes where pointer and window stand
 * on the screen, each move passes the new pointer place to a `WindowDrag`, and the loss of the
 * pointer capture ends it. All places are in screen coordinates, because the window moves along
 * with the pointer and places within it would hardly change.
 */
import Tooltip from '@mui/material/Tooltip';
import { type PointerEvent, useState } from 'react';
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle } from '../../icons/shapes';
import { CardButton } from './CardButton';
import { WindowDrag } from './WindowDrag';

const GripIcon = createAppIcon(
  'GripIcon',
  glyph([6, 12, 18].flatMap((y) => [circle(9, y, 1.8), circle(15, y, 1.8)])),
);

/** Moves the card's window while it is held. */
export function DesktopDragHandle({ iconSize }: { readonly iconSize?: number }) {
  const [drag, setDrag] = useState<WindowDrag>();
  const start = (event: PointerEvent) => {
    if (event.button !== 0) return;
    event.stopPropagation();
    event.currentTarget.setPointerCapture(event.pointerId);
    // Later places are counted from this pair: a press at x 500 with the window at 300 puts the
    // window at 320 once the pointer reaches 520.
    const places = { pointer: onScreen(event), window: { x: window.screenX, y: window.screenY } };
    setDrag(new WindowDrag(places, (x, y) => appBridge.window.setPosition(x, y)));
  };
  const end = () => {
    // Drops a place that still waits; a move already requested runs to its end.
    drag?.end();
    setDrag(undefined);
  };

  return (
    <Tooltip title={drag ? '' : '按住拖动'}>
      <CardButton
        icon={GripIcon}
        iconSize={iconSize}
        aria-label="拖动卡片"
        onPointerDown={start}
        onPointerMove={(event) => drag?.follow(onScreen(event))}
        onLostPointerCapture={end}
        onClick={(event) => event.stopPropagation()}
        sx={{ borderRadius: '50%', cursor: drag ? 'grabbing' : 'grab', touchAction: 'none' }}
      />
    </Tooltip>
  );
}

function onScreen({ screenX, screenY }: PointerEvent) {
  return { x: screenX, y: screenY };
}
