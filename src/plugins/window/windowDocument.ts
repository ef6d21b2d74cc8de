import { toPageAddress } from '../../../common/addresses';

const APP_ADDRESS = /(\s(?:src|href)\s*=\s*["']?)(app:\/\/)/g;

/** A plugin's page as its frame gets it: relative addresses start beside the main page, and `app://` ones load. */
export function prepareWindowDocument(html: string, page: Pick<Location, 'origin' | 'pathname'>): string {
  const folder = page.origin + page.pathname.slice(0, page.pathname.lastIndexOf('/') + 1);
  const loadable = html.replace(
    APP_ADDRESS,
    (_, attribute: string, scheme: string) => attribute + toPageAddress(scheme),
  );
  return addToHead(loadable, `<base href="${folder}">`);
}

function addToHead(html: string, element: string): string {
  const head = ['<head>', '<HEAD>'].find((tag) => html.includes(tag));
  if (head) return html.replace(head, () => `${head}\n${element}`);
  return html.replace(/<html[^>]*>/i, (tag) => `${tag}<head>${element}</head>`);
}
