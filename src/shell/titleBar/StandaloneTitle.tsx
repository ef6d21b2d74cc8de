/*
 * Draws the title of a secondary window: for a note the trimmed title of the selected one,
 * otherwise a fixed word for the window's type, with the program's name for unknown types.
 */
import { useStandaloneStore } from '../../store/useStandaloneStore';

const STANDALONE_WINDOW_TITLES: Readonly<Record<string, string>> = { todo: '待办', widget: '组件' };

/** What a secondary window is about. */
export function StandaloneTitle({ windowType }: { readonly windowType: string | null }) {
  const noteTitle = useStandaloneStore(({ notes, selectedNoteId }) => {
    const note = notes.find(({ id }) => String(id) === String(selectedNoteId));
    return note ? note.title.trim() || '未命名笔记' : '笔记';
  });
  return windowType === 'note' ? noteTitle : (STANDALONE_WINDOW_TITLES[windowType ?? ''] ?? 'Zezar');
}
