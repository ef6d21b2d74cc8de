import { PAGE_ORIGIN } from '../../../../common/addresses';
import type { DebuggingPipe } from './DebuggingPipe';
import { type ProtocolSession, tell } from './ProtocolSession';

interface Evaluation {
  readonly result: { readonly value: unknown };
  readonly exceptionDetails?: {
    readonly text: string;
    readonly exception?: { readonly description?: string };
  };
}

/** An empty page of the program's origin in no window, for what only a page can do. Made when it is first needed. */
export class UtilityPage {
  private opening?: Promise<ProtocolSession>;

  constructor(
    private readonly browser: DebuggingPipe,
    private readonly prepare: (session: ProtocolSession) => Promise<unknown> = async () => {},
  ) {}

  /** Calls a function, given as its source, with one plain value, and awaits its answer. */
  async call<Answer>(source: string, argument?: unknown): Promise<Answer> {
    this.opening ??= this.open();
    const session = await this.opening;
    const { result, exceptionDetails } = await session.send<Evaluation>('Runtime.evaluate', {
      expression: `(${source})(${JSON.stringify(argument)})`,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    }
    return result.value as Answer;
  }

  private async open(): Promise<ProtocolSession> {
    const forget = () => {
      this.opening = undefined;
    };
    try {
      // The browser makes such a page only while it has a window, hidden or not.
      const wish = { url: 'about:blank', hidden: true };
      const { targetId } = await this.browser.send<{ targetId: string }>('Target.createTarget', wish);
      const session = await this.browser.attach(targetId);
      session.on('Inspector.targetCrashed', forget);
      await session.send('Inspector.enable');
      // A page without the focus may not use the clipboard.
      await session.send('Emulation.setFocusEmulationEnabled', { enabled: true });
      await this.prepare(session);
      await enterOrigin(session);
      return session;
    } catch (error) {
      forget();
      throw error;
    }
  }
}

/** The page is answered here, so it needs nothing from the core's server. */
async function enterOrigin(session: ProtocolSession): Promise<void> {
  session.on<{ requestId: string }>('Fetch.requestPaused', ({ requestId }) => {
    const responseHeaders = [{ name: 'Content-Type', value: 'text/html' }];
    tell(session, 'Fetch.fulfillRequest', { requestId, responseCode: 200, responseHeaders, body: '' });
  });
  await session.send('Fetch.enable');
  await session.send('Page.navigate', { url: `${PAGE_ORIGIN}/utility` });
  await session.send('Fetch.disable');
}
