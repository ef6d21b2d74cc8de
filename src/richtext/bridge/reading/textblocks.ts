/*
 * Turns a flat list of read nodes, text mixed with pictures and embeds, into the blocks that a
 * paragraph, heading or table cell holds. A cell's content is first trimmed at both ends; then
 * each run of inline nodes between two blocks goes into its own copy of the empty textblock.
 */
import { type Attrs, Fragment, type Node, type Schema } from '@tiptap/pm/model';
import { isBlank } from '../isEmptyParagraph';

/** Fills an empty paragraph or heading. Pictures and embeds are blocks, so the text is parted around them. */
export function createTextblocks(content: readonly Node[], empty: Node): Node[] {
  const blocks: Node[] = [];
  let start = 0;
  const endRun = (end: number) => {
    let run: readonly Node[] = content.slice(start, end);
    // Only an edge beside a block is trimmed; the outer ends stay. "a ", a picture and " b" become
    // a paragraph "a", the picture and a paragraph "b".
    if (start > 0) run = trimStart(run);
    if (end < content.length) run = trimEnd(run);
    if (run.length > 0) blocks.push(empty.copy(Fragment.fromArray([...run])));
    start = end + 1;
  };
  for (const [index, node] of content.entries()) {
    if (node.isInline) continue;
    endRun(index);
    blocks.push(node);
  }
  endRun(content.length);
  return blocks.length > 0 ? blocks : [empty];
}

/** The blanks that line up the columns of a table are no text. */
export function createCell(schema: Schema, tag: string, attrs: Attrs, content: readonly Node[]): Node {
  const blocks = createTextblocks(trimEnd(trimStart(content)), schema.node('paragraph'));
  return schema.node(tag === 'th' ? 'tableHeader' : 'tableCell', attrs, blocks);
}

function trimStart(nodes: readonly Node[]): readonly Node[] {
  const index = nodes.findIndex((node) => !isBlank(node));
  const first = nodes[index];
  if (!first) return [];
  const blanks = isPlainText(first) ? first.textContent.search(/[^ \t]/) : 0;
  return [blanks > 0 ? first.cut(blanks) : first, ...nodes.slice(index + 1)];
}

function trimEnd(nodes: readonly Node[]): readonly Node[] {
  const index = nodes.findLastIndex((node) => !isBlank(node));
  const last = nodes[index];
  if (!last) return [];
  // The search gives -1 when no blanks end the text, and the node stays whole. For "ab  " it gives
  // 2, so "ab" is left.
  const length = isPlainText(last) ? last.textContent.search(/(?<![ \t])[ \t]+$/) : 0;
  return [...nodes.slice(0, index), length > 0 ? last.cut(0, length) : last];
}

function isPlainText({ isText, marks }: Node): boolean {
  return isText && !marks.some(({ type }) => type.spec.code);
}
