/*
 * Turns the HTML of a table into a table node, or gives nothing where something would get lost.
 * The text is cut into tokens, these are sorted into rows of cells, and the content of each cell
 * goes through the same inline reader as a line of Markdown. A table can be refused while it is
 * sorted, for its structure or attributes, or at the end, when it has merged cells and also tags
 * that could only be kept verbatim.
 */
import type { Attrs, Node, Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { completeTable } from '../../schema/completeTable';
import { readInline } from './InlineReader';
import { parseTags } from './parseTags';
import { createCell } from './textblocks';

const TABLE_TAG = /^<(\/?)(table|thead|tbody|tr|th|td)(\s[^>]*)?>$/i;
const CELL_ATTRIBUTE =
  /\s+(?:(colspan|rowspan)="?(\d{1,3})"?|(?:align="?|style="text-align:)(left|center|right)"?|colwidth="([\d,]+)")/gi;

interface Cell {
  readonly tag: string;
  readonly attrs: Attrs;
  readonly content: Token[];
}

/** Nothing for other HTML, and for a table with more in it than its written form could hold. */
export function readHtmlTable(schema: Schema, html: string): Node | undefined {
  if (!/^\s*<table>/i.test(html) || !/<\/table>\s*$/i.test(html)) return undefined;
  // The inline reader would make a hard break of every line end left in a cell, so each becomes a
  // space along with the blanks around it.
  const tokens = parseTags(html.trim().replace(/[ \t]*\n\s*/g, ' '));
  const rows = readRows(tokens.slice(1, -1));
  const cells = rows?.flat() ?? [];
  const isMerged = cells.some(({ attrs }) => attrs.colspan > 1 || attrs.rowspan > 1);
  if (!rows || cells.length === 0) return undefined;

  const readCell = ({ tag, attrs, content }: Cell) =>
    createCell(schema, tag, attrs, readInline(schema, content));
  const toRow = (row: readonly Cell[]) => schema.node('tableRow', null, row.map(readCell));
  const table = schema.node('table', null, rows.map(toRow));
  return isMerged && holdsOtherTags(table) ? undefined : completeTable(table);
}

function holdsOtherTags(table: Node): boolean {
  let isFound = false;
  table.descendants(({ type }) => {
    isFound ||= type.name === 'verbatimInline';
    return !isFound;
  });
  return isFound;
}

function readRows(tokens: readonly Token[]): Cell[][] | undefined {
  const rows: Cell[][] = [];
  let cell: Cell | undefined;
  for (const token of tokens) {
    const [, slash, name, attributes = ''] =
      (token.type === 'html_inline' && TABLE_TAG.exec(token.content)) || [];
    const tag = name?.toLowerCase();
    if (!tag) {
      // Blanks between the cells are dropped, but words there have no place in a table node, so
      // the table is refused.
      if (!cell && token.content.trim()) return undefined;
      cell?.content.push(token);
      continue;
    }
    const isCell = !slash && (tag === 'th' || tag === 'td');
    // What is left once the known attributes are cut out is unknown: ` colspan="2" class="x"`
    // leaves ` class="x"`, and the table is refused.
    const unknown = isCell ? attributes.replace(CELL_ATTRIBUTE, '') : attributes;
    if (tag === 'table' || unknown.trim() || (isCell && rows.length === 0)) return undefined;
    if (tag === 'tr' && !slash) rows.push([]);
    cell = isCell ? { tag, attrs: readAttributes(attributes), content: [] } : undefined;
    if (cell) rows.at(-1)?.push(cell);
  }
  return rows;
}

function readAttributes(attributes: string): Attrs {
  return Object.fromEntries(
    [...attributes.toLowerCase().matchAll(CELL_ATTRIBUTE)].map(([, span, count, align, widths]) => {
      // A count of 0 becomes 1. Widths such as "120,80" become the numbers 120 and 80.
      if (span) return [span, Math.max(1, Number(count))];
      return align ? ['align', align] : ['colwidth', widths?.split(',').map(Number)];
    }),
  );
}
