import type { ThemeSource } from '../../types/system';
import type { WindowAdmission } from '../PageServer';

interface PageStart extends Pick<WindowAdmission, 'isFrameless' | 'canStayOnTop'> {
  /** For the bridge. */
  readonly ticket: string;
  readonly themeSource: ThemeSource;
}

/** Gives a page what must stand before its own scripts: the bridge, and what its first picture depends on. */
export function completePage(html: string, start: PageStart): string {
  const { ticket, themeSource, isFrameless, canStayOnTop } = start;
  const head = `<head><meta name="zezar-ticket" content="${ticket}"><script src="/bridge.js"></script>`;
  const withBridge = html.replace(/<head>/i, head);
  if (withBridge === html) throw new Error('The page has no <head>');
  const attributes = [
    themeSource === 'system' ? '' : ` data-theme="${themeSource}"`,
    isFrameless ? '' : ' data-frame="system"',
    canStayOnTop ? '' : ' data-pin="none"',
  ];
  return withBridge.replace(/<html/i, `<html${attributes.join('')}`);
}
