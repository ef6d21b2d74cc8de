import type { Area } from 'x11';
import type { Bounds } from '../../../../../common/types/system/window';
import type { SizeLimits, WindowSpec } from '../../protocol';
import type { PixelPoint } from '../input/pointer';
import { STATIC_GRAVITY, sizeProperty } from '../properties';
import type { KeptProperties } from './KeptProperties';
import type { WindowTools } from './WindowTools';

/** In the first number of `_NET_MOVERESIZE_WINDOW`, beside the gravity. */
const FIRST_VALUE = 1 << 8;
const FROM_PROGRAM = 1 << 12;

/** Where a window lies, how large it is and how large it may become. In pixels, as last wished or last reported. */
export class Placement {
  private area: Area;
  /** The same outside of maximised. */
  private normalArea: Area;
  private limits: SizeLimits;
  private isResizable: boolean;
  /** Until it has a position, the window manager chooses one. */
  private hasPosition: boolean;
  /** The window manager has the window in hand. */
  private isManaged = false;

  constructor(
    private readonly tools: WindowTools,
    private readonly window: number,
    private readonly properties: KeptProperties,
    { position, size, limits, look }: WindowSpec,
  ) {
    this.area = { x: 0, y: 0, width: 1, height: 1, ...tools.scale.toPixelArea({ ...size, ...position }) };
    this.normalArea = this.area;
    this.limits = limits;
    this.isResizable = look.isResizable;
    this.hasPosition = position !== undefined;
    this.apply(this.area);
  }

  get bounds(): Bounds {
    return this.tools.scale.toBounds(this.area);
  }

  setBounds(bounds: Partial<Bounds>): void {
    const change = this.tools.scale.toPixelArea(bounds);
    if (change.x !== undefined || change.y !== undefined) this.hasPosition = true;
    this.area = { ...this.area, ...change };
    this.normalArea = { ...this.normalArea, ...change };
    this.apply(change);
  }

  setLimits(limits: SizeLimits): void {
    this.limits = limits;
    this.writeHints();
  }

  setResizable(isResizable: boolean): void {
    this.isResizable = isResizable;
    this.writeHints();
  }

  /** The browser has an idea of its own about a new window's size, and on a busy computer it comes late. */
  insist({ width, height }: Pick<Area, 'width' | 'height'>): void {
    if (width !== this.area.width || height !== this.area.height) this.apply(this.area);
  }

  /** The system tells where the window lies. */
  learn(area: Area, isMaximized: boolean): void {
    this.area = area;
    if (!isMaximized) this.normalArea = area;
    this.hasPosition = true;
    this.isManaged = true;
  }

  /**
   * Before the window is mapped; answers the corner where it will lie. A window that will be maximised starts at its
   * normal place all the same: the window manager brings it back there.
   */
  prepare(): PixelPoint {
    this.isManaged = false;
    this.apply(this.normalArea);
    return this.normalArea;
  }

  /**
   * Answers how the window follows the pointer, which took hold of it at `start`. A maximised window shrinks to its
   * normal size around the same part of its title bar.
   */
  startMove(start: PixelPoint): (pointer: PixelPoint) => void {
    const shrink = this.normalArea.width / this.area.width;
    const x = start.x - Math.round((start.x - this.area.x) * shrink);
    const { y } = this.area;
    return (pointer) => this.configure({ x: x + pointer.x - start.x, y: y + pointer.y - start.y });
  }

  private apply(change: Partial<Area>): void {
    // The hints first, because the window manager keeps to them.
    this.writeHints();
    this.configure(change);
  }

  private configure(change: Partial<Area>): void {
    const { connection, movesOnRequest } = this.tools;
    if (!movesOnRequest || !this.isManaged) {
      connection.X.ConfigureWindow(this.window, change);
      return;
    }
    // KDE keeps a window that moves itself on the screen, but moves it further when it is asked to.
    const values = [change.x, change.y, change.width, change.height];
    const flags = values.map((value, index) => (value === undefined ? 0 : FIRST_VALUE << index));
    connection.tellManager(this.window, '_NET_MOVERESIZE_WINDOW', [
      flags.reduce((all, flag) => all | flag, STATIC_GRAVITY | FROM_PROGRAM),
      ...values.map((value = 0) => value >>> 0),
    ]);
  }

  private writeHints(): void {
    const { width, height } = this.normalArea;
    const limits = this.isResizable
      ? this.tools.scale.toPixelLimits(this.limits)
      : { minWidth: width, maxWidth: width, minHeight: height, maxHeight: height };
    this.properties.set(sizeProperty(limits, this.hasPosition ? this.normalArea : undefined));
  }
}
