import { fenceCode } from '../../../../../common/markdown/fenceCode';
import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlElement,
  xmlDocument,
} from '../../../../utils/xml';
import { zipOf } from '../../containers/zip';
import {
  escapeInline,
  escapeLine,
  labelComments,
  markdownTable,
  showSigns,
  textToMarkdown,
  withMargins,
  withNotes,
  withoutLinks,
} from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { canInline, entryAtAddress, pictureBlock, xmlEntry } from '../archiveEntries';
import { choosePictures } from './choosePictures';
import { findCode } from './findCode';
import { ItemNumbers } from './ItemNumbers';
import { markLooks } from './markLooks';
import { odfInline } from './odfInline';
import { readContent } from './readContent';
import { readFormulas } from './readFormulas';
import { readMargins } from './readMargins';
import { takeComments, takeNotes } from './takeNotes';

/** Elements that only hold others. What is named neither here nor in `blocksOf` is left out. */
const WRAPPERS = new Set(['section', 'text-box', 'custom-shape', 'g', 'presentation', 'text', 'body']);

const EMPTY = '文档里没有内容';

interface Context {
  readonly numbers: ItemNumbers;
  readonly picture: (address: string) => Promise<string>;
  readonly isCode: (element: XmlElement) => boolean;
}

/** Texts and presentations. */
export async function odfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const zip = await zipOf(bytes);
  const document = await xmlDocument(await readContent(zip));
  const [body] = descendants(document, 'body');
  if (!body) throw new Error(EMPTY);
  const styles = await xmlEntry(zip, 'styles.xml');
  const comments = textToMarkdown(labelComments(takeComments(body)));
  const notes = takeNotes(body);
  for (const part of [document, styles]) if (part) markLooks(part);
  const entryOf = (address: string) => entryAtAddress('content.xml', address);
  await readFormulas(body, zip);
  choosePictures(body, (address) => canInline(zip, entryOf(address)), budget);
  const numbers = new ItemNumbers([document, styles]);
  const picture = (address: string) => pictureBlock(zip, entryOf(address), budget);
  const isCode = findCode([document, styles]);
  async function read(parent: XmlElement): Promise<string[]> {
    numbers.count(parent);
    return odfBlocks(parent, { numbers, picture, isCode });
  }
  const text = [...(await read(body)), comments].filter(Boolean).join('\n\n');
  const noteTexts: string[] = [];
  for (const note of notes) noteTexts.push((await read(note)).join('\n\n'));
  const markdown = showSigns(withMargins(withNotes(text, noteTexts), readMargins(document, styles, budget)));
  if (!markdown) throw new Error(EMPTY);
  return { markdown };
}

async function odfBlocks(parent: XmlElement, context: Context): Promise<string[]> {
  const blocks: string[][] = [];
  const code: string[] = [];
  const endCode = () => {
    if (code.length > 0) blocks.push([fenceCode(withoutLinks(code.splice(0).join('\n').trimEnd()))]);
  };
  for (const child of elementChildren(parent)) {
    const isGap = code.length > 0 && localName(child) === 'p' && descendants(child, 'image').length === 0;
    if (context.isCode(child) || (isGap && !odfInline(child).trim())) {
      code.push(odfInline(child));
      continue;
    }
    endCode();
    blocks.push(await blocksOf(child, context));
  }
  endCode();
  return blocks.flat().filter(Boolean);
}

async function blocksOf(element: XmlElement, context: Context): Promise<string[]> {
  const name = localName(element);
  switch (name) {
    case 'h':
    case 'p':
      return paragraph(element, context);
    case 'list':
      return [...(await listOpening(element, context)), await list(element, context)];
    case 'table':
      return [await table(element, context)];
    case 'page':
      return page(element, context);
    case 'image':
      return [await context.picture(attr(element, 'href') ?? '')];
    case 'frame':
      // On a slide. The field in it would read "<number>".
      if (attr(element, 'class') === 'page-number') return [];
      return elementChildren(element).length > 0 ? odfBlocks(element, context) : [element.textContent ?? ''];
    default:
      return WRAPPERS.has(name) ? odfBlocks(element, context) : [];
  }
}

