import { fenceCode } from '../../../../../common/markdown/fenceCode';
import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlElement,
  type XmlNode,
} from '../../../../utils/xml';
import {
  escapeLine,
  holdFormula,
  PAGE_SIGN,
  PiecedText,
  plainTextTable,
  showSigns,
  withoutLinks,
} from '../../textUtils';
import { areNotes } from '../findListings';
import { formulaTex } from '../formulaTex';
import { FIXED_WIDTH } from '../word/markCode';
import { itemLabel } from './itemLabel';

/** The deepest that the format knows. */
const MAX_LEVEL = 8;
/** Others have icons in the same places, such as a calendar where Symbol has a sigma. */
const SIGN_FONT = /^(?:Symbol|Wingdings)/;

interface Shape {
  /** A subtitle counts too. */
  readonly isTitle: boolean;
  readonly texts: readonly string[];
  /** The texts as Markdown. */
  readonly lines: readonly string[];
}

/** What lies on a slide, with the members of each group in its place. */
export function ungrouped(tree: XmlElement | undefined): XmlElement[] {
  return elementChildren(tree).flatMap((child) =>
    localName(child) === 'grpSp' ? ungrouped(child) : [child],
  );
}

export function pptxShape(shape: XmlElement): Shape {
  const [placeholder] = descendants(shape, 'ph');
  const isTitle = /title/i.test(attr(placeholder, 'type') ?? '');
  const paragraphs = descendants(shape, 'p')
    .map((paragraph) => ({ text: paragraphText(paragraph).trim(), level: levelOf(paragraph), paragraph }))
    .filter(({ text }) => text);
  // Many templates begin their text on the third level. As many blanks without a point above would make it code.
  const above: {
    readonly level: number;
    readonly indent: string;
    readonly number?: number;
    readonly scheme?: string;
  }[] = [];
  const write = ({ text, level, paragraph }: (typeof paragraphs)[number]) => {
    const [numbering] = descendants(paragraph, 'buAutoNum');
    const count = numbering && (Number(attr(numbering, 'startAt')) || 1);
    const isItem =
      !isTitle && (placeholder || count !== undefined || descendants(paragraph, 'buChar').length > 0);
    let before: (typeof above)[number] | undefined;
    while ((above.at(-1)?.level ?? -1) >= (isItem ? level : 0)) before = above.pop();
    const { indent = '' } = above.at(-1) ?? {};
    const scheme = numbering && `${attr(numbering, 'type')} ${count}`;
    const goesOn = before?.level === level && before.scheme === scheme;
    const number = goesOn && before?.number ? before.number + 1 : count;
    const label = numbering && number ? itemLabel(numbering, number) : '';
    const marker = isItem ? `${indent}${label || (number ? `${number}.` : '-')} ` : '';
    // With a label, it is a paragraph.
    const inner = label ? indent : ' '.repeat(marker.length);
    if (isItem) above.push({ level, indent: inner, number, scheme });
    return marker + text.split('\n').map(escapeLine).join(`\n${inner}`);
  };
  const texts = paragraphs.map(({ text }) => text);
  if (!isTitle && isCode(shape, texts)) {
    const code = descendants(shape, 'p').map(runText).join('\n');
    return { isTitle, texts, lines: [fenceCode(withoutLinks(code.trimEnd()))] };
  }
  return {
    isTitle,
    texts,
    lines: paragraphs.map(write),
  };
}

/** The words of a shape that stands on every slide, without the number and the day; nothing for any other shape. */
export function pptxMargin(shape: XmlElement): string | undefined {
  const type = attr(descendants(shape, 'ph')[0], 'type') ?? '';
  if (type === 'sldNum') return '';
  if (!['dt', 'ftr', 'hdr'].includes(type)) return undefined;
  for (const field of descendants(shape, 'fld')) {
    const sign = attr(field, 'type') === 'slidenum' ? PAGE_SIGN : '';
    for (const text of descendants(field, 't')) text.textContent = sign;
  }
  return descendants(shape, 'p').map(paragraphText).join('\n');
}

/** Empty for a frame that holds something else. */
export function pptxTable(frame: XmlElement): string {
  const cellText = (cell: XmlElement) => descendants(cell, 'p').map(paragraphText).join('\n');
  const rows = descendants(descendants(frame, 'tbl')[0], 'tr');
  return plainTextTable(rows.map((row) => descendants(row, 'tc').map(cellText)));
}

/** What the speaker wrote on a page of notes, as a quotation. */
export function pptxNotes(page: XmlNode | null): string {
  return descendants(page, 'sp')
    .filter((shape) => attr(descendants(shape, 'ph')[0], 'type') === 'body')
    .flatMap((shape) => pptxShape(shape).texts)
    .map((text) =>
      text
        .split('\n')
        .map((line) => `> ${escapeLine(line)}`)
        .join('\n'),
    )
    .join('\n>\n');
}

function paragraphText(paragraph: XmlElement): string {
  const text = new PiecedText();
  for (const run of elementChildren(paragraph)) text.add(runText(run), isRaised(run));
  const hasSigns = descendants(paragraph, 'sym').some((font) => SIGN_FONT.test(attr(font, 'typeface') ?? ''));
  return hasSigns ? showSigns(String(text)) : String(text);
}

/** The steps of an algorithm, the answers of a program and the remarks behind a line are in plain words, too. */
const CODE_LINE =
  /[^\s。！？.!?，,]\n(?: {2,}|\t)[^\s•*—-].*[^\s。！？.!?]$|^(?:\$|>>>) [a-z]|[!-~][ \t]+(?:;(?![)-])|\/\/(?!\w))/m;

/** All words in a font of one width. As other text, code would lose its lines and the blanks before them. */
function isCode(shape: XmlElement, texts: readonly string[]): boolean {
  const runs = descendants(shape, 'r').filter((run) => runText(run).trim());
  return (
    runs.length > 0 &&
    (CODE_LINE.test(descendants(shape, 'p').map(runText).join('\n')) ||
      !areNotes(texts.flatMap((text) => text.split('\n')))) &&
    runs.every((run) => FIXED_WIDTH.test(attr(descendants(run, 'latin')[0], 'typeface') ?? ''))
  );
}

function runText(element: XmlElement): string {
  const name = localName(element);
  if (name === 'br') return '\n';
  if (name === 'oMath') return holdFormula(formulaTex(element));
  return name === 't' ? (element.textContent ?? '') : elementChildren(element).map(runText).join('');
}

function isRaised(run: XmlElement): boolean {
  const [looks] = elementChildren(run);
  return Number.parseInt(attr(looks, 'baseline') ?? '', 10) > 0;
}

function levelOf(paragraph: XmlElement): number {
  return Math.min(MAX_LEVEL, Math.max(0, Number(attr(descendants(paragraph, 'pPr')[0], 'lvl')) || 0));
}
