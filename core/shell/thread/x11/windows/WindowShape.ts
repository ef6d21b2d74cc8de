import type { Area, ShapeEvent } from 'x11';
import type { WindowLook, WindowSpec } from '../../protocol';
import { ResizeEdges } from './ResizeEdges';
import { roundedOutline } from './roundedOutline';
import type { WindowTools } from './WindowTools';

type Size = Pick<Area, 'width' | 'height'>;

const SET = 0;
const SEEN = 0;
const CLICKED = 2;
const NO_MASK = 0;

/** What depends on a window's size: its rounded outline, its edges, and which part of it takes clicks. */
export class WindowShape {
  private readonly edges: ResizeEdges | undefined;
  private size: Size = { width: 1, height: 1 };
  private cornerRadius = 0;
  private letsClicksThrough = false;
  private isResizable = false;
  private isMaximized = false;

  constructor(
    private readonly tools: WindowTools,
    private readonly window: number,
    { isFrameless }: WindowSpec,
  ) {
    tools.shape.SelectInput(window, 1);
    // A frame has edges of its own.
    if (isFrameless) this.edges = new ResizeEdges(tools, window);
  }

  change({ cornerRadius, isResizable, letsClicksThrough }: Partial<WindowLook>): void {
    if (cornerRadius !== undefined) this.cornerRadius = this.tools.scale.toPixels(cornerRadius);
    if (letsClicksThrough !== undefined) this.letsClicksThrough = letsClicksThrough;
    if (isResizable !== undefined) this.isResizable = isResizable;
    if (cornerRadius === 0) this.takeWhole(SEEN);
    if (letsClicksThrough === false) this.takeWhole(CLICKED);
    this.apply();
  }

  fit({ width, height }: Size): void {
    if (width === this.size.width && height === this.size.height) return;
    this.size = { width, height };
    this.apply();
  }

  /** Now and then the browser gives the window its plain shape back. */
  restore({ kind, shaped }: ShapeEvent): void {
    if (!shaped && (kind === SEEN ? this.isRounded : this.letsClicksThrough)) this.apply();
  }

  /** A maximised window fills its place, and its edges hold nothing. */
  setMaximized(isMaximized: boolean): void {
    if (isMaximized === this.isMaximized) return;
    this.isMaximized = isMaximized;
    if (isMaximized) this.takeWhole(SEEN);
    this.apply();
  }

  /** Also when the window got a new place among the others: the window manager copies the shape only as it changes. */
  apply(): void {
    const { shape } = this.tools;
    const { width, height } = this.size;
    if (this.isRounded) {
      const outline = roundedOutline(width, height, this.cornerRadius);
      shape.Rectangles(SET, SEEN, this.window, 0, 0, outline);
    }
    if (this.letsClicksThrough) shape.Rectangles(SET, CLICKED, this.window, 0, 0, []);
    if (this.isResizable && !this.isMaximized) this.edges?.layOut(this.size);
    else this.edges?.remove();
  }

  forget(): void {
    this.edges?.forget();
  }

  private get isRounded(): boolean {
    return this.cornerRadius > 0 && !this.isMaximized;
  }

  private takeWhole(kind: typeof SEEN | typeof CLICKED): void {
    this.tools.shape.Mask(SET, kind, this.window, 0, 0, NO_MASK);
  }
}
