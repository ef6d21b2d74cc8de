import type { Emit } from '../../protocol';
import { letRun, type ProtocolSession, tell } from '../ProtocolSession';
import { type ConsoleMessage, readConsoleCall, readException, readLogEntry } from './consoleMessages';

interface Frame {
  readonly parentId?: string;
  readonly loaderId: string;
  readonly url: string;
  /** The address that the browser's own error page stands for. */
  readonly unreachableUrl?: string;
}

interface LifecycleEvent {
  readonly loaderId: string;
  readonly name: string;
}

/** How long an empty page may take to paint something after it has loaded. */
const PAINT_PATIENCE_MS = 1000;

/** Tells what becomes of a window's page. */
export class PageNews {
  private document: Frame = { loaderId: '', url: '' };
  private hasPainted = false;

  constructor(
    private readonly session: ProtocolSession,
    private readonly id: number,
    private readonly emit: Emit,
    private readonly onPainted: () => void,
    /** Which picture counts. The first can be empty. */
    private readonly picture: 'firstPaint' | 'firstContentfulPaint' = 'firstContentfulPaint',
  ) {}

  async start(): Promise<void> {
    const { session, id, emit } = this;
    session.on<{ frame: Frame }>('Page.frameNavigated', ({ frame }) => this.navigated(frame));
    session.on<LifecycleEvent>('Page.lifecycleEvent', (event) =>
      letRun('Reading a page', this.hearLifecycle(event)),
    );
    session.on('Inspector.targetCrashed', () => emit('pageCrashed', { id }));
    session.on<{ url: string }>('Page.windowOpen', ({ url }) => emit('windowRefused', { id, url }));
    session.on('Runtime.consoleAPICalled', this.tellAs(readConsoleCall));
    session.on('Runtime.exceptionThrown', this.tellAs(readException));
    session.on('Log.entryAdded', this.tellAs(readLogEntry));

    await Promise.all(
      ['Inspector', 'Page', 'Runtime', 'Log'].map((domain) => session.send(`${domain}.enable`)),
    );
    const known = this.document;
    const { frameTree } = await session.send<{ frameTree: { frame: Frame } }>('Page.getFrameTree');
    // The page's next document can arrive in one piece with the answer, and is then heard of before this line runs.
    if (this.document === known) this.navigated(frameTree.frame);
    // What has happened already is told once more.
    await session.send('Page.setLifecycleEventsEnabled', { enabled: true });
  }

  private tellAs<Params>(read: (params: Params) => ConsoleMessage): (params: Params) => void {
    return (params) => {
      this.emit('consoleMessage', { id: this.id, ...read(params) });
      // Until then the page keeps every object that it has logged.
      tell(this.session, 'Runtime.releaseObjectGroup', { objectGroup: 'console' });
    };
  }

  private navigated(frame: Frame): void {
    if (!frame.parentId) this.document = frame;
  }

  private async hearLifecycle({ loaderId, name }: LifecycleEvent): Promise<void> {
    if (loaderId !== this.document.loaderId || this.document.url === 'about:blank') return;
    if (name !== 'load' && name !== this.picture) return;

    const { id, emit } = this;
    const { error, isHidden } = await this.readDocument();
    if (loaderId !== this.document.loaderId) return;
    if (name === this.picture) {
      if (!error) this.painted();
    } else if (error) {
      emit('pageFailed', { id, error });
    } else {
      emit('pageLoaded', { id });
      // A minimised window paints nothing, and an empty page has nothing to paint.
      setTimeout(() => this.painted(), isHidden ? 0 : PAINT_PATIENCE_MS);
    }
  }

  private painted(): void {
    if (this.hasPainted) return;
    this.hasPainted = true;
    this.onPainted();
    this.emit('pagePainted', { id: this.id });
  }

  private async readDocument(): Promise<{ error?: string; isHidden: boolean }> {
    if (this.document.unreachableUrl) return { error: 'The page cannot be reached', isHidden: false };
    const expression = `[performance.getEntriesByType('navigation')[0]?.responseStatus, document.hidden]`;
    const { result } = await this.session.send<{ result: { value: [number | undefined, boolean] } }>(
      'Runtime.evaluate',
      { expression, returnByValue: true },
    );
    const [status = 200, isHidden] = result.value;
    return { isHidden, error: status >= 400 ? `The page was answered with ${status}` : undefined };
  }
}
