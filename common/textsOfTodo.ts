import type { TodoRecord, TodoTexts } from './types/todos/todo';

/** Some databases hold nulls for texts that are empty. */
export function textsOfTodo({ content, description, tags }: TodoRecord): TodoTexts {
  return { content, description: description ?? '', tags: tags ?? '' };
}
