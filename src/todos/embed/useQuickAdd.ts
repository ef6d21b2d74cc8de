import { useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { NewTodo } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import { useWaitingWords } from '../../store/waitingWords';
import { appLinkMarkdown, itemRef, type LinkedItem } from '../../utils/links/itemLinks';

/** Adds todos that belong to a list by their tag, or by a link to its note. */
export function useQuickAdd(scope: string, notes: readonly LinkedItem[]) {
  const [text, setText] = useWaitingWords(`todo in ${scope}`);
  const [error, setError] = useState('');
  const canAdd = text.trim() !== '';
  /** What the field held at each Enter. The first is being stored, and the others still begin with it. */
  const entered = useRef<readonly string[]>([]);

  const add = async () => {
    entered.current = [...entered.current, text];
    if (entered.current.length > 1) return;
    setError('');
    try {
      for (let [words] = entered.current; words !== undefined; [words] = entered.current) {
        const stored = words;
        const content = stored.trim();
        if (content) await createTodo({ content, tags: '', description: '', ...membership(scope, notes) });
        const cut = (held: string) => (held.startsWith(stored) ? held.slice(stored.length) : held);
        entered.current = entered.current.slice(1).map(cut);
        setText(cut);
      }
    } catch (failure) {
      entered.current = [];
      setError(errorMessage(failure));
    }
  };
  return { text, setText, canAdd, error, add };
}

function membership(scope: string, notes: readonly LinkedItem[]): Pick<NewTodo, 'tags' | 'description'> {
  if (scope.startsWith('tag/')) return { tags: scope.slice('tag/'.length) };
  if (!scope.startsWith('note/')) return {};
  const note = notes.find((other) => scope === `note/${itemRef(other)}`);
  if (!note) throw new Error('关联笔记不存在或尚未同步，暂时无法新增');
  return { description: appLinkMarkdown('note', note) };
}
