export interface Point {
  readonly x: number;
  readonly y: number;
}

/** How the image lies on the screen: its size, and its shift in pixels. */
export interface ImageView {
  readonly zoom: number;
  readonly offset: Point;
  readonly dragging: boolean;
  /** The largest zoom, at which a long screenshot has at least its own size. */
  readonly most: number;
}

export const WHOLE_IMAGE: ImageView = { zoom: 1, offset: { x: 0, y: 0 }, dragging: false, most: 3 };

export function clampZoom(zoom: number, most = WHOLE_IMAGE.most): number {
  return Math.min(most, Math.max(0.5, Math.round(zoom * 100) / 100));
}

/** Only an image that is larger than life can be moved: any other returns to the centre. */
export function zoomTo(view: ImageView, zoom: number, offset: Point = view.offset): ImageView {
  const next = clampZoom(zoom, view.most);
  return next > 1 ? { ...view, zoom: next, offset } : { ...WHOLE_IMAGE, most: view.most, zoom: next };
}

export function readLargestZoom({ naturalWidth, offsetWidth }: HTMLImageElement): number {
  return Math.max(WHOLE_IMAGE.most, naturalWidth / (offsetWidth || naturalWidth || 1));
}

type Touches = ArrayLike<{ readonly clientX: number; readonly clientY: number }>;

export function touchDistance(touches: Touches): number {
  const [first, second] = twoPoints(touches);
  return Math.hypot(second.x - first.x, second.y - first.y);
}

export function touchCenter(touches: Touches): Point {
  const [first, second] = twoPoints(touches);
  return { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 };
}

export function difference(a: Point, b: Point): Point {
  return { x: a.x - b.x, y: a.y - b.y };
}

export function sum(a: Point, b: Point): Point {
  return { x: a.x + b.x, y: a.y + b.y };
}

export function pointOf({ clientX, clientY }: { readonly clientX: number; readonly clientY: number }): Point {
  return { x: clientX, y: clientY };
}

function twoPoints(touches: Touches): readonly [Point, Point] {
  const [first, second] = Array.from(touches, pointOf);
  const start = first ?? { x: 0, y: 0 };
  return [start, second ?? start];
}
