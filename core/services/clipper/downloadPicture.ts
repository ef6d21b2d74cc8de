import path from 'node:path';
import { readLimitedBody } from '../../utils/readLimitedBody';
import { download, readMediaType } from './download';

interface DownloadedPicture {
  readonly bytes: Buffer;
  readonly extension: string;
}

const MAX_BYTES = 10 * 1024 * 1024;
const EXTENSION_OF_TYPE = new Map([
  ['image/png', '.png'],
  ['image/jpeg', '.jpg'],
  ['image/jpg', '.jpg'],
  ['image/gif', '.gif'],
  ['image/webp', '.webp'],
  ['image/svg+xml', '.svg'],
  ['image/avif', '.avif'],
]);
const EXTENSIONS = new Set([...EXTENSION_OF_TYPE.values(), '.jpeg']);

/**
 * Fetches a picture that a page names, or fails. It sends no referrer, which hosts accept that refuse a foreign one. Of a page
 * without an address nothing on this computer or its network is fetched.
 */
export function downloadPicture(url: string, pageUrl = 'about:blank'): Promise<DownloadedPicture> {
  return download(url, { headers: { 'User-Agent': 'Mozilla/5.0' }, pageUrl }, async (response) => {
    const extension = response.ok && chooseExtension(readMediaType(response).toLowerCase(), url);
    const bytes = extension && (await readLimitedBody(response, MAX_BYTES));
    if (!extension || !bytes || bytes.length === 0) throw new Error('网页没有给出图片');
    return { bytes, extension };
  });
}

function chooseExtension(type: string, url: string): string | undefined {
  if (/html|json/.test(type)) return undefined; // the login page of a site that shows its pictures to members only
  const named = path.posix.extname(new URL(url).pathname).toLowerCase();
  const known = EXTENSION_OF_TYPE.get(type) ?? (EXTENSIONS.has(named) ? named : undefined);
  return known ?? (type.startsWith('image/') ? '.jpg' : undefined);
}
