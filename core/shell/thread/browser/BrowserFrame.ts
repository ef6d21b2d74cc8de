import type { Size } from '../../../../common/types/system/window';
import { type ProtocolSession, tell } from './ProtocolSession';

export interface FrameBounds {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
  readonly windowState: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
}

/** The window around a page, as far as the browser itself can move it. */
export class BrowserFrame {
  private constructor(
    private readonly session: ProtocolSession,
    private readonly windowId: number,
  ) {}

  static async of(session: ProtocolSession): Promise<BrowserFrame> {
    const { windowId } = await session.send<{ windowId: number }>('Browser.getWindowForTarget');
    return new BrowserFrame(session, windowId);
  }

  async getBounds(): Promise<FrameBounds> {
    const { windowId } = this;
    return (await this.session.send<{ bounds: FrameBounds }>('Browser.getWindowBounds', { windowId })).bounds;
  }

  /** Place and size can be set in the state "normal" only, and not together with another one. */
  setBounds(bounds: Partial<FrameBounds>): void {
    tell(this.session, 'Browser.setWindowBounds', { windowId: this.windowId, bounds });
  }

  /** Whatever bars the browser draws above the page. */
  setPageSize(size: Size): void {
    tell(this.session, 'Browser.setContentsSize', { windowId: this.windowId, ...size });
  }
}
