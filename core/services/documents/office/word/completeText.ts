import { descendants, xmlDocument } from '../../../../utils/xml';
import { LABEL } from '../../../htmlToMarkdown/blockRules';
import { holdFormula } from '../../textUtils';
import { readEquation } from '../equationTex';
import { formulaTex } from '../formulaTex';
import { isInWords } from '../numbering/LevelCounter';
import { FURTHER } from './closeGaps';
import { endsHidden } from './hidden';
import type { ItemNumber, ListNumbers } from './listNumbers';
import { oneForm } from './oneForm';
import { ENTITIES, nameSymbols } from './symbolFonts';

const FORMULA = /<m:oMath(?:\s[^>]*)?(?<!\/)>.*?<\/m:oMath>/gs;
/** What the library passes over, though it may hold text: words with their reading above them, captions' numbers, ovals. */
const WRAPPERS = /<\/?(?:m:oMathPara|w:ruby|w:rubyBase|w:fldSimple|v:oval)(?:\s[^>]*)?>/g;
const ASIDES = /<(w:rubyPr|w:pPrChange|m:oMathParaPr)(?:\s[^>]*)?(?<!\/)>.*?<\/\1>/gs;
/** The reading above a word comes before it. */
const READING = /<w:rt(?:\s[^>]*)?>(.*?)<\/w:rt>(.*?)<\/w:rubyBase>/gs;
/** Words drawn as a picture (WordArt of older files). */
const DRAWN_WORDS = /<v:textpath\s[^>]*?\bstring="([^"]*)"[^>]*>/g;
/** Chinese and Japanese have dots beside the letters for emphasis. */
const DOTS = /<w:em w:val="(?!none)\w+"\s*\/>/g;
/** A formula of older files: a field that is drawn by its instruction and has no result, or an empty one. */
const EQUATION =
  /<w:fldChar [^>]*"begin"(?:(?!<w:fldChar).)*?<w:instrText[^>]*>\s*eq\s(?:(?!<w:fldChar).)*(?:<w:fldChar [^>]*"separate"[^>]*>(?:(?!<(?:w:fldChar|w:t|w:drawing|w:pict|w:object)[\s>]).)*)?<w:fldChar [^>]*"end"[^>]*>/gis;
const INSTRUCTION =
  /(?:<w:vertAlign w:val="(super|sub)script"\s*\/>(?:(?!<\/w:rPr>).)*<\/w:rPr>\s*)?<w:instrText[^>]*>([^<]*)/gs;
/** A chart or a diagram, with the attributes that tell where it lies. */
const CHART =
  /<w:drawing(?:\s[^>]*)?>(?:(?!<\/?w:drawing[\s>]).)*?<(?:\w+:chart|dgm:relIds)\s([^>]*)>.*?<\/w:drawing>/gis;
/** LibreOffice gives an empty paragraph one, and text that is hidden leaves some. */
const EMPTY_RUN = /\s*<w:r(?:\s*\/>|(?:\s[^>]*)?>(?:<w:rPr>(?:(?!<\/w:rPr>).)*<\/w:rPr>)?<\/w:r>)/s;
/** With the end of an empty one, and that of its cell. */
const PARAGRAPH_START = new RegExp(
  `(<w:pPr(?:\\s[^>]*)?(?<!/)>.*?</w:pPr>)((?:${EMPTY_RUN.source})*\\s*</w:p>(?:\\s*</w:tc>)?)?`,
  'gs',
);

/** Around the number of a list's item, and before its label. No text may contain them, says Unicode. */
const [BEFORE_NUMBER, BEHIND_NUMBER, BEFORE_LABEL] = ['\ufdd0', '\ufdd1', '\ufdd2'];
const NUMBER = `${BEFORE_NUMBER}(\\d+)${BEFORE_LABEL}([^${BEHIND_NUMBER}]*)${BEHIND_NUMBER}`;
const ANCHORS = '(?:<a id="[^"]*"></a>)*';
const ITEM_NUMBER = new RegExp(`<li>(${ANCHORS})${NUMBER}`, 'g');
const HEADING_NUMBER = new RegExp(`(<h\\d>${ANCHORS})${NUMBER}`, 'g');
const OTHER_NUMBERS = new RegExp(NUMBER, 'g');
const UNREAD = new RegExp(`${FURTHER}\\d`, 'g');
const NO_LIST = { list: '0', depth: 0 } as const;

/**
 * A part of a Word file in which the library finds as plain text what it leaves out otherwise. The part stays a text
 * here: a tree of a long document takes as long as the whole conversion.
 */
