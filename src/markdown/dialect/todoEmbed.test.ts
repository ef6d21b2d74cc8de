import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { buildTodoEmbed, type TodoEmbedChoice } from './todoEmbed';

it.each<[TodoEmbedChoice, string]>([
  [
    todoRecord({ id: 1, sync_id: 'a b', content: '[x]', is_completed: 1 }),
    '- [x] [\\[x\\]](app://todo/a%20b)',
  ],
  [todoRecord({ id: 2 }), '- [ ] [待办](app://todo/2)'],
  [{ kind: 'list', reference: 'tag/a', content: 'a[1]' }, '[a 1 ](app://todo-list/tag%2Fa)'],
  [{ kind: 'list', reference: 'all', content: '' }, '[待办清单](app://todo-list/all)'],
])('writes choice %# as Markdown', (choice, markdown) => {
  expect(buildTodoEmbed(choice).markdown).toBe(markdown);
});
