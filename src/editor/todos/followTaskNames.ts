import { readTaskNames } from '../../../common/markdown/taskNames';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import type { NoteEditing } from '../note/NoteEditing';
import { renameTodos } from './renameTodos';

const PAUSE_MS = 800;

/**
 * Lets todos follow what the user makes of their tasks in the source of the shown note, until the answered function is
 * called. The rich-text editor does so itself.
 */
export function followTaskNames({ store }: Pick<NoteEditing, 'store'>): () => void {
  const { noteId, ...shown } = store.getState();
  let { content } = shown;
  let names = Promise.resolve(readTaskNames(content));
  let timer: ReturnType<typeof setTimeout> | undefined;

  const rename = () => {
    if (timer === undefined) return names;
    clearTimeout(timer);
    timer = undefined;
    const now = readTaskNames(content);
    names = names.then((before) => renameTodos(before, now));
    return names;
  };
  const stopListening = store.subscribe((state) => {
    if (state.noteId !== noteId || state.content === content) return;
    if (state.isDirty) {
      clearTimeout(timer);
      timer = setTimeout(rename, PAUSE_MS);
    } else {
      // Others have written it, and their names are no wish of the user.
      const taken = readTaskNames(state.content);
      names = rename().then((before) => new Map([...before, ...taken]));
    }
    content = state.content;
  });
  const unregister = registerEditorFlush(rename);
  return () => {
    stopListening();
    unregister();
    void rename();
  };
}
