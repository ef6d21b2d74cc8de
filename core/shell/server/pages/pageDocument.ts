import type { WindowAdmission } from '../PageServer';

type Abilities = Pick<WindowAdmission, 'isFrameless' | 'canStayOnTop'>;

/** Gives a page what must stand before its own scripts: the ticket for the bridge, and the bridge itself. */
export function addBridge(html: string, ticket: string, { isFrameless, canStayOnTop }: Abilities): string {
  const head = `<head><meta name="zezar-ticket" content="${ticket}"><script src="/bridge.js"></script>`;
  const withBridge = html.replace(/<head>/i, head);
  if (withBridge === html) throw new Error('The page has no <head>');
  const attributes = `${isFrameless ? '' : ' data-frame="system"'}${canStayOnTop ? '' : ' data-pin="none"'}`;
  return withBridge.replace(/<html/i, `<html${attributes}`);
}