export async function completeText(
  whole: string,
  numbers: ListNumbers,
  readDrawing: (attributes: string) => Promise<readonly string[]>,
): Promise<string> {
  const part = nameSymbols(oneForm(whole)).replace(EQUATION, showEquation);
  const drawings: string[] = [];
  for (const [, attributes = ''] of part.matchAll(CHART)) {
    drawings.push((await readDrawing(attributes)).map(writeText).join('<w:br/>'));
  }
  const formulas: string[] = [];
  for (const [formula] of part.matchAll(FORMULA)) formulas.push(await readFormula(formula));
  return part
    .replace(CHART, () => drawings.shift() ?? '')
    .replace(FORMULA, () => textRun(formulas.shift() ?? ''))
    .replace(
      READING,
      (_whole, reading: string, word: string) => word + textRun('（') + reading + textRun('）'),
    )
    .replace(ASIDES, '')
    .replace(DOTS, '<w:b/>')
    .replace(DRAWN_WORDS, '<w:txbxContent><w:p><w:r><w:t>$1</w:t></w:r></w:p></w:txbxContent>')
    .replace(WRAPPERS, '')
    .replace(PARAGRAPH_START, (whole, properties: string, end?: string) => {
      if (end !== undefined && endsHidden(properties)) return withoutList(properties) + end;
      const item = numbers.next(properties);
      if (!item) return whole;
      const { number, label, sign } = item;
      if (sign !== 'shown') {
        const isFurther = sign === 'none, but indented' && end === undefined;
        return withoutList(properties) + (isFurther ? textRun(FURTHER + item.depth) : (end ?? ''));
      }
      // An empty paragraph counts, but is only shown where it numbers a table's row.
      if (label && end?.endsWith('</w:tc>')) return withoutList(properties) + textRun(label) + end;
      if (end !== undefined) return whole;
      return (
        withList(properties, item) + textRun(BEFORE_NUMBER + number + BEFORE_LABEL + label + BEHIND_NUMBER)
      );
    });
}

/** The library counts each list from 1, also one that goes on behind a remark, and gives headings no number. */
export function startLists(html: string): string {
  return html
    .replace(UNREAD, '')
    .replace(ITEM_NUMBER, (_whole, anchors: string, number: string, label: string) => {
      const [name, value] = isInWords(label) ? [LABEL, label.replaceAll('"', '&quot;')] : ['value', number];
      return `<li ${name}="${value}">${anchors}`;
    })
    .replace(
      HEADING_NUMBER,
      (_whole, start: string, _number, label: string) => start + (label && `${label} `),
    )
    .replace(OTHER_NUMBERS, (_whole, _number, label: string) => (isInWords(label) ? `${label} ` : ''));
}

function withoutList(properties: string): string {
  return withList(properties.replace(/<w:numPr>.*?<\/w:numPr>/s, ''), NO_LIST);
}

/** The library doesn't look for the list in the paragraph's style. */
function withList(properties: string, { list, depth }: Pick<ItemNumber, 'list' | 'depth'>): string {
  if (properties.includes('<w:numPr>')) return properties;
  const membership = `<w:numPr><w:ilvl w:val="${depth}"/><w:numId w:val="${list}"/></w:numPr>`;
  return properties.replace('</w:pPr>', () => `${membership}</w:pPr>`);
}

function showEquation(field: string): string {
  const parts: { readonly place: string; text: string }[] = [];
  for (const [, place = '', text = ''] of field.matchAll(INSTRUCTION)) {
    const last = parts.at(-1);
    if (last?.place === place) last.text += text;
    else parts.push({ place, text });
  }
  const instruction = parts.map(({ place, text }) => raisePart(place, text)).join('');
  return writeText(
    readEquation(instruction.replace(/&(\w+);/g, (_entity, name) => ENTITIES.get(name) ?? '')),
  );
}

/** It can be the whole formula, such as a fraction that is a power. A number in a circle is the mark of a note then. */
function raisePart(place: string, text: string): string {
  if (!place || !text.trim() || text.includes('\\ac')) return text;
  return `\\s\\${place === 'super' ? 'up' : 'do'}(${text.replace(/^\s*eq\s/i, '')})`;
}

async function readFormula(formula: string): Promise<string> {
  // Changes and links in it bring others than "m" and "w", which the document declares at its beginning.
  const prefixes = new Set(
    Array.from(formula.matchAll(/[\s</](?!xml)([a-z]\w*):/gi), ([, prefix]) => prefix),
  );
  const names = Array.from(prefixes, (prefix) => ` xmlns:${prefix}="${prefix}"`).join('');
  const document = await xmlDocument(`<all${names}>${formula}</all>`);
  return descendants(document, 'oMath').map(formulaTex).map(holdFormula).join('');
}

function textRun(text: string): string {
  return `<w:r>${writeText(text)}</w:r>`;
}

function writeText(text: string): string {
  const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  return `<w:t xml:space="preserve">${escaped}</w:t>`;
}
