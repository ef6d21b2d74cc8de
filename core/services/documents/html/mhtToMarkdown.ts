import { decodeBuffer, type ImageBudget } from '../textUtils';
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
  const page = parts.find(({ type }) => type === 'text/html');
  if (!page) throw new Error('MHT 文件里没有网页内容');

  const charset = /charset\s*=\s*["']?([\w-]+)/i.exec(page.headers.get('content-type') ?? '')?.[1];
  const html = decodeBuffer(page.body, charset ?? declaredCharset(page.body));
  const resolveImage = createResolver(indexImages(parts), page.headers.get('content-location'), budget);
  return htmlToMarkdown(html, { budget, preferArticle, resolveImage });
}

function indexImages(parts: readonly ArchivePart[]): ReadonlyMap<string, ArchivePart> {
  const images = new Map<string, ArchivePart>();
  for (const part of parts.filter(({ type }) => type.startsWith('image/'))) {
    const location = part.headers.get('content-location');
    const id = part.headers.get('content-id');
    if (location) images.set(location, part);
    if (id) images.set(`cid:${id.replace(/[<>]/g, '')}`, part);
  }
  return images;
}

/** An image counts against the budget once, however often the page shows it. */
function createResolver(
  images: ReadonlyMap<string, ArchivePart>,
  pageUrl: string | undefined,
  budget: ImageBudget,
): ImageResolver {
  const inlined = new Map<ArchivePart, string | null>();
  return (source) => {
    const absolute = URL.canParse(source, pageUrl) ? new URL(source, pageUrl).href : source;
    const part = images.get(source) ?? images.get(absolute);
    if (!part) return null;
    if (!inlined.has(part)) inlined.set(part, budget.dataUrl(part.body, part.type));
    return inlined.get(part);
  };
}
