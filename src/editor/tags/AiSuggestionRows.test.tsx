/*
 * Renders the suggestion rows over a real `NoteEditing` and a mocked bridge, and plays a user who
 * goes to another note and comes back. `open` sets up two notes and shows the first, and its
 * `leaveFor` makes one such round trip under fake timers. What the AI was asked is read from the
 * `autoAnnotate` mock, and what the user would see from the screen.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useStore } from 'zustand';
import { noteRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { toPageNote } from '../../store/main/notes/noteList';
import { mainNoteWindow } from '../../store/saving/NoteWindow';
import { renderInPage } from '../../theme/renderInPage';
import { NoteEditing } from '../note/NoteEditing';
import { AiSuggestionRows } from './AiSuggestionRows';
import { useAiSuggestions } from './useAiSuggestions';

vi.mock('../../store/main/notes/AllNotes');

const ON = { success: true, data: { enabled: true, autoTitleEnabled: true, autoTagsEnabled: true } };

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function open(fields: Partial<NoteRecord> = {}, getConfig: () => Promise<unknown> = async () => ON) {
  // Thirty characters are just enough for a request. The second note is empty, so leaving it asks
  // for nothing.
  const first = toPageNote(
    noteRecord({ id: 1, title: '', content: 'x'.repeat(30), tags: 'Work', ...fields }),
  );
  const second = toPageNote(noteRecord({ id: 2, content: '', tags: 'home,Work' }));
  vi.mocked(readAllNotes).mockResolvedValue([first, second]);
  const autoAnnotate = vi
    .fn()
    .mockResolvedValue({ success: true, data: { title: ' 计划 ', tags: ['work', '旅行'] } });
  vi.stubGlobal('appBridge', { ai: { getConfig, autoAnnotate } });

  const editing = new NoteEditing(mainNoteWindow, () => {});
  editing.show(first);
  function Rows() {
    // The id comes from the editing store, so the suggestions follow the note that is shown.
    const suggestions = useAiSuggestions(useStore(editing.store, (state) => state.noteId));
    return <AiSuggestionRows editing={editing} suggestions={suggestions} />;
  }
  renderInPage(<Rows />);
  const leaveFor = async (ms: number) => {
    act(() => editing.show(second));
    // The async variant also lets pending promises settle, so the mocked answer has arrived before
    // the way back.
    await act(() => vi.advanceTimersByTimeAsync(ms));
    // What was found for the first note must not show up over the second.
    expect(screen.queryByText(/AI/)).toBeNull();
    act(() => editing.show(first));
  };
  return { editing, autoAnnotate, leaveFor };
}

it('offers title and tags for a note that was left, and applies what is clicked', async () => {
  const { editing, autoAnnotate, leaveFor } = open();
  await leaveFor(1400);
  expect(autoAnnotate).not.toHaveBeenCalled();
  await leaveFor(1500);
  await leaveFor(1500);
  // Three visits make one request: 1400 ms away is too short, and the third finds the same text
  // answered moments ago. The library's tags hold `Work` once, though both notes carry it.
  expect(autoAnnotate.mock.calls).toEqual([
    [{ title: '', content: 'x'.repeat(30), existingTags: ['Work'], libraryTags: ['Work', 'home'] }],
  ]);
  expect(editing.store.getState().isDirty).toBe(false);
  // The note has `Work` already, and case makes no difference.
  expect(screen.queryByText('+ work')).toBeNull();

  fireEvent.click(screen.getByText('+ 旅行'));
  fireEvent.click(screen.getByText('采纳'));
  expect(editing.store.getState()).toMatchObject({ title: '计划', tags: 'Work,旅行' });
  expect(screen.queryByText(/AI/)).toBeNull();
});

it('tells of a failure, and tries again at the next visit', async () => {
  const { autoAnnotate, leaveFor } = open();
  // Only the first request fails. A failure isn't remembered as an answer, so the next visit asks
  // again without waiting.
  autoAnnotate.mockResolvedValueOnce({ success: false, error: '超时' });
  await leaveFor(1500);
  expect(screen.getByText('AI 整理失败：超时')).toBeDefined();
  await leaveFor(1500);
  expect(screen.queryByText(/失败/)).toBeNull();
  expect(screen.getByText('计划')).toBeDefined();
});

it.each<[string, Partial<NoteRecord>, (() => Promise<unknown>)?]>([
  ['a short text', { content: ` ${'x'.repeat(29)} ` }],
  ['a whiteboard', { note_type: 'whiteboard' }],
  ['settings that cannot be read', {}, () => Promise.reject(new Error('服务尚未初始化，请稍后重试'))],
  [
    'a title that is there',
    { title: 'Plan' },
    async () => ({ ...ON, data: { ...ON.data, autoTagsEnabled: false } }),
  ],
])('asks and shows nothing for %s', async (_, fields, getConfig) => {
  const { autoAnnotate, leaveFor } = open(fields, getConfig);
  await leaveFor(1500);
  expect(autoAnnotate).not.toHaveBeenCalled();
  expect(screen.queryByText(/AI/)).toBeNull();
});