async function page(element: XmlElement, context: Context): Promise<string[]> {
  const name = inOneLine(attr(element, 'name') || '幻灯片');
  const [first = '', ...others] = await odfBlocks(element, context);
  // Many are named after the title that stands on them.
  return [`## ${escapeInline(name)}`, inOneLine(first) === escapeLine(name) ? '' : first, ...others];
}

function inOneLine(text: string): string {
  return text.trim().replace(/\s+/g, ' ');
}

function heading(element: XmlElement): string {
  const level = Math.min(6, Math.max(1, Number(attr(element, 'outline-level')) || 1) + 1);
  const text = odfInline(element).trim();
  return text && `${'#'.repeat(level)} ${escapeInline(text)}`;
}

async function paragraph(element: XmlElement, context: Context): Promise<string[]> {
  const boxes = takeBoxes(element);
  const isHeading = localName(element) === 'h';
  const blocks = [
    isHeading ? heading(element) : odfInline(element).trim().split('\n').map(escapeLine).join('\n'),
  ];
  for (const image of descendants(element, 'image'))
    blocks.push(await context.picture(attr(image, 'href') ?? ''));
  for (const box of boxes) blocks.push(...(await odfBlocks(box, context)));
  return blocks;
}

/** Text boxes and shapes have paragraphs of their own. A picture with its caption is one, too. */
function takeBoxes(element: XmlElement): XmlElement[] {
  const boxes = ['text-box', 'custom-shape'].flatMap((name) => descendants(element, name));
  for (const box of boxes) box.parentNode?.removeChild(box);
  return boxes;
}

/** The paragraphs without a bullet or number that may open a list. */
async function listOpening(element: XmlElement, context: Context): Promise<string[]> {
  const [opening] = childrenNamed(element, 'list-header');
  return opening ? odfBlocks(opening, context) : [];
}

async function list(element: XmlElement, context: Context): Promise<string> {
  const items: string[] = [];
  let marker = '- ';
  for (const item of childrenNamed(element, 'list-item')) {
    const text = (await odfBlocks(item, context)).join('\n');
    const number = context.numbers.of(item);
    // Slides wrap a deeper level in an item without text of its own, which would show as a second bullet.
    const isWrapper = elementChildren(item).map(localName)[0] === 'list';
    if (!isWrapper) marker = number === undefined ? '- ' : `${number}${context.numbers.signOf(item)} `;
    const indent = ' '.repeat(marker.length);
    items.push((isWrapper ? indent : marker) + text.replace(/\n(?=.)/g, `\n${indent}`));
  }
  return items.join('\n');
}

function childrenNamed(element: XmlElement, name: string): XmlElement[] {
  return elementChildren(element).filter((child) => localName(child) === name);
}

async function table(element: XmlElement, context: Context): Promise<string> {
  const rows: string[][] = [];
  for (const row of rowsOf(element)) {
    const cells: string[] = [];
    for (const cell of elementChildren(row)) cells.push(await cellText(cell, context));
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
async function cellText(cell: XmlElement, { picture }: Context): Promise<string> {
  for (const box of takeBoxes(cell)) cell.appendChild(box);
  const lines = paragraphsOf(cell).map((paragraph) => escapeInline(odfInline(paragraph)));
  for (const image of descendants(cell, 'image')) lines.push(await picture(attr(image, 'href') ?? ''));
  return lines.filter(Boolean).join('\n');
}

/** With headings, which stand in the columns of many letters and leaflets. */
function paragraphsOf(element: XmlElement): XmlElement[] {
  return elementChildren(element).flatMap((child) =>
    /^[ph]$/.test(localName(child)) ? [child] : paragraphsOf(child),
  );
}
