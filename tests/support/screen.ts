import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { PNG } from 'pngjs';

interface Screen {
  readonly width: number;
  readonly height: number;
  /** Red, green and blue in one number. */
  colourAt(x: number, y: number): number;
}

/** Writes what the screen shows as PNG. */
export function writePicture(folder: string, file: string): void {
  const { width, height, colourAt } = readScreen(folder);
  const picture = new PNG({ width, height });
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      picture.data.writeUInt32BE(colourAt(x, y) * 256 + 255, (y * width + x) * 4);
    }
  }
  writeFileSync(file, PNG.sync.write(picture));
}

export function isMiddleBlack(folder: string): boolean {
  const { width, height, colourAt } = readScreen(folder);
  return colourAt(width >> 1, height >> 1) === 0;
}

/**
 * The picture that Xvfb keeps in its folder (`-fbdir`) is always the present one. The file begins with a header of
 * 32-bit numbers and a table of colours; then come the pixels, four bytes each, blue first.
 */
function readScreen(folder: string): Screen {
  const dump = readFileSync(path.join(folder, 'Xvfb_screen0'));
  const field = (index: number) => dump.readUInt32BE(index * 4);
  const [headerSize, width, height, lineSize, colours] = [field(0), field(4), field(5), field(12), field(19)];
  const pixels = dump.subarray(headerSize + colours * 12);
  return { width, height, colourAt: (x, y) => pixels.readUInt32LE(y * lineSize + x * 4) & 0xffffff };
}
