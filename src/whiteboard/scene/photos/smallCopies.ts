/** A part of an image, and where it is drawn: x, y, width and height of both. */
type Place = readonly [number, number, number, number, number, number, number, number];

const copies = new WeakMap<CanvasImageSource, ImageBitmap>();
let isTaught = false;

/**
 * The browser decodes a whole photo for each canvas on which it is drawn, however small, and the window stands still
 * meanwhile. From now on it takes the copy wherever that has enough pixels.
 */
export function keepSmallCopy(image: HTMLImageElement, copy: ImageBitmap): void {
  if (!isTaught) teachCanvas(CanvasRenderingContext2D.prototype);
  isTaught = true;
  copies.set(image, copy);
}

function teachCanvas(canvas: CanvasRenderingContext2D): void {
  const { drawImage } = canvas;
  canvas.drawImage = function (this: CanvasRenderingContext2D, image: CanvasImageSource, ...place: number[]) {
    const copy = copies.get(image);
    const inCopy = copy && image instanceof HTMLImageElement && findInCopy(this, image, copy, place);
    if (!inCopy) return void Reflect.apply(drawImage, this, [image, ...place]);
    const { imageSmoothingQuality } = this;
    this.imageSmoothingQuality = 'medium'; // By itself a canvas leaves out most pixels of what it shrinks.
    Reflect.apply(drawImage, this, [copy, ...inCopy]);
    this.imageSmoothingQuality = imageSmoothingQuality;
  };
}

/** The same part of the photo. Nothing where the copy would be less sharp. */
function findInCopy(
  context: CanvasRenderingContext2D,
  { naturalWidth, naturalHeight }: HTMLImageElement,
  copy: ImageBitmap,
  place: readonly number[],
): Place | undefined {
  if (!isPlace(place)) return undefined;
  const [x, y, width, height, toX, toY, toWidth, toHeight] = place;
  const across = copy.width / naturalWidth;
  const down = copy.height / naturalHeight;
  const { a, b, c, d } = context.getTransform();
  const isSharp =
    toWidth * Math.hypot(a, b) <= width * across && toHeight * Math.hypot(c, d) <= height * down;
  return isSharp
    ? [x * across, y * down, width * across, height * down, toX, toY, toWidth, toHeight]
    : undefined;
}

function isPlace(place: readonly number[]): place is Place {
  return place.length === 8;
}
