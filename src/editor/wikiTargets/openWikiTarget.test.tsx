/*
 * Clicks wiki links against the real store and a fake core. `openMainWindow` loads the notes and
 * returns `click`, which hands `openWikiTarget` a window made from the store's state at that
 * moment. The tests then look at the selected note, at the calls of the mocks and at what the core
 * was asked to create.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { openWikiTarget } from './openWikiTarget';

/**
 * The first three titles differ only in case and a leading space. Ids 2 and 3 share the latest
 * time among them, and the tests expect 2. The last is newer still, but has another title.
 */
const NOTES = [
  noteRecord({ id: 1, title: 'Idea', updated_at: '2025-01-02 08:00:00' }),
  noteRecord({ id: 2, title: 'IDEA', updated_at: '2025-01-02 09:00:00' }),
  noteRecord({ id: 3, title: ' idea', updated_at: '2025-01-02 09:00:00' }),
  noteRecord({ id: 4, title: 'Other', updated_at: '2025-03-01 00:00:00' }),
];
const initial = useStore.getInitialState();

// `true` replaces the whole state instead of merging, so no notes or selection of the test before
// remain.
beforeEach(() => useStore.setState(initial, true));

async function openMainWindow(notes: readonly NoteRecord[] = NOTES, trashed: readonly NoteRecord[] = []) {
  const core = startFakeCore({
    'note:get-all': () => ({
      success: true,
      data: { notes, pagination: { page: 1, limit: 100_000, total: notes.length, totalPages: 1 } },
    }),
    'note:get-deleted': () => ({
      success: true,
      data: { notes: trashed, pagination: { page: 1, limit: 100_000, total: 1, totalPages: 1 } },
    }),
    'note:get-by-id': (id) => ({ success: true, data: notes.find((note) => note.id === id) }),
    'note:create': ({ title }) => ({ success: true, data: noteRecord({ id: 9, title }) }),
  });
  await useStore.getState().loadNotes();
  const selectNote = vi.fn();
  const jumpToSection = vi.fn();
  const warnNotFound = vi.fn();
  const offerTrashed = vi.fn();
  // The state is read anew for each click, since `openWikiTarget` compares the note it found with
  // the one selected before the click.
  const click = (link: string) => {
    const { selectedNoteId, setSelectedNoteId, createNote } = useStore.getState();
    // The mock passes the id on to the store, so that a second click starts from the note that the
    // first one has shown.
    selectNote.mockImplementation(setSelectedNoteId);
    const offers = { selectedNoteId, selectNote, createNote, jumpToSection, offerTrashed, warnNotFound };
    return openWikiTarget(link, offers);
  };
  return { core, click, selectNote, jumpToSection, offerTrashed, warnNotFound };
}

// The first click comes from no selection, so the jump is told that another note follows (`true`).
// The second finds note 2 already selected and passes `false`.
it('shows the newest note of a title, also when the list leaves it out because of a search', async () => {
  const { click, core, jumpToSection } = await openMainWindow();
  await click('idea#Goal');
  expect(useStore.getState().selectedNoteId).toBe(2);
  expect(jumpToSection).toHaveBeenLastCalledWith('Goal', true);
  await click('idea#Goal');
  expect(jumpToSection).toHaveBeenLastCalledWith('Goal', false);

  // Only note 1 stays in the list. Note 2 must still win, and must be in the list again before the
  // editor can save into it.
  useStore.setState(({ notes }) => ({ notes: notes.slice(0, 1), selectedNoteId: null }));
  await click('idea');
  expect(useStore.getState().selectedNoteId).toBe(2);
  expect(useStore.getState().notes.map(({ id }) => id)).toContain(2);
  expect(core.asked('note:create')).toEqual([]);
});

it('creates a missing note once to write in, however often the link is clicked', async () => {
  const { click, core, selectNote, warnNotFound } = await openMainWindow();
  // The first call enters the link in `beingOpened` before it awaits anything, so the second
  // returns at once.
  await Promise.all([click('New'), click('New')]);
  expect(core.asked('note:create')).toEqual([
    [{ title: 'New', content: '', tags: [], note_type: 'markdown' }],
  ]);
  expect(useStore.getState().selectedNoteId).toBe(9);
  // `true` says that the note is unwritten, which follows from its empty content.
  expect(selectNote.mock.calls).toEqual([[9, true]]);
  expect(warnNotFound).not.toHaveBeenCalled();
});

it('says that there is no such note where none can be created', async () => {
  const { click, warnNotFound, jumpToSection } = await openMainWindow();
  // This core is given no answers, unlike the one that `openMainWindow` started, so creating the
  // note can't succeed.
  startFakeCore();
  await click('New#Goal');
  expect(warnNotFound.mock.calls).toEqual([['New#Goal']]);
  expect(jumpToSection).not.toHaveBeenCalled();
});

// Ids count up from 5 in the order of `titles`. "C# 入门#Goal" begins with both "C" and "C# 入门", and
// the longer one wins with 5. "C#Goal" begins only with "C", so it leads to 6, and the rest is a
// section.
it.each([
  ['C# 入门', 5],
  ['C# 入门#Goal', 5],
  ['C#Goal', 6],
  ['如何选电脑 | 知乎', 7],
  ['［重要］ 周会|this', 8],
])('takes %s for the longest title that it begins with', async (link, id) => {
  const titles = ['C# 入门', 'C', '如何选电脑 | 知乎', '[重要] 周会'];
  const { click, core } = await openMainWindow(titles.map((title, at) => noteRecord({ id: 5 + at, title })));
  await click(link);
  expect(useStore.getState().selectedNoteId).toBe(id);
  expect(core.asked('note:create')).toEqual([]);
});

// No living note has this title, so the trash is searched next. The offer ends the call before
// anything is created.
it('makes no empty note beside one in the trash', async () => {
  const trashed = noteRecord({ id: 5, title: 'Lost', is_deleted: 1 });
  const { click, core, offerTrashed } = await openMainWindow(NOTES, [trashed]);
  await click('lost#Goal');
  expect(offerTrashed).toHaveBeenCalledWith(expect.objectContaining({ id: 5 }));
  expect(core.asked('note:create')).toEqual([]);
});
