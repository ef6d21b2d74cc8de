import type { Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { readBox } from '../../../common/markdown/readBox';

/** The box that is written before the words of a task, which has one of its own. */
export function findBox({ type, attrs, firstChild: line }: Node) {
  const isTask = type.name === 'taskItem' && !attrs.todoRef;
  return isTask && line ? readBox(line.textBetween(0, line.content.size, '', '\0')) : undefined;
}

/** Those of the tasks that the change has made, which get their ticks. In the others a sign is one of their words. */
export function takeBoxes(tr: Transaction): void {
  const lines = new Set<Node | null>();
  tr.before.descendants((node) => {
    if (node.type.name === 'taskItem') lines.add(node.firstChild);
  });
  const tasks: { readonly item: Node; readonly position: number }[] = [];
  tr.doc.descendants((item, position) => {
    if (!lines.has(item.firstChild)) tasks.push({ item, position });
  });
  // From the last, so that the positions of the others hold.
  for (const { item, position } of tasks.reverse()) {
    const box = findBox(item);
    if (!box) continue;
    if (box.isTicked) tr.setNodeAttribute(position, 'checked', true);
    tr.delete(position + 2, position + 2 + box.length);
  }
}
