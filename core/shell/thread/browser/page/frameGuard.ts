import type { DebuggingPipe } from '../DebuggingPipe';
import { letRun, type ProtocolSession, tell } from '../ProtocolSession';

const everyFrame = {
  autoAttach: true,
  waitForDebuggerOnStart: true,
  flatten: true,
  filter: [{ type: 'iframe' }],
};

/** Runs a script in every frame of a page, before the frame's own: it keeps the browser's keys and menus out. */
export async function guardFrames(
  browser: DebuggingPipe,
  session: ProtocolSession,
  script: string,
): Promise<void> {
  session.on<{ sessionId: string }>('Target.attachedToTarget', ({ sessionId }) => {
    const frame = browser.session(sessionId);
    letRun('Guarding a frame', guardFrames(browser, frame, script));
    tell(frame, 'Runtime.runIfWaitingForDebugger');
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
