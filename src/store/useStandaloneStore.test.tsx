/*
 * Checks the store of a secondary window against a fake core whose answers each test chooses. The
 * state goes back to its initial form before every test; the middle group then loads note 7, so
 * that its saves, pins and incoming updates have a note to work on.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord } from '../../common/testRecords';
import { startFakeCore } from '../api/fakeCore';
import { useStandaloneStore } from './useStandaloneStore';

const state = () => useStandaloneStore.getState();

beforeEach(() => {
  vi.unstubAllGlobals();
  // `true` replaces the state instead of merging into it. The initial state holds the actions too,
  // so they survive.
  useStandaloneStore.setState(useStandaloneStore.getInitialState(), true);
});

it('has a note only in a note window', () => {
  // The id is handed over in both cases; the window type alone decides whether it becomes the
  // selected note.
  state().setWindowConfig('todo', { noteId: 7 });
  expect(state().selectedNoteId).toBeNull();
  state().setWindowConfig('note', { noteId: 7 });
  expect(state().selectedNoteId).toBe(7);
});

describe('the note of the window', () => {
  beforeEach(async () => {
    startFakeCore({
      'note:get-by-id': (id) => ({ success: true, data: noteRecord({ id, title: 'A', tags: 'a,b' }) }),
    });
    await state().loadNote(7);
  });

  it('has its tags as a list', () => {
    expect(state()).toMatchObject({ selectedNoteId: 7, notes: [{ id: 7, tags: ['a', 'b'] }] });
  });

  it('counts as saved only when the core answers it', async () => {
    startFakeCore({ 'note:update': () => ({ success: true }) });
    expect(await state().updateNote(7, { title: 'B' })).toEqual({
      success: false,
      error: '保存未返回已持久化的笔记，请重试',
    });
    // The core's own message is passed on, and the title stays "A" because a failed save never
    // touches the note at hand.
    startFakeCore({ 'note:update': () => ({ success: false, error: '磁盘已满' }) });
    expect(await state().autoSaveNote(7, { title: 'B' })).toEqual({ success: false, error: '磁盘已满' });
    expect(state().notes[0]?.title).toBe('A');

    startFakeCore({ 'note:update': (id, { title }) => ({ success: true, data: noteRecord({ id, title }) }) });
    expect(await state().updateNote(7, { title: 'B' })).toMatchObject({
      success: true,
      data: { title: 'B' },
    });
    // The answer replaces the note as a whole, so the earlier tags "a" and "b" are gone, though
    // only the title was changed.
    expect(state().notes[0]).toMatchObject({ title: 'B', tags: [] });
  });

  it('is pinned even when the answer does not hold it', async () => {
    startFakeCore({ 'note:toggle-pin': () => ({ success: true }) });
    expect(await state().togglePinNote(7)).toBe(true);
    // The answer brought no note, so the store flipped the pin of its own copy.
    expect(state().notes[0]?.is_pinned).toBe(1);
    startFakeCore();
    expect(await state().togglePinNote(7)).toBe(false);
  });

  it('follows its own changes elsewhere and no others', () => {
    // Note 8 isn't the selected one, so its update is dropped rather than added to the list.
    state().applyIncomingNoteUpdate(noteRecord({ id: 8, title: 'other' }));
    expect(state().notes[0]?.title).toBe('A');
    state().applyIncomingNoteUpdate(noteRecord({ id: 7, title: 'B', tags: 'c' }));
    expect(state().notes).toMatchObject([{ title: 'B', tags: ['c'] }]);
  });
});

// A missing bridge comes out as an ordinary failed result in each action, not as a rejected
// promise.
it('does without a core', async () => {
  expect(await state().loadNote(7)).toBeNull();
  expect(await state().updateNote(7, {})).toEqual({ success: false, error: 'API不可用' });
  expect(await state().togglePinNote(7)).toBe(false);
});
