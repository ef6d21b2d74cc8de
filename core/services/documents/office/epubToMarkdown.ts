import { attr, descendants, type XmlDocument } from '../../../utils/xml';
import { type ZipView, zipOf } from '../containers/zip';
import { isReadyImage } from '../html/images';
import { decodeHtml, htmlToMarkdown } from '../htmlConverter';
import type { ImageBudget } from '../textUtils';
import type { Converted, WithBudget } from '../types';
import { entryAtAddress, inlineEntry, xmlEntry } from './archiveEntries';

/** Chapters are XML, where any element may be closed like that. Read as HTML, it would go on to the chapter's end. */
const SELF_CLOSED =
  /<(?!(?:area|base|br|col|embed|hr|img|input|link|meta|param|source|track|wbr)[\s/])([a-z][\w:-]*)(\s(?:[^<>]*["'\s])?)?\/>/gi;

/** Covers and other full pages are often drawings that hold a picture and nothing else. */
const DRAWN_PICTURE = /<svg\b[^>]*>\s*<image\b[^>]*?\bhref=["']([^"']+)["'][^>]*>\s*<\/image>\s*<\/svg>/gi;

/** Many books leave it to their style sheet to raise the mark of a note. */
const NOTE_MARK = /<a\s[^>]*\b(?:noteref|footnote-ref(?:erence)?)\b[^>]*>\d+<\/a>/g;
const WAY_BACK = /<a\s[^>]*>↩\ufe0e?<\/a>/g;
/** The notes can stand in a file of their own. */
const OTHER_FILE = /(<a\s[^>]*href=["'])[^"':#]+(?=#)/g;

export async function epubToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const zip = await zipOf(bytes);
  const [rootfile] = descendants(await xmlEntry(zip, 'META-INF/container.xml'), 'rootfile');
  const packagePath = attr(rootfile, 'full-path');
  const book = packagePath && (await xmlEntry(zip, packagePath));
  if (!book) throw new Error('不是有效的 EPUB 电子书');

  const names = readingOrder(book, packagePath);
  const encrypted = await findEncrypted(zip);
  if (names.some((name) => encrypted.has(name))) throw new Error('这本电子书有版权保护，无法读取');

  const chapters: string[] = [];
  for (const name of names) {
    const chapter = await readChapter(zip, name, budget);
    if (chapter) chapters.push(chapter);
  }
  if (chapters.length === 0) throw new Error('电子书里没有正文');
  const [title] = descendants(book, 'title');
  return { title: title?.textContent?.trim() ?? '', markdown: chapters.join('\n\n---\n\n') };
}

/** Of a book that anybody can read, it can be the fonts. */
async function findEncrypted(zip: ZipView): Promise<ReadonlySet<string>> {
  const list = await xmlEntry(zip, 'META-INF/encryption.xml');
  const references = list ? descendants(list, 'CipherReference') : [];
  return new Set(references.map((reference) => entryAtAddress('', attr(reference, 'URI') ?? '')));
}

function readingOrder(book: XmlDocument, packagePath: string): string[] {
  const addresses = new Map(descendants(book, 'item').map((item) => [attr(item, 'id'), attr(item, 'href')]));
  return descendants(book, 'itemref').flatMap((reference) => {
    const address = addresses.get(attr(reference, 'idref'));
    return address ? [entryAtAddress(packagePath, address)] : [];
  });
}

async function readChapter(zip: ZipView, name: string, budget: ImageBudget): Promise<string> {
  const contents = await zip.read(name);
  if (!contents) return '';
  const resolveImage = (source: string) =>
    isReadyImage(source)
      ? source
      : inlineEntry(zip, entryAtAddress(name, source.replace(/[?#].*/s, '')), budget);
  const html = decodeHtml(contents)
    .replace(SELF_CLOSED, '<$1$2></$1>')
    .replace(DRAWN_PICTURE, '<img src="$1">')
    .replace(WAY_BACK, '')
    .replace(OTHER_FILE, '$1')
    .replace(NOTE_MARK, '<sup>$&</sup>');
  const { markdown } = await htmlToMarkdown(html, { budget, preferArticle: false, resolveImage });
  return markdown;
}
