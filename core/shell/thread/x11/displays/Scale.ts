import type { Area } from 'x11';
import type { Bounds, Point } from '../../../../../common/types/system/window';
import type { SizeLimits } from '../../protocol';

const LARGEST = 32767;

/**
 * Between the units in which pages measure and the pixels of the X server. Everything that comes in or goes out passes
 * here. X has one scale for all its displays.
 */
export class Scale {
  constructor(readonly factor: number) {}

  toPixels(length: number): number {
    return Math.round(length * this.factor);
  }

  toPixelArea(bounds: Partial<Bounds>): Partial<Area> {
    const { x, y, width, height } = bounds;
    return {
      ...(x !== undefined && { x: this.toCoordinate(x) }),
      ...(y !== undefined && { y: this.toCoordinate(y) }),
      ...(width !== undefined && { width: this.toSize(width) }),
      ...(height !== undefined && { height: this.toSize(height) }),
    };
  }

  toPixelLimits({ minWidth, minHeight, maxWidth, maxHeight }: SizeLimits): SizeLimits {
    return {
      minWidth: minWidth && this.toSize(minWidth),
      minHeight: minHeight && this.toSize(minHeight),
      maxWidth: maxWidth && this.toSize(maxWidth),
      maxHeight: maxHeight && this.toSize(maxHeight),
    };
  }

  toBounds({ x, y, width, height }: Area): Bounds {
    const { factor } = this;
    return {
      x: Math.round(x / factor),
      y: Math.round(y / factor),
      width: Math.round(width / factor),
      height: Math.round(height / factor),
    };
  }

  toPoint({ x, y }: Point): Point {
    return { x: Math.round(x / this.factor), y: Math.round(y / this.factor) };
  }

  /** The X server knows no others. */
  private toCoordinate(length: number): number {
    return Math.max(-LARGEST, Math.min(LARGEST, this.toPixels(length)));
  }

  private toSize(length: number): number {
    return Math.max(1, Math.min(LARGEST, this.toPixels(length)));
  }
}
