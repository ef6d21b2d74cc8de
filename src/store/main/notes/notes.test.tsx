/*
 * Drives the actions of the notes through the real store, against a fake core that answers
 * requests by channel name. `startNoteCore` keeps records in a map, so a test can compare what the
 * page shows with what is stored; tests that need special answers start a core of their own.
 * Several checks compare by identity or count notifications, because the store is meant to stay
 * silent when nothing changed.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { startFakeCore } from '../../../api/fakeCore';
import { useLinkGraphStore } from '../../linkGraphStore';
import { useStore } from '../../useStore';

/**
 * Taken once, before a test has changed anything. What the slices keep outside the state, such as
 * `hasShownAll` in the loading of notes, is not reset with it.
 */
const initial = useStore.getInitialState();

beforeEach(() => {
  vi.restoreAllMocks();
  // With `true` the state is replaced, not merged, so nothing that a test has set is left over.
  useStore.setState(initial, true);
});

/** A core that keeps notes, so that a test sees what would be stored. */
function startNoteCore(...records: readonly NoteRecord[]) {
  // A map keeps a changed entry in its place, so the core lists notes in the order given here and
  // does not sort them.
  const stored = new Map(records.map((note) => [note.id, note]));
  const list = (isDeleted: 0 | 1) => {
    const notes = [...stored.values()].filter((note) => note.is_deleted === isDeleted);
    const pagination = { page: 1, limit: 100_000, total: notes.length, totalPages: 1 };
    // Every answer of the core is a copy.
    return structuredClone({ success: true, data: { notes, pagination } } as const);
  };
  const change = (id: number, fields: object) => {
    const note = stored.get(id);
    if (!note) return { success: false, error: '笔记不存在' } as const;
    const data: NoteRecord = { ...note, ...fields };
    stored.set(id, data);
    return { success: true, data } as const;
  };
  // Reading by id is a change without fields, so an unknown id gets the same refusal as an update
  // of it would.
  const core = startFakeCore({
    'note:get-all': () => list(0),
    'note:get-deleted': () => list(1),
    'note:get-trash-policy': () => ({ success: true, data: { days: 30, since: '2025-01-01 00:00:00' } }),
    'note:get-by-id': (id) => change(id, {}),
    'note:update': (id, changes) => change(id, changes),
    'note:toggle-pin': (id) => change(id, { is_pinned: stored.get(id)?.is_pinned ? 0 : 1 }),
    'note:delete': (id) => {
      // Deleting only sets the flag: the note leaves the one list and appears in the other. The
      // answer carries a message and no note.
      const answer = change(id, { is_deleted: 1 });
      return answer.success ? { success: true, message: '笔记已移动到回收站' } : answer;
    },
    'note:restore': (id) => change(id, { is_deleted: 0 }),
  });
  return { ...core, stored, change };
}

const notesNow = () => useStore.getState().notes;

