/*
 * Writes a table in one of two forms. One with merged cells becomes a table block if it fits the
 * limits, where describeCell gives the text of a cell along with its formatted runs. Otherwise it
 * becomes a pipe table, where toLines flattens the blocks of a cell and writeLines joins them with
 * `<br>`. The forms meet in listInline, which sends a cell that is more than one paragraph through
 * writeLines and reads the result back as inline nodes. Merged cells get their columns from
 * readGrid, which partCells uses as well.
 */
import { Fragment, type Node } from '@tiptap/pm/model';
import { TableMap } from '@tiptap/pm/tables';
import {
  TABLE_BLOCK_LIMITS,
  type TableCell,
  tableBlockMarkdown,
} from '../../../../common/markdown/tableBlocks';
import { FORMULA_TAG, type TextRun, toRuns } from '../../../../common/markdown/tableBlocksFormats';
import { ZERO_WIDTH_SPACE } from '../../../markdown/normalise/blanks';
import { textAttribute } from '../../schema/attributes';
import { embedLabel } from '../../schema/embeds';
import { hasMergedCells } from '../../schema/hasMergedCells';
import { plainText } from '../../schema/plainText';
import { readInline } from '../reading/InlineReader';
import { parseLine, type References } from '../reading/parser';
import { writeCodeSpan } from './InlineWriter';
import { writeEmbed, writeImage, writeLabel, writeTodoLink } from './leafBlocks';
import { firstNumber } from './listRules';
import { markForms } from './markForms';
import { writeLinkTarget } from './targets';
import { writeInline } from './writeInline';

const RULERS: Readonly<Record<string, string>> = { left: ':---', center: ':---:', right: '---:' };

export function writeTable(table: Node, references: References): string {
  const rows = table.children.map((row) => row.children);
  const isMerged = hasMergedCells(table);
  // A table block cuts off what is beyond its limits. Better to lose the merges than the text.
  const fits =
    rows.length <= TABLE_BLOCK_LIMITS.rows &&
    rows.every((row) => row.length <= TABLE_BLOCK_LIMITS.columns) &&
    rows.flat().every((cell) => cell.textContent.length < TABLE_BLOCK_LIMITS.text);
  if (isMerged && fits) return tableBlockMarkdown(rows.map((row) => row.map(describeCell)));
  // Without merges the cells of a row already stand at their columns, so the grid is needed for
  // merged tables alone.
  return writePipeTable(isMerged ? readGrid(table) : rows, references);
}

/** The same with each merged cell in its first place, and empty ones in the others. */
export function partCells(table: Node): Node {
  // The column widths go with the spans, since they hold one number per spanned column.
  const rows = readGrid(table).map((cells, row) => {
    const parted = cells.map((cell) =>
      cell
        ? cell.type.create({ ...cell.attrs, colspan: 1, rowspan: 1, colwidth: null }, cell.content)
        : table.type.schema.node('tableCell', null, table.type.schema.node('paragraph')),
    );
    // The grid has one entry per row of the table, even for a row that is wholly covered from
    // above, so the indexes agree.
    return table.child(row).copy(Fragment.from(parted));
  });
  return table.copy(Fragment.from(rows));
}

/** The cells by their columns. The places that a merged one spans are empty but for its first. */
function readGrid(table: Node): (Node | undefined)[][] {
  const { width, height, map } = TableMap.get(table);
  // The map repeats the position of a merged cell at each place it spans. A first cell two columns
  // wide gives `1, 1`: the first yields the node, the second nothing.
  const seen = new Set<number | undefined>();
  const takeCell = (position: number | undefined) => {
    // A place that no cell takes has the position 0.
    if (!position || seen.has(position)) return undefined;
    seen.add(position);
    return table.nodeAt(position) ?? undefined;
  };
  return Array.from({ length: height }, (_, row) => {
    // Rows must be taken from the top and places from the left, because takeCell hands a cell to
    // whichever place asks first.
    const cells = map.slice(row * width, (row + 1) * width).map(takeCell);
    // Empty places at the end are dropped, so rows can differ in length. A row with no cell of its
    // own gives -1 + 1 = 0 and comes out empty.
    return cells.slice(0, cells.findLastIndex(Boolean) + 1);
  });
}

function describeCell(cell: Node): Partial<TableCell> {
  const pieces = listInline(cell).map(describePiece);
  const text = pieces
    .map((piece) => piece.text)
    .join('')
    .replaceAll(ZERO_WIDTH_SPACE, '')
    .trim();
  const { colspan, rowspan, align, colwidth } = cell.attrs;
  const widths = colwidth?.map(Math.round);
  const header = cell.type.name === 'tableHeader';
  return { text, colspan, rowspan, header, align, widths, runs: toRuns(text, pieces) };
}

