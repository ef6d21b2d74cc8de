/*
 * Reads PNG and icon files into RGBA pixels in memory, which can then be cropped, scaled and
 * written as PNG. Reading goes through `readPicture`, which turns a failure into an empty picture,
 * so the other methods have to cope with a size of 0 by 0. Changes give a new picture and carry
 * the template mark along; pixels may be shared between pictures, so nothing here writes to them
 * afterwards.
 */
import { readFileSync } from 'node:fs';
import type { Point, Size } from '../../../../common/types/system/window';
import type { PixelPicture } from '../../thread/protocol';
import type { Picture, Pictures } from '../../types';
import { isIco, readIco } from './icoFile';
import { readPng, writePng } from './pngFile';
import { scalePixels } from './scalePixels';

const NO_PIXELS: PixelPicture = { width: 0, height: 0, pixels: new Uint8Array() };

export class SystemPictures implements Pictures {
  fromFile(path: string): Picture {
    return readPicture(() => {
      // Read inside the callback, so that a missing file is caught as well.
      const file = readFileSync(path);
      return isIco(file) ? readIco(file) : readPng(file);
    });
  }

  fromPng(bytes: Uint8Array): Picture {
    return readPicture(() => readPng(bytes));
  }
}

class PixelsInMemory implements Picture {
  constructor(
    private readonly picture: PixelPicture,
    readonly isTemplate = false,
  ) {}

  isEmpty(): boolean {
    return this.picture.width === 0 || this.picture.height === 0;
  }

  getSize(): Size {
    const { width, height } = this.picture;
    return { width, height };
  }

  toBitmap(): Uint8Array {
    // A copy: the caller may change it without touching pixels that a template shares.
    return Uint8Array.from(this.picture.pixels);
  }

  toPng(): Uint8Array {
    // A PNG cannot have a width or height of 0.
    return this.isEmpty() ? new Uint8Array() : writePng(this.picture);
  }

  /** The part of the area that lies inside the picture. */
  crop(area: Point & Size): Picture {
    const { picture } = this;
    const left = Math.max(area.x, 0);
    const top = Math.max(area.y, 0);
    // Right edge minus left: in a picture 3 wide, x = -1 with a width of 3 leaves min(2, 3) - 0 =
    // 2 columns.
    const width = Math.min(area.x + area.width, picture.width) - left;
    const height = Math.min(area.y + area.height, picture.height) - top;
    if (width <= 0 || height <= 0) return new PixelsInMemory(NO_PIXELS, this.isTemplate);

    const pixels = new Uint8Array(width * height * 4);
    for (let row = 0; row < height; row++) {
      const start = ((top + row) * picture.width + left) * 4;
      pixels.set(picture.pixels.subarray(start, start + width * 4), row * width * 4);
    }
    return new PixelsInMemory({ width, height, pixels }, this.isTemplate);
  }

  resize(size: Size): Picture {
    return this.isEmpty() ? this : new PixelsInMemory(scalePixels(this.picture, size), this.isTemplate);
  }

  asTemplate(): Picture {
    return new PixelsInMemory(this.picture, true);
  }
}

/** Whoever wants a picture goes on without one, so a file that cannot be read counts as an empty picture. */
function readPicture(read: () => PixelPicture): Picture {
  try {
    return new PixelsInMemory(read());
  } catch {
    return new PixelsInMemory(NO_PIXELS);
  }
}
