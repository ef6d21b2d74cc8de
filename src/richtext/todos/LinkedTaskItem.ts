import type { TaskItemOptions } from '@tiptap/extension-list';
import { NoteTaskItem } from '../schema/taskItem';
import { byReference, findLinkedItems } from './linkedItems';
import { followCutLines, oneLinePerTodo } from './oneLinePerTodo';
import { RemovalNotice } from './RemovalNotice';
import { type LinkingOptions, TaskItemView } from './TaskItemView';

/** A task that can stand for a todo. */
export const LinkedTaskItem = NoteTaskItem.extend<
  TaskItemOptions & LinkingOptions,
  { removals?: RemovalNotice }
>({
  addOptions() {
    return { ...NoteTaskItem.options, linking: true, getSourceNote: async () => null };
  },

  addStorage: () => ({}),

  addNodeView() {
    const drawPlain = this.parent?.();
    return drawPlain ? (props) => new TaskItemView(drawPlain(props), props, this.options) : null;
  },

  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), oneLinePerTodo()];
  },

  onTransaction({ transaction, editor }) {
    followCutLines(transaction, editor.state);
    if (!this.options.linking || !transaction.docChanged || transaction.getMeta('preventUpdate')) return;
    const before = findLinkedItems(transaction.before);
    if (before.length === 0) return;
    // Reads the document anew at each call, because the notice asks again after its delay. A task
    // that was cut and pasted back by then isn't reported.
    const listPresent = () => byReference(findLinkedItems(editor.state.doc));
    const present = listPresent();
    this.storage.removals ??= new RemovalNotice((reference) => listPresent().has(reference));
    this.storage.removals.add(before.flatMap(({ reference }) => (present.has(reference) ? [] : reference)));
  },

  onDestroy() {
    this.storage.removals?.cancel();
  },
});
