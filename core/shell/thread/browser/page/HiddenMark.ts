import { type ProtocolSession, tell } from '../ProtocolSession';

/**
 * The browser goes on drawing a window that the system has taken off the screen. This mark on the document lets the
 * page's styles stop what would move for nobody.
 */
export class HiddenMark {
  /** A window that was never shown has no mark. */
  private wasVisible = false;

  constructor(private readonly session: ProtocolSession) {}

  follow(isVisible: boolean): void {
    if (isVisible === this.wasVisible) return;
    this.wasVisible = isVisible;
    const expression = `document.documentElement.toggleAttribute('data-window-hidden', ${!isVisible})`;
    tell(this.session, 'Runtime.evaluate', { expression });
  }
}
