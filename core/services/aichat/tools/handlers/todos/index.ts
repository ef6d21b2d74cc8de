import { itemsOf } from '../../../../../utils/givenValues';
import type { Tools } from '../../types';
import { createLinkedTodos } from './createLinkedTodos';
import { getTodayTodos, searchTodos } from './reading';

export const todoTools: Tools = {
  search_todos: searchTodos,
  get_today_todos: getTodayTodos,

  create_todo(args, services) {
    const [todo] = createLinkedTodos(args, [args], services);
    if (!todo) throw new Error('待办内容不能为空');
    return { success: true, ...todo, noteId: args.source_note_id || null };
  },

  create_todos(args, services) {
    const todos = createLinkedTodos(args, itemsOf(args.todos), services);
    return { success: true, count: todos.length, todos, noteId: args.source_note_id || null };
  },
};
