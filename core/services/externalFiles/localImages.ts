import { readFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { MB } from '../../../common/byteSizes';
import { decodePercent } from '../../../common/markdown/decodePercent';
import type { ExternalPreview } from '../../../common/types/files/externalFile';
import { MAX_IMAGE_BYTES, MAX_IMAGES_TOTAL, mimeOfName } from '../documents/textUtils';

/** Each mention of an image repeats all of it, and a text of some hundred million characters fails to reach the page. */
const MAX_INLINED_CHARACTERS = 128 * MB;

/** It ends where the next one would begin, so no stretch of the text is searched for more than one image. */
const targetOf = (letter: string) => String.raw`(?:(?!\]\()${letter}){1,4096}`;
/** Copies are called "a(1).png". */
const TARGET = `<${targetOf('[^>]')}>|${targetOf(String.raw`(?:\([^\s()]*\)|[^\s)])`)}`;

/**
 * ![text](target "title"). What only begins like an image is taken as well: otherwise a text of many such beginnings
 * would be searched to its end from each of them, which takes hours.
 */
const MARKDOWN_IMAGE = new RegExp(
  String.raw`!\[([^\]]*)(?:$|\](?:\(\s*(${TARGET})(?:\s+(?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'))?\s*\))?)`,
  'g',
);
/** `[logo]: logo.png`, by which a picture can be named. */
const DEFINITION = /^( {0,3}\[(?!\^)[^\]\n]+\]:[ \t]*)(<[^<>\n]+>|[^\s<]\S*)/gm;
const HTML_IMAGE = /<img\b[^>]*/gi;
const HTML_SOURCE = /(\ssrc=["'])([^"']*)(?=["'])/i;

/** Puts the images from the disk into the text, as pages may not load files. `folder` is where the text lies. */
export function inlineLocalImages(markdown: string, folder: string): ExternalPreview {
  const images = new InlinedImages(folder);
  const content = markdown
    .replace(MARKDOWN_IMAGE, (image: string, text: string, target?: string) => {
      const url = target && images.getDataUrl(target);
      return url ? `![${text}](${url})` : image;
    })
    .replace(DEFINITION, (line: string, name: string, target: string) => {
      const url = images.getDataUrl(target);
      return url ? name + url : line;
    })
    .replace(HTML_IMAGE, (tag) =>
      tag.replace(HTML_SOURCE, (source: string, start: string, target: string) => {
        const url = images.getDataUrl(target);
        return url ? start + url : source;
      }),
    );
  return { content, missingImages: images.missing };
}

class InlinedImages {
  missing = 0;
  private bytes = 0;
  private characters = 0;
  private readonly urls = new Map<string, string | null>();

  constructor(private readonly folder: string) {}

  /** Null for what stays a link. */
  getDataUrl(target: string): string | null {
    const file = locateImage(target, this.folder);
    const mimeType = file && mimeOfName(path.extname(file));
    if (!mimeType) return null;

    const known = this.urls.get(file);
    const url = known === undefined ? this.read(file, mimeType) : known;
    this.urls.set(file, url);
    if (url === null || this.characters + url.length > MAX_INLINED_CHARACTERS) return null;
    this.characters += url.length;
    return url;
  }

  private read(file: string, mimeType: string): string | null {
    try {
      // An error for each missing one takes ten times as long, and a text can name a million.
      const status = statSync(file, { throwIfNoEntry: false });
      if (!status) return this.countMissing();
      const fits = status.size <= MAX_IMAGE_BYTES && this.bytes + status.size <= MAX_IMAGES_TOTAL;
      if (!status.isFile() || !fits) return null;
      const url = `data:${mimeType};base64,${readFileSync(file, 'base64')}`;
      this.bytes += status.size;
      return url;
    } catch {
      return this.countMissing();
    }
  }

  private countMissing(): null {
    this.missing += 1;
    return null;
  }
}

/** The file that an image's target means; null when it means none on this computer. */
export function locateImage(target: string, folder: string): string | null {
  const place = readPlace(target);
  return place === null ? null : path.resolve(folder, place);
}

/** The path that a target names, from where its text lies. */
export function readPlace(target: string): string | null {
  const bare = target.trim().replace(/^</, '').replace(/>$/, '');
  const place = /^file:\/\//i.test(bare) ? readFileUrl(bare) : decodePercent(bare);
  // Two slashes of either kind begin a path on another computer, and Windows would log in there to look.
  if (place === null || /^(#|[\\/]{2})/.test(place)) return null;
  // On Windows, "C:/" looks like the scheme of an address.
  const isAddress = /^[a-z][a-z\d+.-]*:/i.test(place) && !path.isAbsolute(place);
  return isAddress ? null : place;
}

function readFileUrl(url: string): string | null {
  try {
    return fileURLToPath(url.replace(/%(?![\da-f]{2})/gi, '%25'));
  } catch {
    return null; // It names another computer or no path at all.
  }
}
