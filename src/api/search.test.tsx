/*
 * Checks the searches against a made-up core: each test gives startFakeCore the answers of the
 * channels it needs, calls a search and looks at the value that comes back. The rows are shaped
 * like the core's, so the tests show what the search adds or converts on the way.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../common/testRecords';
import { startFakeCore } from './fakeCore';
import { searchNotesApi, searchTodosApi } from './search';

afterEach(() => vi.unstubAllGlobals());

// The core stores tags as one text, here '工作,计划', and a found note must carry them as a list.
it('finds notes with their tags as a list', async () => {
  startFakeCore({
    'note:search': () => ({
      success: true,
      data: [{ ...noteRecord({ id: 1, tags: '工作,计划' }), relevance: 3 }],
    }),
  });
  expect(await searchNotesApi('计划')).toMatchObject({
    success: true,
    data: [{ id: 1, tags: ['工作', '计划'] }],
  });
});

it('gives found todos a title, a priority and whether they are done', async () => {
  // The core's own priority and title are overwritten with 'low' and '' here, so the expected
  // values can only come from the flags and the content.
  const found = [
    todoRecord({ id: 1, content: '买菜', is_important: 1, is_urgent: 1 }),
    todoRecord({ id: 2, is_important: 1 }),
    todoRecord({ id: 3, is_urgent: 1, is_completed: 1 }),
    todoRecord({ id: 4 }),
  ].map((todo) => ({ ...todo, priority: 'low' as const, title: '' }));
  startFakeCore({ 'todo:search': () => ({ success: true, data: found }) });
  expect(await searchTodosApi('x')).toMatchObject({
    data: [
      { title: '买菜', priority: 'urgent', completed: false },
      { priority: 'important' },
      { priority: 'normal', completed: true },
      { priority: 'low' },
    ],
  });
});

it('answers every failure as a value', async () => {
  // No core has been started in this test yet, so these two expectations meet a page without a
  // search. They have to stay above startFakeCore.
  expect(await searchNotesApi('x')).toEqual({ success: false, error: 'Notes search API not available' });
  expect(await searchTodosApi('x')).toEqual({ success: false, error: 'Todos search API not available' });
  startFakeCore({
    'note:search': () => ({ success: false, error: '数据库繁忙' }),
    'todo:search': () => Promise.reject(new Error('断开')),
  });
  expect(await searchNotesApi('x')).toEqual({ success: false, error: '数据库繁忙' });
  expect(await searchTodosApi('x')).toEqual({ success: false, error: '断开' });
});
