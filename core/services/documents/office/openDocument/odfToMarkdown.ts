import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlElement,
  xmlDocument,
} from '../../../../utils/xml';
import { zipOf } from '../../containers/zip';
import { escapeInline, escapeLine, markdownTable, withNotes } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { canInline, entryAtAddress, pictureBlock } from '../archiveEntries';
import { choosePictures } from './choosePictures';
import { markRaised } from './markRaised';
import { odfInline } from './odfInline';
import { readContent } from './readContent';
import { takeNotes } from './takeNotes';

/** Elements that only hold others. What is named neither here nor in `blocksOf` is left out. */
const WRAPPERS = new Set(['section', 'text-box', 'custom-shape', 'g', 'presentation', 'text', 'body']);

interface Place {
  /** How many lists lie around it. */
  readonly depth: number;
  readonly picture: (address: string) => Promise<string>;
}

/** Texts and presentations. */
export async function odfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const zip = await zipOf(bytes);
  const document = await xmlDocument(await readContent(zip));
  const [body] = descendants(document, 'body');
  const notes = body ? takeNotes(body) : [];
  markRaised(document);
  const entryOf = (address: string) => entryAtAddress('content.xml', address);
  if (body) choosePictures(body, (address) => canInline(zip, entryOf(address)), budget);
  const picture = (address: string) => pictureBlock(zip, entryOf(address), budget);
  const read = async (parent: XmlElement) => (await odfBlocks(parent, { depth: 0, picture })).join('\n\n');
  const markdown = body ? await read(body) : '';
  if (!markdown) throw new Error('文档里没有内容');
  const noteTexts: string[] = [];
  for (const note of notes) noteTexts.push(await read(note));
  return { markdown: withNotes(markdown, noteTexts) };
}

async function odfBlocks(parent: XmlElement, place: Place): Promise<string[]> {
  const blocks: string[][] = [];
  for (const child of elementChildren(parent)) blocks.push(await blocksOf(child, place));
  return blocks.flat().filter(Boolean);
}

async function blocksOf(element: XmlElement, place: Place): Promise<string[]> {
  const name = localName(element);
  switch (name) {
    case 'h':
      return [heading(element)];
    case 'p':
      return paragraph(element, place);
    case 'list':
      return [...(await listOpening(element, place)), await list(element, place)];
    case 'table':
      return [await table(element, place)];
    case 'page':
      return [`## ${escapeInline(attr(element, 'name') || '幻灯片')}`, ...(await odfBlocks(element, place))];
    case 'image':
      return [await place.picture(attr(element, 'href') ?? '')];
    case 'frame':
      return elementChildren(element).length > 0 ? odfBlocks(element, place) : [element.textContent ?? ''];
    default:
      return WRAPPERS.has(name) ? odfBlocks(element, place) : [];
  }
}

function heading(element: XmlElement): string {
  const level = Math.min(6, Math.max(1, Number(attr(element, 'outline-level')) || 1) + 1);
  const text = odfInline(element).trim();
  return text && `${'#'.repeat(level)} ${escapeInline(text)}`;
}

async function paragraph(element: XmlElement, place: Place): Promise<string[]> {
  const blocks = [odfInline(element).trim().split('\n').map(escapeLine).join('\n')];
  for (const image of descendants(element, 'image'))
    blocks.push(await place.picture(attr(image, 'href') ?? ''));
  return blocks;
}

/** The paragraphs without a bullet or number that may open a list. */
async function listOpening(element: XmlElement, place: Place): Promise<string[]> {
  const [opening] = childrenNamed(element, 'list-header');
  return opening ? odfBlocks(opening, { ...place, depth: place.depth + 1 }) : [];
}

async function list(element: XmlElement, place: Place): Promise<string> {
  const items: string[] = [];
  for (const item of childrenNamed(element, 'list-item')) {
    const blocks = await odfBlocks(item, { ...place, depth: place.depth + 1 });
    // Slides wrap a deeper level in an item without text of its own, which would show as a second bullet.
    const isWrapper = elementChildren(item).map(localName)[0] === 'list';
    const marker = isWrapper ? '' : `${'  '.repeat(place.depth)}- `;
    items.push(marker + blocks.join('\n'));
  }
  return items.join('\n');
}

function childrenNamed(element: XmlElement, name: string): XmlElement[] {
  return elementChildren(element).filter((child) => localName(child) === name);
}

async function table(element: XmlElement, place: Place): Promise<string> {
  const rows: string[][] = [];
  for (const row of rowsOf(element)) {
    const cells: string[] = [];
    for (const cell of elementChildren(row)) cells.push(await cellText(cell, place));
    rows.push(cells);
  }
  return markdownTable(rows);
}

/** Without those of a table inside of a cell. Header rows and groups of rows have an element around them. */
function rowsOf(element: XmlElement): XmlElement[] {
  return elementChildren(element).flatMap((child) => {
    const name = localName(child);
    if (name === 'table-row') return [child];
    return /^table-(?:header-rows|row-group|rows)$/.test(name) ? rowsOf(child) : [];
  });
}

/** A cell that a merged one covers is there, and empty. */
async function cellText(cell: XmlElement, { picture }: Place): Promise<string> {
  const lines = descendants(cell, 'p').map((paragraph) => escapeInline(odfInline(paragraph)));
  for (const image of descendants(cell, 'image')) lines.push(await picture(attr(image, 'href') ?? ''));
  return lines.filter(Boolean).join('\n');
}
