import { isRecord } from '../../../common/isRecord';
import { changeAroundAddresses } from '../../../common/markdown/bareAddresses';
import { fenceCode } from '../../../common/markdown/fenceCode';
import { splitLine } from '../../../common/markdown/splitLine';
import { listWikiLinks } from '../../../common/markdown/wikiLinks';
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';
import { sum } from '../../utils/diagrams/lists';
import { angleBracketUrl } from '../../utils/links/linkTargets';
import { isTableRow, isTableSeparator } from '../../utils/previews/markdownBlocks';
import { headingFontSize } from '../../utils/whiteboards/canvasText';
import { CODE_COLOR } from './layoutBlocksAsElements';
import { CODE_SIZE } from './parseMarkdownBlocks';

/**
 * Signs that would be lost in a note, as in "2*3*4", "__init__", "<div>", "&lt;" and "\\server". Elsewhere they may be meant as
 * Markdown, and a bar is escaped in a table.
 */
const CHANCE =
  /(?<=[A-Za-z\d]\*{0,2})\*(?=\*{0,2}[A-Za-z\d])|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])|<(?!br\b|\w+:)(?=[a-z/!?])|&(?=#?\w+;)|\\(?=[!-/:-@[-`{}~])/giu;

/** What stands before the words of a heading or an item. */
const LINE_START = /^(?:#+ |(?:-|\d+\.) (?:\[[ x]\] )?)?/i;

/**
 * The levels of those that are headings. The component writes in the size of the fourth level by itself: that is one only
 * where more is written smaller.
 */
export function findHeadings(
  texts: readonly WhiteboardElement[],
): ReadonlyMap<WhiteboardElement, number | undefined> {
  const levels = new Map(
    texts.map((text) => [
      text,
      [1, 2, 3, 4].find((level) => Number(text.fontSize) >= headingFontSize(level)),
    ]),
  );
  const countLetters = (wanted?: number) =>
    sum(texts.map((text) => (levels.get(text) === wanted ? readText(text).length : 0)));
  if (countLetters(4) <= countLetters()) return levels;
  return new Map([...levels].filter(([, level]) => level !== 4));
}

export function writeText(element: WhiteboardElement, level: number | undefined, link: unknown): string {
  const language = findLanguage(element);
  if (language !== undefined) return fenceCode(readWritten(element).trimEnd(), language);
  const shown = readText(element).replace(/\n{3,}/g, '\n\n');
  if (shown === '' || /^\$\$.+\$\$$/s.test(shown)) return shown;
  const text = shown.split('\n').map(escapeChance).join('\n');
  if (isTableRow(text)) return writeRows(text, link);
  const written = level ? `${'#'.repeat(level)} ${text}` : text.replace(/^[•-] \s*/, '- ');
  const [start = ''] = LINE_START.exec(written) ?? [];
  return written.replace(/.*/, (line) => {
    const words = line.slice(start.length);
    // A link can't hold another, so the address of the whole text stands beside a link to a note.
    const isApart = typeof link === 'string' && listWikiLinks(words).length > 0;
    return start + (isApart ? addAddress(words, link) : writeLink(words, link));
  });
}

function escapeChance(line: string): string {
  const escapeSigns = (text: string) => changeAroundAddresses(text, (part) => part.replace(CHANCE, '\\$&'));
  return splitLine(line)
    .map(({ kind, source }) => (kind === 'text' ? escapeSigns(source) : source))
    .join('');
}

/** Each row of a table is a text of its own on a board. */
export function joinBlocks(blocks: readonly string[]): string {
  const written = blocks.filter((block) => block !== '');
  return written
    .map((block, at) => {
      const isNextRow = isTableRow(block) && isTableRow(written[at - 1] ?? '');
      const isHeader = isTableSeparator(written[at + 1] ?? '');
      return (isNextRow && !isHeader ? '\n' : '\n\n') + block;
    })
    .join('')
    .trim();
}

/** Of code, empty where it has none. Older boards tell code only by its looks. */
function findLanguage({ customData, strokeColor, fontSize, containerId }: WhiteboardElement) {
  if (isRecord(customData) && typeof customData.language === 'string') return customData.language;
  return strokeColor === CODE_COLOR && fontSize === CODE_SIZE && !containerId ? '' : undefined;
}

function writeRows(text: string, link: unknown): string {
  // Some write a whole table into one text. Otherwise a cell has several lines.
  const rows = text.split('\n').some(isTableRow) ? text : text.replaceAll('\n', '<br>');
  return link ? `${addAddress(rows.replace(/ *\|$/, ''), String(link))} |` : rows;
}

/** A text that was a note's before ends with it already. */
function addAddress(words: string, link: string): string {
  const rest = words.endsWith(` ${link}`) ? words.slice(0, -link.length) : `${words} `;
  return rest + writeLink(link, link);
}

/** The title stands above what the note says, broken into lines. */
export function readCardTitle(label: WhiteboardElement): string {
  return readText(label)
    .replace(/\n\n.*/s, '')
    .replaceAll('\n', '');
}

export function writeLink(words: string, link: unknown): string {
  // In code a backslash would show.
  const escaped = words.replace(/(`+).+?\1|[[\]]/g, (found, code) => (code ? found : `\\${found}`));
  return link ? encloseInLink(escaped, link) : words;
}

export function encloseInLink(markdown: string, link: unknown): string {
  if (typeof link !== 'string' || link === '' || markdown === '') return markdown;
  return `[${markdown}](${/[\s()<>]/.test(link) ? angleBracketUrl(link) : link})`;
}

function readText(element: WhiteboardElement): string {
  return readWritten(element).trim();
}

/** What is shown also has the breaks that its box has forced on it. */
function readWritten({ id, text, originalText }: WhiteboardElement): string {
  const written = originalText || text || '';
  if (typeof written !== 'string') throw new Error(`画布元素 ${id} 的 text 无效`);
  return written;
}
