import { LEFT_OUT } from '../documents/textUtils/images';
import type { ImageService } from '../images/ImageService';
import { storeInlineImages } from '../transfer/importers/obsidian/storeInlineImages';
import { changeOutsideCode } from '../transfer/outsideCode';
import { LocalAddress } from './download';
import { downloadPicture } from './downloadPicture';

const MAX_IMAGES = 100;
const DOWNLOADS_AT_ONCE = 4;

/** One that can't be stored, since it is damaged or of an odd type. */
const INLINE_IMAGE = /!\[[^[\]\n]{0,1000}\]\(data:[^()\s]*(?:\s+"(?:\\.|[^"\\]){0,1000}")?\)/g;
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

  /** Those that the text carries in itself become files in any case, since nobody could write beside their data. */
  async storeImages(markdown: string, pageUrl: string, isDownloading: boolean) {
    let lost = 0;
    const leaveOut = () => {
      lost++;
      return LEFT_OUT;
    };
    const text = markdown.includes('](data:')
      ? await changeOutsideCode(await storeInlineImages(markdown, this.images), (visible) =>
          visible.replace(INLINE_IMAGE, leaveOut),
        )
      : markdown;
    if (!isDownloading) return { markdown: text, localized: 0, total: lost };
    const images = await this.localizeImages(text, pageUrl);
    return { ...images, total: images.total + lost };
  }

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
      total: found.size,
    };
  }

  /** Answers the path of the copy, or an empty one where the page may not lead. */
  async downloadImage(url: string, pageUrl: string): Promise<string | null> {
    try {
      const { bytes, extension } = await downloadPicture(url, pageUrl);
      return await this.images.saveImage(bytes, `clip${extension}`);
    } catch (error) {
      return error instanceof LocalAddress ? '' : null; // the clip's result counts what is missing
    }
  }
}

export function removeImages(markdown: string): string {
  return markdown.replace(/!\[[^[\]]*\]\([^()]*\)/g, '');
}
