import type { Node } from '@tiptap/pm/model';
import { textAttribute } from '../schema/attributes';
import { taskItemText } from '../schema/taskItem';

export interface PlacedTask {
  readonly position: number;
  readonly node: Node;
}

export interface LinkedItem extends PlacedTask {
  readonly reference: string;
  readonly text: string;
}

export function findTasks(doc: Node): PlacedTask[] {
  const tasks: PlacedTask[] = [];
  doc.descendants((node, position) => {
    if (node.type.name === 'taskItem') tasks.push({ position, node });
    // Only inline content lies below a textblock, so it is skipped. Task items are entered, and a
    // nested task comes after its parent.
    return !node.isTextblock;
  });
  return tasks;
}

/** In the order of the document. */
export function findLinkedItems(doc: Node): LinkedItem[] {
  return findTasks(doc)
    .filter(({ node }) => node.attrs.todoRef)
    .map((task) => ({
      ...task,
      reference: textAttribute(task.node, 'todoRef'),
      text: taskItemText(task.node),
    }));
}

/** Of two items of one todo, the later one speaks for it. */
export function byReference(items: readonly LinkedItem[]): Map<string, LinkedItem> {
  return new Map(items.map((item) => [item.reference, item]));
}
