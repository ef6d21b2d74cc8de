import type { Node } from '@tiptap/pm/model';
import { TABLE_BLOCK_LIMITS, tableBlockMarkdown } from '../../../../common/markdown/tableBlocks';
import { ZERO_WIDTH_SPACE } from '../../../markdown/normalise/blanks';
import { textAttribute } from '../../schema/attributes';
import { plainText } from '../../schema/plainText';
import type { References } from '../reading/parser';
import { writeCodeSpan } from './InlineWriter';
import { writeEmbed, writeImage, writeTodoLink } from './leafBlocks';
import { firstNumber } from './listRules';
import { writeInline } from './writeInline';

const RULERS: Readonly<Record<string, string>> = { left: ':---', center: ':---:', right: '---:' };

export function writeTable(table: Node, references: References): string {
  const rows = table.children.map((row) => row.children);
  const isMerged = rows.some((row) => row.some(({ attrs }) => attrs.colspan > 1 || attrs.rowspan > 1));
  // A table block cuts off what is beyond its limits. Better to lose the merges than the text.
  const fits =
    rows.length <= TABLE_BLOCK_LIMITS.rows && rows.every((row) => row.length <= TABLE_BLOCK_LIMITS.columns);
  return isMerged && fits ? writeTableBlock(rows) : writePipeTable(rows, references);
}

function writeTableBlock(rows: readonly (readonly Node[])[]): string {
  const describeCell = ({ content, attrs, type }: Node) => ({
    text: plainText(content).replaceAll(ZERO_WIDTH_SPACE, '').trim(),
    colspan: attrs.colspan,
    rowspan: attrs.rowspan,
    header: type.name === 'tableHeader',
  });
  return tableBlockMarkdown(rows.map((row) => row.map(describeCell)));
}

function writePipeTable(rows: readonly (readonly Node[])[], references: References): string {
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 1);
  const line = (cell: (column: number) => string) =>
    `| ${Array.from({ length: width }, (_, column) => cell(column)).join(' | ')} |`;
  const [header = '', ...body] = rows.map((row) => line((column) => writeCell(row[column], references)));
  const ruler = line(
    (column) => RULERS[rows.find((row) => row[column]?.attrs.align)?.[column]?.attrs.align] ?? '---',
  );
  return [header, ruler, ...body].join('\n');
}

function writeCell(cell: Node | undefined, references: References): string {
  const lines = (cell ? toLines(cell, references) : []).map((line) =>
    line.replace(/^[ \t]+|(?<![ \t])[ \t]+$/g, ''),
  );
  return lines
    .slice(lines.findIndex(Boolean), lines.findLastIndex(Boolean) + 1)
    .join('<br>')
    .replace(/^(?:<br>\s*)+/, '')
    .replaceAll('|', '\\|');
}

/** A cell has room for no blocks, so each becomes a line with all that a line can hold. */
function toLines(block: Node, references: References): string[] {
  switch (block.type.name) {
    case 'paragraph':
    case 'heading':
      return [writeInline(block.children, 'line', references)];
    case 'codeBlock':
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
