import path from 'node:path/posix';

/** Has the heading of a frame's page. */
export const FRAME_NAME = 'data-zezar-name';

/** Excel saves a workbook as a page that shows one sheet in a frame, and changes it by a script. */
const SHEET = /<link\s+id="?shLink"?\s+href="([^"]+)"/gi;
const NAME = /<x:Name>([^<]*)<\/x:Name>\s*<x:WorksheetSource\s+HRef="([^"]+)"/gi;

/** Gives each sheet a frame of its own, one below the other. Any other page stays as it is. */
export function frameSheets(html: string): string {
  const start = html.search(/<frameset[\s>]/i);
  const links = start < 0 ? [] : Array.from(html.matchAll(SHEET), ([, address = '']) => address);
  const sheets = [...new Set(links)];
  if (sheets.length === 0) return html;
  const names = new Map(
    Array.from(html.matchAll(NAME), ([, name = '', address = '']) => [path.basename(address), name]),
  );
  const frames = sheets.map((address) => {
    const name = (sheets.length > 1 && names.get(path.basename(address))) || '';
    return `<iframe src="${address}" ${FRAME_NAME}="${name.trim().replaceAll('"', '&quot;')}"></iframe>`;
  });
  return `${html.slice(0, start)}<body>${frames.join('')}</body></html>`;
}
