/*
 * Places children at their own coordinates and refuses a layout that sticks out to the right or
 * overlaps, with an error that says which child to change. Each child is measured in the room
 * between its `x` and the right edge. The height isn't limited: the canvas grows to its lowest
 * child.
 */
import { type Box, boxOverlap } from '../../connectors/boxes';
import { measureCanvasNode, placeCanvasNode } from '../../layout/dispatch';
import { cornerRadius, drawPlate } from '../../layout/shapes';
import { largest } from '../../lists';
import type { CanvasNode, Primitive } from '../../tree/types';

const DEFAULT_WIDTH = 1000;
/** By how many pixels children may stick out or overlap. */
const TOLERANCE = 2;

/** Children stand where their own `x` and `y` say. */
export const freeCanvas: Primitive = ({ props, children }, offered) => {
  const wanted = props.number('w');
  const w = offered ?? wanted ?? DEFAULT_WIDTH;
  // Coordinates are often written for the wanted width, so the errors mention it when the outer
  // layout gave less.
  const note =
    wanted !== undefined && w < wanted ? `（写的 w=${wanted}，但外层只给了 ${Math.round(w)}）` : '';
  const placed = children.map((child, index) => {
    const subject = `canvas 实际宽 ${Math.round(w)}${note}，第 ${index + 1} 个子节点 ${child.type}`;
    return { child, ...measureChild(child, w, subject) };
  });
  if (!props.isSet('allowOverlap')) refuseOverlaps(placed);

  return {
    w,
    h: largest(
      placed.map(({ y, h }) => y + h),
      props.number('h'),
    ),
    place: (frame) => [
      props.isSet('bg') ? drawPlate(frame, props.text('bg'), cornerRadius(props, 24)) : undefined,
      ...placed.flatMap(({ child, x, y }) => placeCanvasNode(child, frame.x + x, frame.y + y)),
    ],
  };
};

function measureChild(child: CanvasNode, width: number, subject: string): Box {
  const x = child.props.number('x') ?? 0;
  const wanted = child.props.number('w');
  const room = width - x;
  if (room <= 0) throw new Error(`${subject} 的 x=${x} 已在画布外；请按这个宽度重排坐标`);
  if (wanted !== undefined && wanted > room + TOLERANCE) {
    throw new Error(
      `${subject} 写了 w=${wanted}，但从 x=${x} 起只剩 ${Math.round(room)}；请减小 x 或 w，或加大 canvas 的 w`,
    );
  }
  // A wanted width that is over by no more than the tolerance is cut to the room.
  const { w, h } = measureCanvasNode(child, Math.min(wanted ?? room, room));
  // A child can come out wider than it was offered, so the measured width is checked as well.
  if (w > room + TOLERANCE) {
    throw new Error(`${subject} 从 x=${x} 起宽 ${Math.round(w)}，右边超出；请减小 x 或 w`);
  }
  return { x, y: child.props.number('y') ?? 0, w, h };
}

function refuseOverlaps(boxes: readonly Box[]): void {
  for (const [first, box] of boxes.entries()) {
    // Looking only at later children compares each pair once and never a child with itself. The
    // first pair found is the one reported.
    const second = boxes.findIndex((other, index) => index > first && overlaps(box, other));
    if (second === -1) continue;
    throw new Error(
      `自由布局第 ${first + 1} 和 ${second + 1} 个元素重叠，请增大间距；有意叠放需设置 allowOverlap:true`,
    );
  }
}

function overlaps(one: Box, other: Box): boolean {
  const { x, y } = boxOverlap(one, other);
  // Children that share only a column or a row don't overlap, so both directions must exceed the
  // tolerance.
  return x > TOLERANCE && y > TOLERANCE;
}