describe('loading', () => {
  it('keeps every record that did not change, and is silent when none did', async () => {
    const scene = JSON.stringify({ elements: [1, 2] });
    const core = startNoteCore(
      noteRecord({ id: 1, title: 'Plan', tags: 'a,b', content: '[[Other]]' }),
      noteRecord({ id: 2, note_type: 'whiteboard', content: scene }),
    );
    await useStore.getState().loadNotes();
    const first = notesNow();
    // The key 2 is the id of the whiteboard, the value 2 its number of elements.
    expect(useStore.getState()).toMatchObject({ isLoading: false, whiteboardElementCounts: { 2: 2 } });

    const draw = vi.fn();
    // One mock listens to both stores, so a single notification from either fails the check below.
    const stopDrawing = [useStore.subscribe(draw), useLinkGraphStore.subscribe(draw)];
    // Set up after the first load, which had to parse the scene once. The second load must get by
    // with the count it already has.
    const parse = vi.spyOn(JSON, 'parse');
    await useStore.getState().loadNotes();
    // The core answers with copies, so the very same array shows that the page kept its own
    // records.
    expect(notesNow()).toBe(first);
    expect(draw).not.toHaveBeenCalled();
    expect(parse).not.toHaveBeenCalledWith(scene);
    for (const stop of stopDrawing) stop();

    core.change(1, { title: 'Plan B' });
    await useStore.getState().loadNotes();
    expect(notesNow()[0]?.title).toBe('Plan B');
    // Only the changed note is a new object; its neighbour stays the one from the first load.
    expect(notesNow()[1]).toBe(first[1]);
  });

  it('moves no note while the text of a changed one is on its way', async () => {
    // From id to revision. The title repeats the revision, so a test can see which text has
    // arrived.
    const revisions = new Map([
      [901, 1],
      [902, 1],
    ]);
    const read = (id: number) => noteRecord({ id, title: `${revisions.get(id)}` });
    startFakeCore({
      'note:get-all': ({ records = 0 } = {}) => {
        // Only the first `records` notes come whole, and none when the number is left out.
        // `listed` names all ids with their revisions, and the remaining texts can be asked for by
        // id.
        const notes = [...revisions.keys()].slice(0, records).map(read);
        const pagination = { page: 1, limit: 100_000, total: 2, totalPages: 1 };
        return { success: true, data: { notes, pagination, listed: [...revisions] } };
      },
      'note:get-some': (ids) => ({ success: true, data: ids.map(read) }),
    });
    await useStore.getState().loadNotes();
    // Collects every order that a subscriber gets to see, so a note that jumps away and returns
    // before the end is noticed too.
    const orders = new Set<string>();
    const stop = useStore.subscribe(({ notes }) => orders.add(String(notes.map(({ id }) => id))));
    revisions.set(902, 2);
    await useStore.getState().loadNotes();
    stop();
    expect(notesNow()[1]?.title).toBe('2');
    expect([...orders]).toEqual(['901,902']);
  });

  it('asks once when several screens ask at the same time', async () => {
    const core = startNoteCore(noteRecord({ id: 1 }));
    const { loadNotes } = useStore.getState();
    // All three calls are made before the first answer is there, so the later two join the load
    // under way.
    await Promise.all([loadNotes(), loadNotes(), loadNotes()]);
    expect(core.asked('note:get-all')).toHaveLength(1);
    // The shared load is let go once it has ended, so this call asks the core again.
    await loadNotes();
    expect(core.asked('note:get-all')).toHaveLength(2);
  });

  it('keeps the notes when it fails', async () => {
    startNoteCore(noteRecord({ id: 1 }));
    await useStore.getState().loadNotes();
    // A core without handlers takes the place of the first, so the next read fails.
    startFakeCore();
    await useStore.getState().loadNotes();
    expect(notesNow()).toHaveLength(1);
    expect(useStore.getState().isLoading).toBe(false);
  });
});

it('moves a note to its place when it is pinned, and back, but not among what a search has found', async () => {
  const core = startNoteCore(
    noteRecord({ id: 1, is_pinned: 1, updated_at: '2025-01-01 00:00:00' }),
    noteRecord({ id: 2, updated_at: '2025-01-03 00:00:00' }),
    noteRecord({ id: 3, updated_at: '2025-01-02 00:00:00' }),
  );
  await useStore.getState().loadNotes();
  const toggle = async () => {
    await useStore.getState().togglePinNote(3);
    return notesNow().map(({ id }) => id);
  };
  // Notes 3 and 1 are both pinned now and go before 2; of the two, 3 has the later change, 2
  // January against 1 January.
  expect(await toggle()).toEqual([3, 1, 2]);
  // Without its pin, 3 falls behind 2, which was changed a day later.
  expect(await toggle()).toEqual([1, 2, 3]);
  // With a query set, the list counts as search results: the pin is still stored, as the last line
  // checks, but the order stays.
  useStore.setState({ searchQuery: 'x' });
  expect(await toggle()).toEqual([1, 2, 3]);
  expect(core.stored.get(3)?.is_pinned).toBe(1);
});

