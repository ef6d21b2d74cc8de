import type { Attrs, Node, Schema } from '@tiptap/pm/model';
import MarkdownIt, { type Token } from 'markdown-it';
import { NO_BREAK_SPACE } from '../../../markdown/normalise/blanks';
import { completeTable } from '../../schema/completeTable';
import { readInline } from './InlineReader';
import { createCell } from './textblocks';

/** Markdown means nothing inside a block of HTML. */
const tagParser = new MarkdownIt('zero', { html: true }).enable(['html_inline', 'entity']);
tagParser.core.ruler.disable('text_join');
/** They hold words alone. */
const CODE_OR_FORMULA =
  /<code>([^<]+)<\/code>|<span data-type="math-inline" data-latex="[^"]*">\$([^<]+)\$<\/span>/y;
tagParser.inline.ruler.before('html_inline', 'code_or_formula', (state, silent) => {
  CODE_OR_FORMULA.lastIndex = state.pos;
  const [found, code, latex = ''] = CODE_OR_FORMULA.exec(state.src) ?? [];
  if (!found) return false;
  if (!silent) {
    const words = tagParser.parseInline(code ?? latex, {})[0]?.children ?? [];
    state.push(code ? 'code_inline' : 'zezar_math_inline', '', 0).content = words
      .map(({ content }) => content)
      .join('')
      .replaceAll(NO_BREAK_SPACE, ' ');
  }
  state.pos += found.length;
  return true;
});

const TABLE_TAG = /^<(\/?)(table|thead|tbody|tr|th|td)(\s[^>]*)?>$/i;
const CELL_ATTRIBUTE = /\s+(?:(colspan|rowspan)="?(\d{1,3})"?|(align)="?(left|center|right)"?)/gi;

interface Cell {
  readonly tag: string;
  readonly attrs: Attrs;
  readonly content: Token[];
}

/** Nothing for other HTML, and for a table with more in it than its written form could hold. */
export function readHtmlTable(schema: Schema, html: string): Node | undefined {
  if (!/^\s*<table>/i.test(html) || !/<\/table>\s*$/i.test(html)) return undefined;
  const tokens = tagParser.parseInline(html.trim().replace(/[ \t]*\n\s*/g, ' '), {})[0]?.children ?? [];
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
      if (!cell && token.content.trim()) return undefined;
      cell?.content.push(token);
      continue;
    }
    const isCell = !slash && (tag === 'th' || tag === 'td');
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
    [...attributes.toLowerCase().matchAll(CELL_ATTRIBUTE)].map(([, span, count, align, side]) =>
      span ? [span, Math.max(1, Number(count))] : [align, side],
    ),
  );
}
