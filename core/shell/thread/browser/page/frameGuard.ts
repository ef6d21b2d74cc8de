import type { DebuggingPipe } from '../DebuggingPipe';
import { letRun, type ProtocolSession, tell } from '../ProtocolSession';

/** The browser holds up workers, too. */
const everyFrame = {
  autoAttach: true,
  waitForDebuggerOnStart: true,
  flatten: true,
  filter: [{ type: 'iframe' }, { type: 'worker' }],
};

interface Attached {
  readonly sessionId: string;
  readonly targetInfo: { readonly type: string };
}

/** Runs a script in every frame of a page, before the frame's own: it keeps the browser's keys and menus out. */
export async function guardFrames(
  browser: DebuggingPipe,
  session: ProtocolSession,
  script: string,
): Promise<void> {
  session.on<Attached>('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
    const part = browser.session(sessionId);
    if (targetInfo.type === 'iframe') letRun('Guarding a frame', guardFrames(browser, part, script));
    tell(part, 'Runtime.runIfWaitingForDebugger');
  });
  await Promise.all([
    session.send('Page.enable'),
    session.send('Page.addScriptToEvaluateOnNewDocument', { source: script, runImmediately: true }),
    session.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `globalThis.isApart = true;${script}`,
      worldName: 'zezar',
      runImmediately: true,
    }),
    session.send('Target.setAutoAttach', everyFrame),
  ]);
}
