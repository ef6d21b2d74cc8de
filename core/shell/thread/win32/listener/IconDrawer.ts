/*
 * Turns a picture into an icon handle of Windows. `draw` asks how large a small icon is at the
 * task bar's scale, scales the picture to that square, lays it out in memory as an icon image and
 * has the system make the icon. The caller owns the handle and must hand it to `forget`, or the
 * icon stays allocated.
 */
import { scalePixels } from '../../../desktop/pictures/scalePixels';
import type { PixelPicture } from '../../protocol';
import type { SystemLibraries } from '../libraries';

const SMALL_ICON_WIDTH = 49;
const USUAL_DPI = 96;
const FORMAT_VERSION = 0x30000;
const HEADER_SIZE = 40;

/** Makes icons of pictures, as large as the task bar draws them. */
export class IconDrawer {
  private readonly create: (...args: (Buffer | number)[]) => number;
  private readonly destroy: (icon: number) => number;
  private readonly getSize: () => number;

  constructor({ user32 }: SystemLibraries) {
    this.create = user32('uintptr CreateIconFromResourceEx(void *, uint32, int, uint32, int, int, uint)');
    this.destroy = user32('int DestroyIcon(uintptr)');
    const findWindow = user32<(kind: string, title: null) => number>('uintptr FindWindowW(str16, str16)');
    const getDpi = user32<(window: number) => number>('uint GetDpiForWindow(uintptr)');
    const getMetric = user32<(metric: number, dpi: number) => number>(
      'int GetSystemMetricsForDpi(int, uint)',
    );
    // Asked anew for each icon, as the scale can change. Without a task bar the window is 0, its
    // DPI comes back as 0, and 96 is used.
    this.getSize = () => getMetric(SMALL_ICON_WIDTH, getDpi(findWindow('Shell_TrayWnd', null)) || USUAL_DPI);
  }

  draw(picture: PixelPicture): number {
    const size = this.getSize();
    const bitmap = toBitmap(scalePixels(picture, { width: size, height: size }));
    return this.create(bitmap, bitmap.length, 1, FORMAT_VERSION, size, size, 0);
  }

  forget(icon: number): void {
    this.destroy(icon);
  }
}

/** Rows from the bottom up in blue, green, red, alpha, then a mask that the alpha makes needless. */
function toBitmap({ width, height, pixels }: PixelPicture): Buffer {
  // Each mask row fills whole 32-bit words: at 20 by 20 that is 4 bytes a row, 80 in all, after 40
  // bytes of header and 1600 of colours.
  const maskSize = Math.ceil(width / 32) * 4 * height;
  const bitmap = Buffer.alloc(HEADER_SIZE + width * height * 4 + maskSize);
  bitmap.writeUInt32LE(HEADER_SIZE, 0);
  bitmap.writeInt32LE(width, 4);
  bitmap.writeInt32LE(height * 2, 8); // the mask counts as a second half
  bitmap.writeUInt16LE(1, 12);
  bitmap.writeUInt16LE(32, 14);
  const colours = bitmap.subarray(HEADER_SIZE, bitmap.length - maskSize);
  for (let row = 0; row < height; row++) {
    colours.set(pixels.subarray(row * width * 4, (row + 1) * width * 4), (height - 1 - row) * width * 4);
  }
  // Swaps red and blue in place and leaves alpha, the fourth byte, alone. `colours` is a view into
  // `bitmap`, so this changes the result itself.
  for (let place = 0; place < colours.length; place += 4) colours.subarray(place, place + 3).reverse();
  return bitmap;
}
