import { type ProtocolSession, tell } from '../ProtocolSession';

/**
 * Zooms one page as a browser zooms: everything grows, the page measures itself smaller, and `vw` and `vh` still fit.
 * The browser's own zoom would change every window of the same origin.
 */
export class PageZoom {
  private factor = 1;
  private pixelRatio?: Promise<number>;

  constructor(private readonly session: ProtocolSession) {}

  async set(factor: number): Promise<void> {
    if (factor === this.factor) return;
    this.factor = factor;
    if (factor === 1) {
      tell(this.session, 'Emulation.clearDeviceMetricsOverride');
      return;
    }
    // Asked before the first zoom: afterwards the page tells the zoomed one.
    this.pixelRatio ??= this.readPixelRatio();
    const pixelRatio = await this.pixelRatio;
    if (factor !== this.factor) return;
    tell(this.session, 'Emulation.setDeviceMetricsOverride', {
      width: 0, // 0 and 0: as large as the window, also when that changes
      height: 0,
      deviceScaleFactor: pixelRatio * factor,
      scale: factor,
      mobile: false,
    });
  }

  private async readPixelRatio(): Promise<number> {
    const params = { expression: 'devicePixelRatio' };
    return (await this.session.send<{ result: { value: number } }>('Runtime.evaluate', params)).result.value;
  }
}
