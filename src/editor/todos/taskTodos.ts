import { toTodoContent } from '../../../common/markdown/taskNames';
import { createTodo } from '../../api/todos';
import { appLinkMarkdown, type LinkedItem } from '../../utils/links/itemLinks';

/** The todo for a task of a note. Its description leads back there. */
export function createTodoOfTask(text: string, sourceNote: LinkedItem | null | undefined) {
  const description = sourceNote ? appLinkMarkdown('note', sourceNote) : '';
  return createTodo({ content: toTodoContent(text), description });
}
