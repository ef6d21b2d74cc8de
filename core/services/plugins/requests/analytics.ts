import { noteServiceOf } from './notes';
import { todoDAOOf } from './todos';
import type { Scope } from './types';
import { unwrapServiceResponse } from './values';

/**
 * The limit asked for when notes are fetched. The total is the number of notes returned, not a
 * separate count in the database.
 */
const MOST_NOTES = 10_000;

export const analytics: Scope = {
  permission: 'analytics:read',
  unknownAction: '未知的分析 RPC 动作',
  actions: {
    notesStats: {
      run: async (_payload, caller) => {
        const answer = await noteServiceOf(caller).getNotes({ limit: MOST_NOTES });
        const notes = unwrapServiceResponse(answer, '获取笔记统计失败')?.notes ?? [];
        const counts = new Map<string, number>();
        for (const { category } of notes) {
          const name = category || '未分类';
          // A category seen for the first time starts from 0. Notes without one are counted
          // together under `未分类`.
          counts.set(name, (counts.get(name) ?? 0) + 1);
        }
        return { total: notes.length, byCategory: Object.fromEntries(counts) };
      },
    },
    todosStats: {
      run: (_payload, caller) => {
        const todos = todoDAOOf(caller).findAll({ includeCompleted: true });
        const total = todos.length;
        const completed = todos.filter((todo) => todo.is_completed).length;
        return { total, completed, pending: total - completed, completionRate: total && completed / total };
      },
    },
  },
};