describe('the trash', () => {
  it('takes a note in, moves the selection on, and gives the note back', async () => {
    startNoteCore(noteRecord({ id: 1 }), noteRecord({ id: 2 }), noteRecord({ id: 3 }));
    const { loadNotes, setSelectedNoteId, deleteNote, restoreNote } = useStore.getState();
    await loadNotes();
    setSelectedNoteId(2);
    expect(await deleteNote(2)).toEqual({ success: true });
    // The selected note was removed, so the one after it in the list takes over.
    expect(useStore.getState().selectedNoteId).toBe(3);
    expect(notesNow().map(({ id }) => id)).toEqual([1, 3]);
    // The deletion does not wait for the trash to be read again, so its list may come a moment
    // later.
    await expect.poll(() => useStore.getState().trashNotes).toHaveLength(1);

    useStore.getState().setSelectedTrashNoteId(2);
    expect(await restoreNote(2)).toEqual({ success: true });
    // The restored note was the one selected in the trash, so that selection is cleared with it.
    expect(useStore.getState()).toMatchObject({ trashNotes: [], selectedTrashNoteId: null });
    expect(notesNow()).toHaveLength(3);
  });

  it('loses nothing when the core refuses', async () => {
    startNoteCore(noteRecord({ id: 1 }));
    await useStore.getState().loadNotes();
    expect(await useStore.getState().deleteNote(9)).toEqual({ success: false, error: '笔记不存在' });
    // This core has no handler for batch deletion, so the request fails and the note has to stay.
    expect(await useStore.getState().batchDeleteNotes([1])).toMatchObject({ success: false });
    expect(notesNow()).toHaveLength(1);
  });
});

describe('changes from elsewhere', () => {
  beforeEach(async () => {
    startNoteCore(noteRecord({ id: 1, title: 'One', tags: 'a' }), noteRecord({ id: 2 }));
    await useStore.getState().loadNotes();
  });

  it('keep the tags of a note a list', () => {
    useStore.getState().updateNoteInList(noteRecord({ id: 1, title: 'Two', tags: 'a,b' }));
    expect(notesNow()[0]).toMatchObject({ title: 'Two', tags: ['a', 'b'] });
    // A change that says nothing of tags must leave the parsed list alone.
    useStore.getState().updateNoteInList({ id: 1, title: 'Three' });
    expect(notesNow()[0]).toMatchObject({ title: 'Three', tags: ['a', 'b'] });
  });

  it('draw nothing when they say what is known', () => {
    const before = notesNow();
    // The tags arrive as text and are parsed into a new list, yet equal content must not produce a
    // new array of notes.
    useStore.getState().updateNoteInList(noteRecord({ id: 1, title: 'One', tags: 'a' }));
    useStore.getState().upsertNotesFromMain([noteRecord({ id: 2 })]);
    expect(notesNow()).toBe(before);
  });

  it('put new notes first and leave deleted ones out', () => {
    useStore
      .getState()
      .upsertNotesFromMain([
        noteRecord({ id: 3 }),
        noteRecord({ id: 4, is_deleted: 1 }),
        noteRecord({ id: 2, title: 'x' }),
      ]);
    // Note 3 is unknown and goes first, 4 is deleted and left out, and 2 is replaced where it
    // stands.
    expect(notesNow().map(({ id, title }) => [id, title])).toEqual([
      [3, ''],
      [1, 'One'],
      [2, 'x'],
    ]);
  });
});

it('creates a note, selects it unless told otherwise, and celebrates in the season', async () => {
  const created = vi.fn();
  window.addEventListener('zezar:christmas-celebrate', created);
  let id = 0;
  const core = startFakeCore({
    'note:create': ({ title }) => {
      id += 1;
      return { success: true, data: noteRecord({ id, title }) };
    },
  });
  const { createNote, setChristmasMode } = useStore.getState();
  expect(await createNote({ title: 'A' })).toMatchObject({ success: true, data: { id: 1, tags: [] } });
  expect(created).not.toHaveBeenCalled();
  setChristmasMode(true);
  // Without a title the request still goes out complete, with the defaults checked at the end.
  await createNote({ selectAfterCreate: false });
  expect(created).toHaveBeenCalledOnce();
  // Note 2 heads the list, but the selection stays with 1, because the second call asked for that.
  expect(useStore.getState()).toMatchObject({ selectedNoteId: 1, notes: [{ id: 2 }, { id: 1 }] });
  expect(core.asked('note:create')[1]).toEqual([{ title: '', content: '', tags: [], note_type: 'markdown' }]);
});

it('sets no tags without notes', async () => {
  const core = startFakeCore();
  expect(await useStore.getState().batchSetTags([], ['a'])).toEqual({ success: false, error: '无效的参数' });
  // The empty list is refused on the page itself, before anything is sent.
  expect(core.requests).toEqual([]);
});
