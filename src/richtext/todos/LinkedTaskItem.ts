import type { TaskItemOptions } from '@tiptap/extension-list';
import { NoteTaskItem } from '../schema/taskItem';
import { followUndoneTicks } from './followUndoneTicks';
import { LinkedTaskSync } from './LinkedTaskSync';
import { followCutLines, oneLinePerTodo } from './oneLinePerTodo';
import { type LinkingOptions, TaskItemView } from './TaskItemView';

/** A task that can stand for a todo. */
export const LinkedTaskItem = NoteTaskItem.extend<
  TaskItemOptions & LinkingOptions,
  { sync?: LinkedTaskSync }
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

  onBeforeCreate() {
    // "create" comes a moment late, and would take a first edit for the loaded text.
    this.editor.once('mount', () => {
      if (this.options.linking) this.storage.sync = new LinkedTaskSync(this.editor);
    });
  },

  onTransaction(edit) {
    followCutLines(edit.transaction, edit.editor.state);
    followUndoneTicks(edit);
  },

  onDestroy() {
    this.storage.sync?.destroy();
  },
});
