import type { AnyExtension } from '@tiptap/core';
import { TableCell, TableHeader } from '@tiptap/extension-table';
import { DOMParser, Fragment, type Node, type ResolvedPos, type Schema } from '@tiptap/pm/model';
import { createTextblocks } from '../bridge/reading/textblocks';
import { listInline } from '../bridge/writing/writeTable';

/** In a text, a cell is one line. Lists, headings, quotes and code would be words when the note is opened again. */
const HELD = ['image', 'blockMath', 'whiteboardEmbed', 'widgetEmbed', 'todoListEmbed', 'verbatimBlock'];
const NOT_HELD = [
  'ul',
  'ol',
  'blockquote',
  'pre',
  'table',
  'hr',
  ...[1, 2, 3, 4, 5, 6].map((level) => `h${level}`),
];

/** For a schema that has the other nodes, too. */
export function cells(others: readonly AnyExtension[]): AnyExtension[] {
  const names = new Set(others.map(({ name }) => name));
  const content = `(${['paragraph', ...HELD.filter((name) => names.has(name))].join(' | ')})+`;
  return [TableHeader, TableCell].map((cell) =>
    cell.extend({
      content,
      parseHTML() {
        const rules = this.parent?.() ?? [];
        const filled = rules.map((rule) => ({
          ...rule,
          tag: `${rule.tag}:is(${NOT_HELD.map((tag) => `:has(${tag})`).join()})`,
          priority: 60,
          getContent: (cell: globalThis.Node, schema: Schema) =>
            toCellContent(DOMParser.fromSchema(schema).parse(cell).content),
        }));
        return [...filled, ...rules];
      },
    }),
  );
}

/** Blocks as a cell can hold them: an item is a line with its sign, as the note is going to have it. */
export function toCellContent(blocks: Fragment): Fragment {
  const { schema } = blocks.firstChild?.type ?? {};
  const type = schema?.nodes.tableCell;
  if (!schema || !type || type.validContent(blocks)) return blocks;
  return Fragment.from(createTextblocks(listInline(type.create(null, blocks)), schema.node('paragraph')));
}

export function isInCell($at: ResolvedPos): boolean {
  for (let depth = $at.depth; depth > 0; depth--) if (isCell($at.node(depth))) return true;
  return false;
}

function isCell({ type }: Node): boolean {
  return /cell$/.test(String(type.spec.tableRole));
}
