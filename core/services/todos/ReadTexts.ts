import { textsOfTodo } from '../../../common/textsOfTodo';
import type { TodoRecord, TodoTexts } from '../../../common/types/todos/todo';

/** What each widget, plugin or MCP client has last read of a todo. The user may have written more since. */
export class ReadTexts {
  private readonly texts = new Map<string, TodoTexts>();

  remember(reader: string, todos: readonly TodoRecord[]): void {
    for (const todo of todos) this.texts.set(`${reader} ${todo.id}`, textsOfTodo(todo));
  }

  find(reader: string, id: number): TodoTexts | undefined {
    return this.texts.get(`${reader} ${id}`);
  }
}
