import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { NewTodo } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import { useWaitingWords } from '../../store/waitingWords';
import { appLinkMarkdown, itemRef, type LinkedItem } from '../../utils/links/itemLinks';

/** Adds todos that belong to a list by their tag, or by a link to its note. */
export function useQuickAdd(scope: string, notes: readonly LinkedItem[]) {
  const [text, setText] = useWaitingWords(`todo in ${scope}`);
  const [isAdding, setIsAdding] = useState(false);
  const [error, setError] = useState('');
  const canAdd = !isAdding && text.trim() !== '';

  const add = async () => {
    if (!canAdd) return;
    setIsAdding(true);
    setError('');
    try {
      await createTodo({ content: text.trim(), tags: '', description: '', ...membership(scope, notes) });
      // The next one may be begun already.
      setText((now) => (now.startsWith(text) ? now.slice(text.length) : now));
    } catch (failure) {
      setError(errorMessage(failure));
    }
    setIsAdding(false);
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
