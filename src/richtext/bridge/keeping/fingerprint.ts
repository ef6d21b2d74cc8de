import type { Node } from '@tiptap/pm/model';
import { hasMergedCells } from '../../schema/hasMergedCells';

const fingerprints = new WeakMap<Node, string>();

/**
 * Equal for two blocks that differ only in what the editor does by itself or can't store: the marks on wiki links, the
 * widths of a plain table's columns, the fence that was typed for code.
 */
export function fingerprint(block: Node): string {
  const known = fingerprints.get(block) ?? describe(block);
  fingerprints.set(block, known);
  return known;
}

export function isSameBlock(one: Node, other: Node | undefined): boolean {
  return one === other || (other !== undefined && fingerprint(one) === fingerprint(other));
}

function describe(node: Node, hasWidths = false): string {
  const { type, attrs, children } = node;
  const keepsWidths = type.name === 'table' ? hasMergedCells(node) : hasWidths;
  let content = '';
  let dress = '[]';
  for (const child of children) {
    const marks = JSON.stringify(child.marks.filter((mark) => mark.type.name !== 'wikiLink'));
    if (marks !== dress) content += `\0${marks}\0`;
    dress = marks;
    content += child.text ?? describe(child, keepsWidths);
  }
  const stored = { ...attrs, fence: undefined, ...(!keepsWidths && { colwidth: undefined }) };
  return `\0${type.name}${JSON.stringify(stored)}${content}\0/`;
}
