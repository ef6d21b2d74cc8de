import { useRef } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo } from '../../api/todos';
import type { TodoEmbedChoice } from '../../markdown/dialect/todoEmbed';
import { type ChoiceHost, useOneChoice } from '../../ui/useOneChoice';
import { appLinkMarkdown, type LinkedItem } from '../../utils/links/itemLinks';

export interface TodoChoiceHost extends ChoiceHost<TodoEmbedChoice> {
  /** The note that is being written. */
  readonly sourceNote?: LinkedItem | null;
}

/** Hands one choice at a time to the host. */
export function useTodoChoice({ sourceNote, ...host }: TodoChoiceHost) {
  const { isBusy, error, hand } = useOneChoice(host, '插入失败');
  /** After a failed insertion the second try takes the todo of the first. */
  const created = useRef<TodoRecord>(undefined);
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
