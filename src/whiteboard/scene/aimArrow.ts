import type { ExcalidrawElement, ExcalidrawLinearElement } from '@excalidraw/excalidraw/element/types';

type Spot = readonly [x: number, y: number];
type Binding = ExcalidrawLinearElement['startBinding'];

/** Between an arrow and its shape, where it isn't known. */
const GAP = 5;

/** The bindings of an arrow one of whose shapes has another height now: it keeps its line, and only ends where that meets the shape. */
export function aimArrow(arrow: ExcalidrawLinearElement, elements: ReadonlyMap<string, ExcalidrawElement>) {
  const aim = (binding: Binding, [end, next]: readonly Spot[]) => {
    const shape = elements.get(binding?.elementId ?? '');
    if (!binding || !shape || !end || !next || arrow.angle !== 0) return binding;
    const place = ([x, y]: Spot) => placeIn(shape, [arrow.x + x, arrow.y + y]);
    const spot = place(end);
    const isNear = isWithin(shape, spot, 2 * (binding.gap || GAP));
    if (!('fixedPoint' in binding)) {
      const focus = findFocus(shape, place(next), isNear ? spot : followSide(shape, spot));
      // Its line misses a shape that has shrunk, and the component would take the arrow off that.
      return Math.abs(focus) < 0.95 ? { ...binding, focus } : binding;
    }
    // With corners of its own, an arrow needs no line. One that is covered or far off keeps its share of the side.
    if (!isNear || isWithin(shape, spot, 0)) return binding;
    return { ...binding, fixedPoint: [spot[0] / shape.width + 0.5, spot[1] / shape.height + 0.5] };
  };
  const { startBinding, endBinding, points } = arrow;
  return { startBinding: aim(startBinding, points), endBinding: aim(endBinding, points.toReversed()) };
}

/** From the middle of a shape, as if that weren't turned. */
function placeIn({ x, y, width, height, angle }: ExcalidrawElement, spot: Spot): Spot {
  const [right, down] = [spot[0] - x - width / 2, spot[1] - y - height / 2];
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return [right * cos + down * sin, down * cos - right * sin];
}

/** An outline is where the shares of width and height, to this power, make 1 together. */
function findPower({ type }: ExcalidrawElement): number {
  if (type === 'diamond') return 1;
  return type === 'ellipse' ? 2 : Number.POSITIVE_INFINITY;
}

function isWithin(shape: ExcalidrawElement, [x, y]: Spot, margin: number): boolean {
  const power = findPower(shape);
  const [across, down] = [
    Math.abs(x) / (shape.width / 2 + margin),
    Math.abs(y) / (shape.height / 2 + margin),
  ];
  return across ** power + down ** power <= 1;
}

/** The side of a grown ellipse or diamond goes away from an arrow. All that began at one point find it again at the same height. */
function followSide(shape: ExcalidrawElement, [x, y]: Spot): Spot {
  const power = findPower(shape);
  const down = Math.min(Math.abs(y) / (shape.height / 2), 0.95);
  const across = (shape.width / 2) * (1 - down ** power) ** (1 / power);
  return [Math.sign(x) * Math.min(Math.abs(x), across), (Math.sign(y) * down * shape.height) / 2];
}

/** How far from its middle a line passes a shape, as the component measures it: 1 or -1 is at a corner. */
function findFocus({ type, width, height }: ExcalidrawElement, [x, y]: Spot, to: Spot): number {
  const [right, down] = [to[0] - x, to[1] - y];
  const sides = [Math.abs(down * width) / 2, Math.abs(right * height) / 2] as const;
  const corner = type === 'diamond' ? Math.max(...sides) : sides[0] + sides[1];
  // The component takes the wrong corner for a line that is exactly parallel to a side.
  return ((x * down - y * right) / corner || 0) * 1.000001;
}
