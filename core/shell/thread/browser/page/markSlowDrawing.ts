import type { DebuggingPipe } from '../DebuggingPipe';
import { type ProtocolSession, tell } from '../ProtocolSession';

/** Whether the browser draws without a graphics card, as in a virtual machine. It takes a moment to find out. */
export async function drawsSlowly(browser: Pick<DebuggingPipe, 'send'>): Promise<boolean> {
  const { gpu } = await browser.send<{ gpu: { featureStatus?: Readonly<Record<string, string>> } }>(
    'SystemInfo.getInfo',
  );
  return gpu.featureStatus?.gpu_compositing?.startsWith('disabled') ?? false;
}

/** The mark on a document lets its styles leave out what would take too long there. */
export function markSlowDrawing(session: ProtocolSession): void {
  const expression = `document.documentElement?.setAttribute('data-drawing', 'slow')`;
  const mark = () => tell(session, 'Runtime.evaluate', { expression });
  session.on('Page.domContentEventFired', mark);
  mark();
}