/** What a cell of any table comes back with: its blocks are lines there. */
export function listInline(cell: Node): readonly Node[] {
  const { firstChild, childCount, type } = cell;
  if (childCount === 1 && firstChild?.type.name === 'paragraph') return firstChild.children;
  // With no definitions passed, links and pictures are written with their targets in full, so
  // reading them back depends on nothing else in the note.
  return readInline(type.schema, parseLine(writeLines(cell, {}), {}));
}

function describePiece(node: Node): TextRun {
  const text = plainText(Fragment.from(node));
  // A picture may have no text, so a fixed word stands in and the piece still has characters in
  // the text of the cell.
  if (node.type.name === 'image') return { text: text.trim() || '图片', link: writeImage(node, {}) };
  if (node.type.name.endsWith('Embed')) return { text: embedLabel(node), link: writeEmbed(node) };
  const link = node.marks.find(({ type }) => type.name === 'link');
  const { href = '', title = null } = link?.attrs ?? {};
  return {
    text,
    tags: openingTags(node),
    ...(link && { link: `[${writeLabel(text)}]${writeLinkTarget({ address: href, title })}` }),
  };
}

/**
 * Opening tags in the order of the marks, as `<strong><em>`. Inline code has no form in markForms,
 * so its tag is added here, behind the others; a formula returns before that.
 */
function openingTags({ type, marks }: Node): string {
  const tags = marks.map((mark) => markForms(mark).tag[0]).join('');
  if (/Math$/.test(type.name)) return tags + FORMULA_TAG;
  return marks.some((mark) => mark.type.name === 'code') ? `${tags}<code>` : tags;
}

function writePipeTable(rows: readonly (readonly (Node | undefined)[])[], references: References): string {
  // At least one column, so that the ruler is never without a cell.
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 1);
  const line = (cell: (column: number) => string) =>
    `| ${Array.from({ length: width }, (_, column) => cell(column)).join(' | ')} |`;
  // A pipe table can't do without a header, so the first row becomes it whatever its cells are.
  // Short rows are filled up: two cells at width 3 give `| a | b |  |`.
  const [header = '', ...body] = rows.map((row) => line((column) => writeCell(row[column], references)));
  // The first row with an alignment in this column decides for the whole column.
  const ruler = line(
    (column) => RULERS[rows.find((row) => row[column]?.attrs.align)?.[column]?.attrs.align] ?? '---',
  );
  return [header, ruler, ...body].join('\n');
}

function writeCell(cell: Node | undefined, references: References): string {
  // A bare pipe would end the cell even inside a code span, so the escape comes last, over the
  // finished text.
  return cell ? writeLines(cell, references).replaceAll('|', '\\|') : '';
}

function writeLines(cell: Node, references: References): string {
  // The lookbehind lets a run of blanks match from its first one only, so a long run inside a line
  // isn't tried again from each of its places.
  const lines = toLines(cell, references).map((line) => line.replace(/^[ \t]+|(?<![ \t])[ \t]+$/g, ''));
  // If no line has text, this is `slice(-1, 0)`, which is empty. The last replacement removes
  // breaks that the first remaining line itself starts with.
  return lines
    .slice(lines.findIndex(Boolean), lines.findLastIndex(Boolean) + 1)
    .join('<br>')
    .replace(/^(?:<br>\s*)+/, '');
}

/** A cell has room for no blocks, so each becomes a line with all that a line can hold. */
function toLines(block: Node, references: References): string[] {
  switch (block.type.name) {
    case 'paragraph':
    case 'heading':
      return [writeInline(block.children, 'line', references)];
    case 'codeBlock':
      // An empty line stays empty, as there is no code span without content.
      return block.textContent.split('\n').map((line) => line && writeCodeSpan(line));
    case 'image':
      return [writeImage(block, references)];
    case 'whiteboardEmbed':
    case 'widgetEmbed':
    case 'todoListEmbed':
      return [writeEmbed(block)];
    case 'blockMath':
      return [writeInline([block.type.schema.node('inlineMath', block.attrs)], 'line', references)];
    case 'verbatimBlock':
      return [textAttribute(block, 'source').replaceAll('\n', ' ')];
    case 'horizontalRule':
      return ['---'];
    case 'blockquote': {
      // `[!note]- Title` becomes `Title`. The sign goes along only where a blank or the end
      // follows it.
      const [first = '', ...rest] = block.children.flatMap((child) => toLines(child, references));
      // Without its box, the tag of a callout would read as words.
      return [first.replace(/^\[!\w+\](?:[-+](?!\S))? ?/, ''), ...rest];
    }
    default:
      return block.children.flatMap((child, index) => {
        const [first = '', ...rest] = toLines(child, references);
        return [writeMarker(block, index) + (child.attrs.todoRef ? writeTodoLink(child) : first), ...rest];
      });
  }
}

function writeMarker(parent: Node, index: number): string {
  if (parent.type.name === 'orderedList') return `${firstNumber(parent) + index}. `;
  if (parent.type.name === 'taskList') return parent.child(index).attrs.checked ? '[x] ' : '[ ] ';
  return parent.type.name === 'bulletList' ? '- ' : '';
}
