import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { readBox } from '../../../common/markdown/readBox';
import { isList } from '../bridge/writing/listRules';

/** The box that is written before the words of a task, which has one of its own. */
export function findBox({ type, attrs, firstChild: line }: Node) {
  const isTask = type.name === 'taskItem' && !attrs.todoRef;
  return isTask && line ? readBox(line.textBetween(0, line.content.size, '', '\0')) : undefined;
}

/** Those of the selected tasks and of the others in their list, which get their ticks. */
export function takeBoxes(tr: Transaction): void {
  const { $from, from, to } = tr.selection;
  let depth = $from.depth;
  while (depth > 0 && !isList($from.node(depth))) depth -= 1;
  const tasks: { readonly item: Node; readonly position: number }[] = [];
  const [start, end] = depth > 0 ? [$from.start(depth), $from.end(depth)] : [from, to];
  tr.doc.nodesBetween(start, Math.max(end, to), (item, position) => {
    tasks.push({ item, position });
  });
  // From the last, so that the positions of the others hold.
  for (const { item, position } of tasks.reverse()) {
    const box = findBox(item);
    if (!box) continue;
    if (box.isTicked) tr.setNodeAttribute(position, 'checked', true);
    tr.delete(position + 2, position + 2 + box.length);
  }
}
