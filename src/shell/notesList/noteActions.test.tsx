/*
 * Runs the note actions against a fake core and compares what they ask of it and which notices
 * they raise. Each test starts the core with the handlers it needs, calls an action with a record
 * from `note`, then reads the recorded requests. The notices gather in one array shared by all
 * tests, which is emptied after each.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { PageNote } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { setLanguage } from '../../i18n/translate';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { type NotifyEvent, subscribeNotify } from '../../ui/notify/notify';
import { createLinkedTodo, duplicate } from './noteActions';

const notices: NotifyEvent[] = [];
let endNotices = () => {};

beforeEach(() => {
  endNotices = subscribeNotify((event) => notices.push(event));
});
afterEach(() => {
  endNotices();
  // The subscription pushes into this same array, so it is emptied in place.
  notices.length = 0;
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * The space in `sync_id` shows whether links encode it: "a b" has to arrive as "a%20b".
 */
function note(fields: Partial<PageNote>): PageNote {
  return { ...noteRecord({ id: 7, sync_id: 'a b' }), tags: [], ...fields };
}

// In the second case the empty line, the bare heading and the lone picture are all passed over.
// The escaped `\*` comes out as a plain `*`.
it.each([
  ['its title', { title: ' 计划 ' }, '计划'],
  [
    'its first line',
    { title: '无标题', content: '\n##  \n![](images/a.png)\n# **下周**交 12\\*5\n牛奶' },
    '下周交 12*5',
  ],
  ['code above words', { content: '```\na\n```\n\n$$\nb\n$$\n周报' }, '周报'],
  ['neither', {}, '未命名待办'],
  ['fields', { content: '---\nweather: 晴\n---\n去了公园' }, '去了公园'],
  ['a drawing', { note_type: 'whiteboard' as const, content: '{"elements":[]}' }, '未命名待办'],
  ['200 characters of a long title', { title: '长'.repeat(300) }, '长'.repeat(200)],
])('names a linked todo after %s', async (_case, fields, content) => {
  const core = startFakeCore({
    'todo:create': ({ content }) => ({ success: true, data: todoRecord({ id: 1, content }) }),
  });
  const opened = vi.fn();
  window.addEventListener('zezar:open-todo', opened, { once: true });
  await createLinkedTodo(note(fields));
  expect(core.asked('todo:create')).toMatchObject([
    [{ content, description: expect.stringMatching(/\]\(app:\/\/note\/a%20b\)$/) }],
  ]);
  const [notice] = notices;
  expect(notice).toMatchObject({ message: `已新建待办「${content.slice(0, 16)}」，关联到这篇笔记` });
  if (notice?.type === 'toast') notice.action?.onClick();
  expect(opened.mock.lastCall?.[0].detail).toMatchObject({ id: 1 });
});

it.each([
  ['zh-CN', 'Plan', 'Plan 副本'],
  ['en-US', 'Plan', 'Plan Copy'],
  ['en-US', 'Untitled', ''],
])('duplicates a note in %s: "%s" as "%s"', async (language, title, copyTitle) => {
  setLanguage(language);
  // Reassigned by `saveTyped`, and read by the handler only when it is called, so the answer
  // depends on whether the save came first.
  let stored = noteRecord({
    id: 7,
    title,
    content: 'old',
    tags: 'a,b',
    note_type: 'whiteboard',
    category: 'c',
  });
  const core = startFakeCore({
    'note:get-by-id': () => ({ success: true, data: stored }),
    'note:create': () => ({ success: true, data: noteRecord({ id: 8 }) }),
  });
  const saveTyped = () => {
    stored = { ...stored, content: 'x' };
  };
  // The list's record still says "old". A copy with "x" proves that pending edits are saved before
  // the note is read.
  onTestFinished(registerEditorFlush(saveTyped));
  expect(await duplicate(note({ title, content: 'old' }))).toBe(true);
  expect(core.asked('note:create')).toMatchObject([
    [{ title: copyTitle, content: 'x', tags: 'a,b', note_type: 'whiteboard', category: 'c' }],
  ]);
});

it('links no task of a copy to the todo of the original', async () => {
  const content = '- [x] [milk](app://todo/a)';
  const core = startFakeCore({
    'note:get-by-id': () => ({ success: true, data: noteRecord({ id: 7, content }) }),
    'note:create': () => ({ success: true, data: noteRecord({ id: 8 }) }),
  });
  await duplicate(note({}));
  expect(core.asked('note:create')).toMatchObject([[{ content: '- [x] milk' }]]);
});

it('tells of every failure', async () => {
  // The expected messages are Chinese, and the cases above may have left another language set.
  setLanguage('zh-CN');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // No handlers are given, so both actions run into their error paths.
  startFakeCore();
  await createLinkedTodo(note({}));
  expect(await duplicate(note({}))).toBe(false);
  expect(notices).toMatchObject([
    { severity: 'error', message: '新建关联待办失败' },
    { severity: 'error', message: '复制笔记失败' },
  ]);
});
