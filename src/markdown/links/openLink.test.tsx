import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { type NotifyEvent, subscribeNotify } from '../../ui/notify/notify';
import { openLink } from './openLink';

const done = () => ({ success: true }) as const;

beforeEach(() => {
  // Starts away from the notes with the trash open, so that the view and closed trash expected
  // later can only come from openLink.
  useStore.setState({ notes: [], selectedNoteId: null, currentView: 'todo', noteTrashOpen: true });
});
afterEach(() => {
  vi.unstubAllGlobals();
  history.replaceState(null, '', '/');
});

// 12 is matched by id, note-12 by sync_id; both kinds of link go through openNote.
it.each(['app://note/12', 'app://whiteboard/note-12'])('shows the note of %s', async (link) => {
  useStore.getState().upsertNotesFromMain([noteRecord({ id: 11 }), noteRecord({ id: 12 })]);
  expect(await openLink(link)).toBe(true);
  expect(useStore.getState()).toMatchObject({
    selectedNoteId: 12,
    currentView: 'notes',
    noteTrashOpen: false,
  });
});

it('finds notes that a search has left out, and none that are gone', async () => {
  // The store is empty here, so openNote reads all notes from the core: 13 isn't among them, while
  // 12 is found and held.
  startFakeCore({
    'note:get-all': () => ({
      success: true,
      data: { notes: [noteRecord({ id: 12 })], pagination: { page: 1, limit: 1, total: 1, totalPages: 1 } },
    }),
  });
  expect(await openLink('app://note/13')).toBe(false);
  expect(useStore.getState().currentView).toBe('todo');
  expect(await openLink('app://note/note-12')).toBe(true);
  expect(useStore.getState().notes.map(({ id }) => id)).toEqual([12]);
});

it('gives a note its own window when a note window asks', async () => {
  // isNoteWindow reads this type from the address.
  history.replaceState(null, '', '/?type=note');
  const core = startFakeCore({ 'window:create-note-window': () => ({ windowId: 'note-12-1' }) });
  useStore.getState().upsertNotesFromMain([noteRecord({ id: 12 })]);
  expect(await openLink('app://note/12')).toBe(true);
  expect(core.asked('window:create-note-window')).toEqual([[12]]);
  expect(useStore.getState().selectedNoteId).toBeNull();
});

it('asks for the dialogs of todos and todo lists', async () => {
  const heard: unknown[] = [];
  const hear = (event: Event) => heard.push(event instanceof CustomEvent && event.detail);
  window.addEventListener('zezar:open-todo', hear);
  window.addEventListener('zezar:open-todo-list', hear);
  const todo = todoRecord({ id: 1, sync_id: 'abc' });
  const core = startFakeCore({ 'todo:getAll': () => ({ success: true, data: [todo] }) });

  expect(await openLink('app://todo/abc')).toBe(true);
  expect(await openLink('app://todo/gone')).toBe(false);
  expect(await openLink('app://todo-list/note%2F12')).toBe(true);
  expect(await openLink('app://todo-list/tag/工作')).toBe(true);
  expect(heard).toEqual([todo, 'note/12', 'tag/工作']);
  expect(core.asked('todo:getAll')[0]).toEqual([{ includeCompleted: true }]);
});

it('hands everything else to the system', async () => {
  const core = startFakeCore({
    'system:open-path': done,
    'system:open-external': done,
    'attachments:open': () => ({ success: false, error: '附件不存在' }),
  });
  const notices: NotifyEvent[] = [];
  const stop = subscribeNotify((event) => notices.push(event));
  for (const link of ['file:///C:/dir/a%20b.pdf', 'example.com', 'app://images/截 图.png']) {
    // True although the attachment fails to open: the link could be read, and the failure is told
    // by a notice.
    expect(await openLink(link)).toBe(true);
  }
  stop();
  expect(core.asked('system:open-path')).toEqual([['C:/dir/a b.pdf']]);
  expect(core.asked('system:open-external')).toEqual([['https://example.com/']]);
  expect(core.asked('attachments:open')).toEqual([['images/截 图.png']]);
  expect(notices).toMatchObject([{ severity: 'error', message: '打开失败：附件不存在' }]);
  expect(await openLink('javascript:alert(1)')).toBe(false);
});
