import { useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import type { TodoEmbedChoice } from '../../markdown/dialect/todoEmbed';
import { appLinkMarkdown, type LinkedItem } from '../../utils/links/itemLinks';

export interface TodoChoiceHost {
  /** The note that is being written. */
  readonly sourceNote?: LinkedItem | null;
  /** What it throws is shown, and the dialog stays. */
  readonly onSelect: (choice: TodoEmbedChoice) => unknown;
  readonly onClose: () => void;
}

/** Hands one choice at a time to the host. */
export function useTodoChoice({ sourceNote, onSelect, onClose }: TodoChoiceHost) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  const isRunning = useRef(false);
  /** After a failed insertion the second try takes the todo of the first. */
  const created = useRef<TodoRecord>(undefined);

  const hand = async (makeChoice: () => TodoEmbedChoice | Promise<TodoEmbedChoice>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    setError('');
    try {
      await onSelect(await makeChoice());
      onClose();
    } catch (failure) {
      setError(errorMessage(failure) || '插入失败');
    }
    isRunning.current = false;
    setIsBusy(false);
  };
  const create = async (content: string) => {
    const description = sourceNote ? appLinkMarkdown('note', sourceNote) : '';
    created.current ??= await createTodo({ content, description });
    return created.current;
  };

  return {
    isBusy,
    error,
    choose: (choice: TodoEmbedChoice) => hand(() => choice),
    chooseNew: (content: string) => hand(() => create(content)),
  };
}
