/*
 * Gives the title of a secondary window as a string, from the selected note or from a table of
 * window types.
 */
import { useStandaloneStore } from '../../store/useStandaloneStore';
import { PROGRAM_NAME } from '../useDocumentTitle';

const STANDALONE_WINDOW_TITLES: Readonly<Record<string, string>> = { todo: '待办', widget: '组件' };

/** What a secondary window is about. */
export function useStandaloneTitle(windowType: string | null): string {
  const noteTitle = useStandaloneStore(({ notes, selectedNoteId }) => {
    // Compared as strings, so that 4 and "4" name the same note.
    const note = notes.find(({ id }) => String(id) === String(selectedNoteId));
    return note ? note.title.trim() || '未命名笔记' : '笔记';
  });
  return windowType === 'note' ? noteTitle : (STANDALONE_WINDOW_TITLES[windowType ?? ''] ?? PROGRAM_NAME);
}
