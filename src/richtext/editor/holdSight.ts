import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { type MeasuredBlock, measureTopLevelBlocks, topLevelBlocks } from '../blocks/topLevelBlocks';

/** Answers how to bring the part in sight back to its place on the screen once the document is `next`, however much is new above it. */
export function holdSight(editor: Editor, next: Node): () => void {
  const scroller = findScrollParent(editor.view.dom);
  if (!scroller) return () => {};
  const { doc, selection } = editor.state;
  const { scrollTop, clientHeight } = scroller;
  const inSight = measureTopLevelBlocks(editor, scroller).filter(
    ({ top, height }) => top + height > scrollTop && top < scrollTop + clientHeight,
  );
  // Who writes looks at the caret.
  const isWrittenIn = ({ from, to }: MeasuredBlock) =>
    editor.view.hasFocus() && from < selection.from && selection.from < to;
  const marks = [...inSight.filter(isWrittenIn), ...inSight];

  return () => {
    const moved = measureTopLevelBlocks(editor, scroller);
    const findMove = (block: MeasuredBlock) => {
      const position = findAgain(block, doc, next);
      const found = moved.find(({ from }) => from === position);
      return found && found.top - block.top;
    };
    let move: number | undefined;
    for (const mark of marks) move ??= findMove(mark);
    scroller.scrollTop = scrollTop + (move ?? 0);
  };
}

/** Where an unchanged block begins in the next document. */
function findAgain({ from, to, node }: MeasuredBlock, doc: Node, next: Node): number | undefined {
  const start = doc.content.findDiffStart(next.content);
  const end = doc.content.findDiffEnd(next.content);
  if (start === null || !end || to <= start) return from;
  if (from >= end.a) return from + end.b - end.a;
  // Others have written both above it and below.
  if (node.isTextblock && node.content.size === 0) return undefined;
  return topLevelBlocks(next)
    .filter((block) => block.node.eq(node))
    .sort((one, other) => Math.abs(one.from - from) - Math.abs(other.from - from))[0]?.from;
}

function findScrollParent(element: Element): HTMLElement | undefined {
  for (let outer = element.parentElement; outer; outer = outer.parentElement) {
    const scrolls = ['auto', 'scroll'].includes(getComputedStyle(outer).overflowY);
    if (scrolls && outer.scrollHeight > outer.clientHeight) return outer;
  }
  return undefined;
}
