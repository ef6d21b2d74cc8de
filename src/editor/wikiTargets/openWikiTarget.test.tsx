import { beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { findNotesByTitle } from '../../markdown/links/findNotesByTitle';
import { useStore } from '../../store/useStore';
import { openWikiTarget } from './openWikiTarget';

const NOTES = [
  noteRecord({ id: 1, title: 'Idea', updated_at: '2025-01-02 08:00:00' }),
  noteRecord({ id: 2, title: 'IDEA', updated_at: '2025-01-02 09:00:00' }),
  noteRecord({ id: 3, title: ' idea', updated_at: '2025-01-02 09:00:00' }),
  noteRecord({ id: 4, title: 'Other', updated_at: '2025-03-01 00:00:00' }),
];
const initial = useStore.getInitialState();

beforeEach(() => useStore.setState(initial, true));

async function openMainWindow(notes: readonly NoteRecord[] = NOTES) {
  const core = startFakeCore({
    'note:get-all': () => ({
      success: true,
      data: { notes, pagination: { page: 1, limit: 100_000, total: notes.length, totalPages: 1 } },
    }),
    'note:get-by-id': (id) => ({ success: true, data: notes.find((note) => note.id === id) }),
    'note:create': ({ title }) => ({ success: true, data: noteRecord({ id: 9, title }) }),
  });
  await useStore.getState().loadNotes();
  const jumpToSection = vi.fn();
  const warnNotFound = vi.fn();
  const click = (title: string, section?: string, isNoteWindow = false) => {
    const { selectedNoteId, setSelectedNoteId: selectNote, createNote } = useStore.getState();
    const offers = { selectedNoteId, selectNote, findNotes: findNotesByTitle, jumpToSection, warnNotFound };
    return openWikiTarget(title, section, isNoteWindow ? offers : { ...offers, createNote });
  };
  return { core, click, jumpToSection, warnNotFound };
}

it('shows the newest note of a title, also when the list leaves it out because of a search', async () => {
  const { click, core, jumpToSection } = await openMainWindow();
  await click('idea', 'Goal');
  expect(useStore.getState().selectedNoteId).toBe(2);
  expect(jumpToSection).toHaveBeenLastCalledWith('Goal', true);
  await click('idea', 'Goal');
  expect(jumpToSection).toHaveBeenLastCalledWith('Goal', false);

  useStore.setState(({ notes }) => ({ notes: notes.slice(0, 1), selectedNoteId: null }));
  await click('idea');
  expect(useStore.getState().selectedNoteId).toBe(2);
  expect(useStore.getState().notes.map(({ id }) => id)).toContain(2);
  expect(core.asked('note:create')).toEqual([]);
});

it('creates a missing note once, however often the link is clicked', async () => {
  const { click, core, warnNotFound } = await openMainWindow();
  await Promise.all([click('New'), click('New')]);
  expect(core.asked('note:create')).toEqual([
    [{ title: 'New', content: '', tags: [], note_type: 'markdown' }],
  ]);
  expect(useStore.getState().selectedNoteId).toBe(9);
  expect(warnNotFound).not.toHaveBeenCalled();
});

it('says that there is no such note where none can be created', async () => {
  const { click, warnNotFound, jumpToSection } = await openMainWindow();
  await click('New', 'Goal', true);
  startFakeCore();
  await click('Newer');
  expect(warnNotFound.mock.calls).toEqual([['New'], ['Newer']]);
  expect(jumpToSection).not.toHaveBeenCalled();
});
