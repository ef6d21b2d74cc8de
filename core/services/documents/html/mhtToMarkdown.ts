/*
 * Takes the first HTML part of a web archive as the page and passes it to `htmlToMarkdown`. One
 * index of the parts, by location and by ID, serves both frames and images. No folder is passed
 * on, so nothing is read from the disk.
 */
import { toAbsolute } from '../../../../common/html/pictures';
import { recognisePicture } from '../../images/imageTypes';
import { decodeBuffer, type ImageBudget, mimeOfName } from '../textUtils';
import type { Converted } from '../types';
import { declaredCharset } from './charset';
import { type HtmlOptions, htmlToMarkdown } from './htmlToMarkdown';
import type { ImageResolver } from './images';
import { type ArchivePart, readWebArchive } from './webArchive';

export async function mhtToMarkdown(
  bytes: Uint8Array,
  { budget, preferArticle }: Pick<HtmlOptions, 'budget' | 'preferArticle'>,
): Promise<Required<Converted>> {
  const parts = readWebArchive(bytes);
  const page = parts.find(isPage);
  if (!page) throw new Error('MHT 文件里没有网页内容');

  const base = page.headers.get('content-location') ?? '';
  const named = indexParts(parts, base);
  const findPart = (address: string) => named.get(address) ?? named.get(toAbsolute(address, base));
  const findPage = async (address: string) => {
    const part = findPart(address);
    if (!part || !isPage(part)) return undefined;
    // A frame without a location borrows that of the page, so its relative addresses still
    // resolve.
    return { html: decodePage(part), base: part.headers.get('content-location') ?? base };
  };
  return htmlToMarkdown(decodePage(page), {
    budget,
    preferArticle,
    resolveImage: createResolver(findPart, budget),
    inner: { findPage, base },
  });
}

function isPage({ type }: ArchivePart): boolean {
  return type === 'text/html';
}

function decodePage({ headers, body }: ArchivePart): string {
  // The header goes before what the body declares about itself.
  const charset = /charset\s*=\s*["']?([\w-]+)/i.exec(headers.get('content-type') ?? '')?.[1];
  return decodeBuffer(body, charset ?? declaredCharset(body));
}

function indexParts(parts: readonly ArchivePart[], base: string): ReadonlyMap<string, ArchivePart> {
  const named = new Map<string, ArchivePart>();
  for (const part of parts) {
    const location = part.headers.get('content-location');
    const id = part.headers.get('content-id');
    // Where two parts share an address, the later one wins.
    if (location) named.set(location, part).set(toAbsolute(location, base), part);
    if (id) named.set(`cid:${id.replace(/[<>]/g, '')}`, part);
  }
  return named;
}

/** An image counts against the budget once, however often the page shows it. */
function createResolver(
  findPart: (address: string) => ArchivePart | undefined,
  budget: ImageBudget,
): ImageResolver {
  // Keyed by part, so different spellings of an address share one entry. A refusal is kept as
  // null, and `has` prevents a second request.
  const inlined = new Map<ArchivePart, string | null>();
  return (source) => {
    const part = findPart(source);
    if (!part) return null;
    if (!inlined.has(part)) inlined.set(part, budget.dataUrl(part.body, findType(part)));
    return inlined.get(part);
  };
}

/** Some servers call their pictures files. */
function findType({ type, body }: ArchivePart): string | null {
  return type.startsWith('image/') ? type : mimeOfName(recognisePicture(body) ?? '');
}
