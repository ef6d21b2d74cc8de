import { letRun, type ProtocolSession, tell } from '../ProtocolSession';

/**
 * Refuses to let the user close a window, at once: after 20 ms the browser's own question would show. What happens to
 * the window is decided afterwards, by others. Pages ask for the question in `beforeunload`.
 */
export class CloseGuard {
  private isReloadWished = false;

  constructor(
    private readonly session: ProtocolSession,
    private readonly closeRequested: () => void,
  ) {
    session.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => this.answer(type));
    session.on<{ frame: { parentId?: string } }>('Page.frameNavigated', ({ frame }) => {
      if (!frame.parentId) this.isReloadWished = false;
    });
    session.on<{ name: string }>('Page.lifecycleEvent', ({ name }) => {
      if (name === 'DOMContentLoaded' || name === 'load') this.countAsUsed();
    });
  }

  /** The browser asks before a reload too, and there only a yes lets it go on. */
  reload(): void {
    this.isReloadWished = true;
    tell(this.session, 'Page.reload');
  }

  private answer(type: string): void {
    if (type !== 'beforeunload') {
      // Nobody sees the browser's own dialogs: a message counts as read, a question as cancelled.
      tell(this.session, 'Page.handleJavaScriptDialog', { accept: type === 'alert' });
      return;
    }
    const answered = this.session.send('Page.handleJavaScriptDialog', { accept: this.isReloadWished });
    // With its question the browser also raises the window, which would bring back one that was just put away.
    const decide = this.isReloadWished ? () => {} : this.closeRequested;
    letRun('Page.handleJavaScriptDialog', answered.finally(decide));
  }

  /** A page that the user has never touched is closed without a question. */
  private countAsUsed(): void {
    tell(this.session, 'Runtime.evaluate', { expression: '0', userGesture: true });
  }
}
