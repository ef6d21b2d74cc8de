/*
 * Searches notes for plugins, with one permission for the whole scope. Both actions ask the note
 * service and answer with ids, to which fullText adds the titles. The content of a note isn't part
 * of either answer.
 */
import { fieldsOf } from '../../../../common/isRecord';
import { noteServiceOf, readListOptions } from './notes';
import type { Scope } from './types';
import { givenText, numberOf, textOf, unwrapServiceResponse } from './values';

export const search: Scope = {
  permission: 'search:advanced',
  checkService: noteServiceOf,
  unknownAction: '未知的搜索 RPC 动作',
  actions: {
    fullText: {
      run: async ({ query, options }, caller) => {
        const { limit, category } = fieldsOf(options);
        // The || also catches 0, so a limit of 0 means 50, like a missing one.
        const answer = await noteServiceOf(caller).searchNotes(textOf(query), {
          limit: numberOf(limit) || 50,
          category: givenText(category),
        });
        const found = unwrapServiceResponse(answer, '搜索失败') ?? [];
        const results = found.map(({ id, title }) => ({ noteId: id, title, matches: [{ content: title }] }));
        // total counts the results in this answer, so it says nothing about matches beyond the
        // limit.
        return { results, total: results.length };
      },
    },
    filter: {
      run: async ({ conditions }, caller) => {
        const answer = await noteServiceOf(caller).getNotes(readListOptions(fieldsOf(conditions)));
        return { noteIds: unwrapServiceResponse(answer, '过滤失败')?.notes.map(({ id }) => id) ?? [] };
      },
    },
  },
};
