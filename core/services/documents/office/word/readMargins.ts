/*
 * Follows the references in the document's main part to its headers and footers and turns each
 * into plain text. Relationships give the path of each part, oneForm strips what stands there
 * twice, and a walk down the XML tree collects the text. Pictures are only counted, into the
 * budget that the caller passes in.
 */
import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlDocument,
  type XmlElement,
  type XmlNode,
  xmlDocument,
} from '../../../../utils/xml';
import type { ZipView } from '../../containers/zip';
import { type ImageBudget, type Margins, PAGE_SIGN } from '../../textUtils';
import { relationships } from '../relationships';
import { oneForm } from './oneForm';

const DOCUMENT = /^word\/document\d*\.xml$/;
const REFERENCE = /<w:(header|footer)Reference\s([^>]*)>/g;
/**
 * Elements that stand for a single character. The walk looks here only for names that have no case
 * of their own.
 */
const SIGNS: ReadonlyMap<string, string> = new Map([
  ['tab', '\t'],
  ['ptab', '\t'],
  ['br', '\n'],
  ['cr', '\n'],
  ['noBreakHyphen', '\u2011'],
]);
const PAGE_FIELD = /^\s*(?:PAGE|NUMPAGES|SECTIONPAGES)\b/i;

/** The headers and footers of a Word file, which the library leaves out. Their pictures, such as a letterhead's, aren't shown. */
export async function readMargins(zip: ZipView, budget: ImageBudget): Promise<Margins> {
  const name = Array.from(zip.sizes.keys()).find((entry) => DOCUMENT.test(entry)) ?? '';
  const document = (await zip.text(name)) ?? '';
  // Those of another kind stay in the file when they are no longer shown.
  const shown = new Map([
    ['default', true],
    ['first', hasSetting(document, 'titlePg')],
    ['even', hasSetting((await zip.text('word/settings.xml')) ?? '', 'evenAndOddHeaders')],
  ]);
  const related = await relationships(zip, name);
  const texts = { header: new Map<string, string>(), footer: new Map<string, string>() };
  const pictures = new Set<string>();
  for (const [, kind, attributes = ''] of document.matchAll(REFERENCE)) {
    const read = (attribute: string) => new RegExp(`${attribute}="([^"]*)"`).exec(attributes)?.[1] ?? '';
    const path = related.get(read('r:id'))?.path ?? '';
    const found = texts[kind === 'header' ? 'header' : 'footer'];
    // Sections may share a part, so each path is read once per kind. A type that the map lacks
    // gives undefined, not false, and is still read.
    if (found.has(path) || shown.get(read('w:type')) === false) continue;
    const part = await readPart(zip, path);
    // A part without content is kept as an empty text, so a later reference to it doesn't read it
    // again.
    found.set(path, part ? textOf(part) : '');
    for (const picture of await findPictures(zip, path, part)) pictures.add(picture);
  }
  // The set holds paths, so a logo used by several headers counts once.
  budget.skipped += pictures.size;
  return {
    headers: Array.from(texts.header.values()).join('\n'),
    footers: Array.from(texts.footer.values()).join('\n'),
  };
}

function hasSetting(part: string, name: string): boolean {
  // The bare element means on: <w:titlePg/> matches, <w:titlePg w:val="0"/> doesn't. One match
  // anywhere in the part is enough.
  return new RegExp(`<w:${name}(?![^>]*"(?:0|false|off)")[\\s/>]`).test(part);
}

async function readPart(zip: ZipView, path: string): Promise<XmlDocument | null> {
  const part = await zip.text(path);
  return part ? xmlDocument(oneForm(part)) : null;
}

async function findPictures(zip: ZipView, path: string, part: XmlDocument | null): Promise<string[]> {
  const ids = [
    ...descendants(part, 'blip').map((picture) => attr(picture, 'embed')),
    ...descendants(part, 'imagedata').map((picture) => attr(picture, 'id')),
  ];
  if (ids.length === 0) return [];
  const related = await relationships(zip, path);
  // An id without a relationship drops out here and isn't counted.
  return ids.flatMap((id) => related.get(id ?? '')?.path ?? []);
}

/** With a sign for each page's number, whose field holds that of one page. */
function textOf(part: XmlDocument): string {
  // True from a page field's instruction to its end mark, across runs and paragraphs. With PAGE, a
  // stored "3" and the end, only the sign comes out.
  let isPageNumber = false;
  const readAll = (parent: XmlNode) => elementChildren(parent).map(read).join('');
  function read(element: XmlElement): string {
    const name = localName(element);
    switch (name) {
      case 't':
        return isPageNumber ? '' : (element.textContent ?? '');
      case 'instrText':
        if (isPageNumber || !PAGE_FIELD.test(element.textContent ?? '')) return '';
        isPageNumber = true;
        return PAGE_SIGN;
      case 'fldChar':
        if (attr(element, 'fldCharType') === 'end') isPageNumber = false;
        return '';
      case 'fldSimple':
        return PAGE_FIELD.test(attr(element, 'instr') ?? '') ? PAGE_SIGN : readAll(element);
      // A watermark.
      case 'textpath':
        return `\n${attr(element, 'string') ?? ''}\n`;
      case 'p':
      case 'tr':
        return `\n${readAll(element)}\n`;
      case 'tc':
        // Paragraphs in a cell bring line ends, which would split the row: "\nA\n\nB\n" becomes "
        // A B " and a tab.
        return `${readAll(element).replace(/\s+/g, ' ')}\t`;
      case 'sdt':
        return isUnfilled(element) ? '' : readAll(element);
      // Its tabs are places, not text.
      case 'pPr':
      case 'moveFrom':
        return '';
      default:
        // Only child elements are visited, so text outside the cases above, such as deleted text
        // in delText, is left out.
        return SIGNS.get(name) ?? readAll(element);
    }
  }
  return readAll(part);
}

/** A field that still shows "[Type here]". */
function isUnfilled(field: XmlElement): boolean {
  // Relies on the properties being the field's first child.
  const [properties] = elementChildren(field);
  return elementChildren(properties).some((property) => localName(property) === 'showingPlcHdr');
}
