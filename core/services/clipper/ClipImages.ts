import path from 'node:path';
import { readLimitedBody } from '../../utils/readLimitedBody';
import type { ImageService } from '../images/ImageService';
import { download, LocalAddress, readMediaType } from './download';

const MAX_IMAGES = 40;
const MAX_IMAGE_BYTES = 10 * 1024 * 1024;
const DOWNLOADS_AT_ONCE = 4;
const IMAGE_EXT = new Map([
  ['image/png', '.png'],
  ['image/jpeg', '.jpg'],
  ['image/jpg', '.jpg'],
  ['image/gif', '.gif'],
  ['image/webp', '.webp'],
  ['image/svg+xml', '.svg'],
  ['image/avif', '.avif'],
]);
const EXTENSIONS = new Set([...IMAGE_EXT.values(), '.jpeg']);

/** Text and address, each with one level of its own brackets. The lengths keep hostile text from taking minutes. */
const IMAGE =
  /!\[((?:\\.|[^[\]\\]|\[[^[\]]*\]){0,500})\]\((https?:\/\/(?:\\\S|[^\s()\\]|\([^\s()]*\)){1,4000})(?:\s+"(?:\\.|[^"\\]){0,1000}")?\)/;
/** Escaped or in code, the same signs are only text. */
const TEXT =
  /\\[\s\S]|^[\t >\d.-]*(?<fence>`{3,})[^`\n]*\n[\s\S]*?^[\t >]*\k<fence>$|(?<!`)(?<ticks>`+)(?!`).*?(?<!`)\k<ticks>(?!`)/;
const IMAGE_OR_TEXT = new RegExp(`${IMAGE.source}|${TEXT.source}`, 'gim');

/** Copies the pictures of a clip: pages vanish, and many hosts show their pictures nowhere else. */
export class ClipImages {
  constructor(private readonly images: Pick<ImageService, 'saveImage'>) {}

  /** Pictures that cannot be had keep their address, unless a note may not ask it either. */
  async localizeImages(markdown: string, pageUrl: string) {
    const found = new Set(Array.from(markdown.matchAll(IMAGE_OR_TEXT)).flatMap(([, , url]) => url ?? []));
    const urls = [...found].slice(0, MAX_IMAGES);
    const queue = urls.values();
    const stored = new Map<string, string>();
    const work = async () => {
      for (const url of queue) {
        const local = await this.downloadImage(url.replace(/\\([()])/g, '$1'), pageUrl);
        if (local !== null) stored.set(url, local);
      }
    };
    await Promise.all(Array.from({ length: DOWNLOADS_AT_ONCE }, work));
    return {
      markdown: markdown.replace(IMAGE_OR_TEXT, (image, text: string, url = '') => {
        const local = stored.get(url);
        if (local === '') return text;
        return local ? `![${text}](${local})` : image;
      }),
      localized: [...stored.values()].filter(Boolean).length,
      total: urls.length,
    };
  }

  /**
   * Answers the path of the copy, or an empty one where the page may not lead. It sends no referrer, which hosts accept
   * that refuse a foreign one.
   */
  async downloadImage(url: string, pageUrl: string): Promise<string | null> {
    try {
      return await download(url, { headers: { 'User-Agent': 'Mozilla/5.0' }, pageUrl }, async (response) => {
        const extension = response.ok && chooseExtension(readMediaType(response).toLowerCase(), url);
        const bytes = extension && (await readLimitedBody(response, MAX_IMAGE_BYTES));
        return bytes && bytes.length > 0 ? this.images.saveImage(bytes, `clip${extension}`) : null;
      });
    } catch (error) {
      return error instanceof LocalAddress ? '' : null; // the clip's result counts what is missing
    }
  }
}

function chooseExtension(type: string, url: string): string | undefined {
  if (/html|json/.test(type)) return undefined; // the login page of a site that shows its pictures to members only
  const named = path.posix.extname(new URL(url).pathname).toLowerCase();
  const known = IMAGE_EXT.get(type) ?? (EXTENSIONS.has(named) ? named : undefined);
  return known ?? (type.startsWith('image/') ? '.jpg' : undefined);
}

export function removeImages(markdown: string): string {
  return markdown.replace(/!\[[^[\]]*\]\([^()]*\)/g, '');
}
