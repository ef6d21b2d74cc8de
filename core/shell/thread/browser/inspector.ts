import type { ProtocolSession } from './ProtocolSession';

interface InspectorTarget {
  readonly targetId?: string;
}

/** Opens the browser's inspector in a window of its own. Fails where the browser is too old to be asked for it. */
export async function openInspector(browser: ProtocolSession, targetId: string): Promise<void> {
  await browser.send('Target.openDevTools', { targetId });
}

export async function closeInspector(browser: ProtocolSession, targetId: string): Promise<void> {
  const inspector = await browser.send<InspectorTarget>('Target.getDevToolsTarget', { targetId });
  if (inspector.targetId) await browser.send('Target.closeTarget', { targetId: inspector.targetId });
}
