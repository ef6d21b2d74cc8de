import type { JSONContent } from '@tiptap/core';
import { todoReferenceMarkdown } from '../../../common/markdown/todoReferences';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { appLinkMarkdown, itemRef } from '../../utils/links/itemLinks';

export type TodoReferenceKind = 'single' | 'list';

export interface TodoListChoice {
  readonly kind: 'list';
  /** The scope. */
  readonly reference: string;
  /** The title. */
  readonly content: string;
}

export type TodoEmbedChoice = TodoRecord | TodoListChoice;

/** A node for the rich-text editor, with the `markdown` that says the same in the source editor. */
interface TodoEmbed extends JSONContent {
  readonly type: 'todoListEmbed' | 'taskList';
  readonly markdown: string;
}

/** What goes into a note for a chosen todo or list of todos. */
export function buildTodoEmbed(choice: TodoEmbedChoice): TodoEmbed {
  return 'kind' in choice ? buildList(choice) : buildTask(choice);
}

function buildList({ reference, content }: TodoListChoice): TodoEmbed {
  const title = content || '待办清单';
  return {
    type: 'todoListEmbed',
    attrs: { reference, title },
    markdown: appLinkMarkdown('todo-list', { sync_id: reference, title }),
  };
}

function buildTask(todo: TodoRecord): TodoEmbed {
  const todoRef = itemRef(todo);
  const text = todo.content || '待办';
  const checked = Boolean(todo.is_completed);
  const paragraph = { type: 'paragraph', content: [{ type: 'text', text }] };
  return {
    type: 'taskList',
    attrs: {},
    content: [{ type: 'taskItem', attrs: { checked, todoRef }, content: [paragraph] }],
    markdown: `- [${checked ? 'x' : ' '}] ${todoReferenceMarkdown(text, todoRef)}`,
  };
}
