/*
 * Drives a mounted `NoteEditing` against two notes in memory, under fake timers. Tests type
 * through `edit`, and play a change from elsewhere by putting a note into the map and calling
 * `show`. Writes then come about in two ways: `flushEditorSaves` forces them, while advancing the
 * clock lets the pauses of autosave, retries and link renames run out. Results are read from the
 * editor's store, from the notes in the map and from the calls that the mocked window received.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { textDigest } from '../../../common/textDigest';
import type { NoteChanges, PageNote } from '../../../common/types/notes/note';
import { announceLinkRename } from '../../store/main/notes/renameNotices';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { openPromise } from '../../store/saving/testCore';
import { NoteEditing } from './NoteEditing';

beforeEach(() => {
  vi.useFakeTimers();
  // `tryToWrite` logs each failed attempt, which some tests provoke on purpose.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(async () => {
  await vi.runOnlyPendingTimersAsync(); // The page waits for one retry at a time.
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * `answer` is asked at each write. A text makes that write fail with it, so a test can break and
 * mend the storage midway.
 */
function openEditor(answer: () => string | undefined = () => undefined) {
  const notes = new Map([1, 2].map((id) => [id, makeNote(id)]));
  const written: string[] = [];
  const noteWindow = {
    findNote: (id: number) => notes.get(id),
    updateNote: vi.fn(async (id: number, changes: NoteChanges) => {
      const error = answer();
      if (error) return { success: false, error };
      const note = notes.get(id) as PageNote;
      // Changes carry the tags as one text, while a note holds a list. Changes without tags leave
      // the stored ones alone.
      const tags = changes.tags === undefined ? note.tags : String(changes.tags).split(',').filter(Boolean);
      notes.set(id, { ...note, ...changes, tags } as PageNote);
      // Only writes that succeeded get here; failed attempts show up in the calls of `updateNote`
      // alone.
      written.push(`${id}: ${changes.content}`);
      return { success: true };
    }),
    togglePinNote: async () => ({ success: true }),
    renameWikiLinks: vi.fn(async () => ({ success: true, affected: 1 }) as const),
    readAllNotes: async () => [...notes.values()],
    onNotesGone: vi.fn<(tell: () => void) => () => void>(() => () => undefined),
  };
  const reportFailure = vi.fn();
  const editing = new NoteEditing(noteWindow, reportFailure);
  const close = editing.mount();
  onTestFinished(close);
  // Reads the map at the time of the call, so whatever a test has put there before arrives as
  // news.
  const show = (id: number) => editing.show(notes.get(id));
  show(1);
  return { editing, notes, written, noteWindow, reportFailure, close, show };
}

function makeNote(id: number): PageNote {
  // The type matters: `findChanges` compares texts only in Markdown notes, so in another type a
  // foreign text would go unnoticed.
  const texts = { title: `note ${id}`, content: `text ${id}`, tags: ['a'], note_type: 'markdown' };
  return { id, ...texts, updated_at: '2026-01-01 00:00:00' } as unknown as PageNote;
}

it('saves a note that is left before the next one, whatever is typed there', async () => {
  const { editing, written, show } = openEditor();
  editing.edit({ content: 'first' });
  // Leaving note 1 hands its unsaved text to the background saves, and the flush below waits for
  // these too.
  show(2);
  editing.edit({ content: 'second' });
  await flushEditorSaves();
  expect(written).toEqual(['1: first', '2: second']);
  expect(editing.store.getState()).toMatchObject({ content: 'second', isDirty: false });
});

it('leads back to the first text after a look at another note, until somebody else writes there', async () => {
  const { editing, notes, show } = openEditor();
  const content = () => editing.store.getState().content;
  editing.edit({ content: 'text' });
  for (const id of [2, 1]) show(id);
  // The elements are evaluated from left to right, so `content()` is read after the step has been
  // taken.
  expect([editing.takeStep('undo'), content()]).toEqual([true, 'text 1']);
  // The steps are 'text 1' and 'text'. There is nothing before the first, and redo leads to the
  // second.
  expect([editing.takeStep('undo'), editing.takeStep('redo'), content()]).toEqual([false, true, 'text']);
  await flushEditorSaves();

  show(2);
  notes.set(1, { ...makeNote(1), content: 'theirs' });
  show(1);
  // A foreign text begins the steps anew, so nothing lies before it.
  expect([editing.takeStep('undo'), content()]).toEqual([false, 'theirs']);
});

it('saves only what the user has changed, and takes in the rest from elsewhere', async () => {
  const { editing, notes, noteWindow, show } = openEditor();
  editing.edit({ content: 'mine' });
  // The content here is still 'text 1', but the typed 'mine' stays, because its field is marked as
  // typed. Title and tags aren't, so they are taken in.
  notes.set(1, { ...makeNote(1), title: 'theirs', tags: ['b'] });
  show(1);
  editing.edit({ content: 'mine too' });
  await flushEditorSaves();
  // The save has cleared the mark on the content. Now the title is the typed field, and the
  // foreign content gets in.
  editing.edit({ title: 'mine' });
  notes.set(1, { ...makeNote(1), title: 'newer', content: 'theirs', tags: ['b'] });
  show(1);
  expect(editing.store.getState()).toMatchObject({ title: 'mine', content: 'theirs', tags: 'b' });
  await flushEditorSaves();
  // The lists must also be equally long, so there were exactly two writes.
  expect(noteWindow.updateNote.mock.calls).toMatchObject([
    [1, { content: 'mine too' }],
    [1, { title: 'mine' }],
  ]);
  expect(notes.get(1)).toMatchObject({ title: 'mine', content: 'theirs', tags: ['b'] });
});

it('shows text again that could not be saved, and saves it when that is possible', async () => {
  let isBroken = true;
  const { editing, written, show } = openEditor(() => (isBroken ? 'disk full' : undefined));
  editing.edit({ content: 'precious' });
  show(2);
  await vi.advanceTimersByTimeAsync(5000);
  // `open` takes the failed text back from the background saves and marks it as typed, so it is
  // shown instead of the stored 'text 1'.
  show(1);
  expect(editing.store.getState()).toMatchObject({ content: 'precious', isDirty: true });
  isBroken = false;
  await flushEditorSaves();
  expect(written).toEqual(['1: precious']);
});

it('tries three times, tells of the failure once, and tries again until there is room', async () => {
  let isBroken = true;
  const { editing, noteWindow, reportFailure, written } = openEditor(() =>
    isBroken ? 'disk full' : undefined,
  );
  editing.edit({ content: 'precious' });
  await vi.advanceTimersByTimeAsync(5000);
  // The first attempt comes after 1500 ms of quiet, and the others after pauses of 1000 ms each:
  // at about 1500, 2500 and 3500.
  expect(noteWindow.updateNote).toHaveBeenCalledTimes(3);
  expect(editing.store.getState()).toMatchObject({ isDirty: true, isSaving: false, saveError: 'disk full' });

  // `write` reports a failure only if the queue doesn't already count the note as failed, so later
  // rounds are silent.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(reportFailure).toHaveBeenCalledOnce();
  isBroken = false;
  // Nothing is typed or flushed here: the retry has to come by itself.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(written).toEqual(['1: precious']);
  expect(editing.store.getState()).toMatchObject({ isDirty: false, saveError: null });
});

it('takes what is typed during a save for unsaved', async () => {
  const { editing, notes, noteWindow, show } = openEditor();
  const saving = openPromise();
  // Kept so that the delayed write can still store the note as usual.
  const save = noteWindow.updateNote.getMockImplementation();
  noteWindow.updateNote.mockImplementationOnce(async (id, changes) => {
    await saving.promise;
    return save?.(id, changes) ?? { success: true };
  });
  editing.edit({ content: 'one' });
  // Just the quiet time, so the save sets out with 'one' and then hangs on the promise.
  await vi.advanceTimersByTimeAsync(1500);
  editing.edit({ content: 'one two' });
  saving.resolve();
  // Lets the waiting promises go on without giving the next autosave its time.
  await vi.advanceTimersByTimeAsync(0);
  // The editor hears of its own save as of any other change.
  show(1);
  // The save set out at edit 1, and the content was last typed at edit 2. As 2 is greater than 1,
  // the field stays marked and the note dirty.
  expect(notes.get(1)?.content).toBe('one');
  expect(editing.store.getState()).toMatchObject({ content: 'one two', isDirty: true });
});

it('takes in what others change, but not over what is being typed', async () => {
  const { editing, notes, show } = openEditor();
  notes.set(1, { ...makeNote(1), tags: ['a', 'b'] });
  show(1);
  expect(editing.store.getState().tags).toBe('a, b');

  editing.edit({ content: 'mine' });
  notes.set(1, { ...makeNote(1), content: 'theirs' });
  show(1);
  await flushEditorSaves();
  expect(notes.get(1)?.content).toBe('mine');
});

it('leaves the space in a title after which the user has paused when others change the text', async () => {
  const { editing, notes, show } = openEditor();
  editing.edit({ title: 'plan ' });
  await flushEditorSaves();
  // Built on the stored note, whose title was trimmed to 'plan'. With `makeNote` the title would
  // be 'note 1' again and count as a foreign change. `findChanges` trims the shown title before
  // comparing, so 'plan ' is no difference.
  notes.set(1, { ...(notes.get(1) as PageNote), content: 'theirs' });
  show(1);
  expect(editing.store.getState()).toMatchObject({ title: 'plan ', content: 'theirs' });
});

it('writes nothing for a note without an edit', async () => {
  const { editing, noteWindow, show, close } = openEditor();
  await editing.saveByHand();
  show(2);
  close();
  // Long enough for a delayed write to show itself.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(noteWindow.updateNote).not.toHaveBeenCalled();
});

// In the second case `close()` runs first, and the promise at index 1 is what gets awaited. Its
// 100 ms are less than the delay of 1500, so closing has to start the renaming at once.
it.each([
  ['a pause', () => vi.advanceTimersByTimeAsync(5000)],
  ['the editor has closed', (close: () => void) => [close(), vi.advanceTimersByTimeAsync(100)][1]],
])('lets links follow a new title after %s', async (_when, wait) => {
  const { editing, noteWindow, close } = openEditor();
  editing.edit({ title: 'pla' });
  // The title from before the first edit is remembered, so 'pla' never becomes a rename of its
  // own.
  editing.edit({ title: 'plan' });
  await wait(close);
  expect(noteWindow.renameWikiLinks.mock.calls).toEqual([['note 1', 'plan']]);
});

// Each row holds the titles typed, with a pause after each, and the renames expected. An empty
// title or that of another note keeps 'note 1' waiting. Going back to 'note 1' ends the wait
// without a call. After 'pla' was renamed to, the next rename starts from there.
it.each([
  ['that of another note', ['NOTE 2', 'note 23'], [['note 1', 'note 23']]],
  ['none', ['', 'plan'], [['note 1', 'plan']]],
  ['none, and back', ['', 'note 1'], []],
  [
    'one of its own',
    ['pla', 'plan'],
    [
      ['note 1', 'pla'],
      ['pla', 'plan'],
    ],
  ],
])('renames only its own links when the title pauses at %s', async (_what, titles, renames) => {
  const { editing, noteWindow } = openEditor();
  for (const title of titles) {
    editing.edit({ title });
    await vi.advanceTimersByTimeAsync(5000);
    await flushEditorSaves();
  }
  expect(noteWindow.renameWikiLinks.mock.calls).toEqual(renames);
});

it('lets links follow a title that another note had, once that one is gone', async () => {
  const { editing, notes, noteWindow } = openEditor();
  editing.edit({ title: 'note 2' });
  await vi.advanceTimersByTimeAsync(5000);
  expect(noteWindow.renameWikiLinks).not.toHaveBeenCalled();
  notes.delete(2);
  // Calls the listener that `LinkRenames` registered when it was mounted, which starts its delay
  // again.
  noteWindow.onNotesGone.mock.lastCall?.[0]();
  await vi.advanceTimersByTimeAsync(5000);
  expect(noteWindow.renameWikiLinks.mock.calls).toEqual([['note 1', 'note 2']]);
});

it('remembers until after a restart which links still wait for their title', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, value: string) => stored.set(name, value),
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const first = openEditor();
  // Without a link to 'note 1' in some note, `keepWaiting` would not store that title.
  first.notes.set(3, { ...makeNote(3), content: '[[note 1]]' });
  first.editing.edit({ title: 'note 2' });
  await vi.advanceTimersByTimeAsync(5000);
  // A new window object stands for the restart: no titles are kept in memory for it, so they are
  // read from the storage.
  const { notes, noteWindow } = openEditor();
  // The second window starts with fresh notes, so the rename and the deletion are put in before
  // its first round at 1500 ms.
  notes.set(1, { ...makeNote(1), title: 'note 2' });
  notes.delete(2);
  await vi.advanceTimersByTimeAsync(5000);
  expect(noteWindow.renameWikiLinks.mock.calls).toEqual([['note 1', 'note 2']]);
});

it('leaves links alone whose title another note still has', async () => {
  const { editing, notes, noteWindow } = openEditor();
  // Differs from the old title only in a capital, so links to 'note 1' may mean this note.
  notes.set(2, { ...makeNote(2), title: 'Note 1' });
  editing.edit({ title: 'plan' });
  await vi.advanceTimersByTimeAsync(5000);
  expect(noteWindow.renameWikiLinks).not.toHaveBeenCalled();
});

it('does not undo a rename with text that was being typed', async () => {
  const { editing, notes } = openEditor();
  editing.edit({ content: '[[Road]] and more' });
  // The editor rewrites its unsaved text at once; otherwise the flush would store the old link
  // again.
  announceLinkRename({ oldTitle: 'Road', newTitle: 'Street' });
  await flushEditorSaves();
  expect(notes.get(1)?.content).toBe('[[Street]] and more');
});

/** The texts that the note may have held for all that the editor knows, at its last save. */
const readBase = ({ noteWindow }: ReturnType<typeof openEditor>) =>
  noteWindow.updateNote.mock.lastCall?.[1].base;
/**
 * A save names its base by digests, so the expected texts are digested likewise.
 */
const digests = (...texts: string[]) => texts.map(textDigest);

it('names the stored text that it went on from, also after it has left the note', async () => {
  const opened = openEditor();
  opened.editing.edit({ content: 'one' });
  opened.notes.set(1, { ...makeNote(1), content: 'theirs' });
  // The typed content keeps the foreign text out, and so the base stays at 'text 1'.
  opened.show(1);
  await flushEditorSaves();
  expect(readBase(opened)).toEqual(digests('text 1'));
  opened.editing.edit({ content: 'two' });
  opened.show(2);
  await flushEditorSaves();
  // The first save stored 'one', from which the second went on.
  expect(readBase(opened)).toEqual(digests('one'));
});

it('does not go on from a text that the rich-text editor holds back', async () => {
  const opened = openEditor();
  const { editing, notes, show } = opened;
  let shown = 'text 1';
  const endTyping = editing.followTyping({
    noteId: 1,
    handOver: () => {},
    renameLinks: () => {},
    readText: () => shown,
  });
  // `offerBase` finds 'text 1' still on screen, so 'theirs' is only offered and doesn't become the
  // base.
  notes.set(1, { ...makeNote(1), content: 'theirs' });
  show(1);
  shown = 'mine';
  editing.edit({ content: shown });
  await flushEditorSaves();
  expect(readBase(opened)).toEqual(digests('text 1'));

  // Now the editor has really taken the text in, and says so through `noteShown` before its next
  // edit.
  shown = 'theirs';
  editing.noteShown(shown);
  editing.edit({ content: shown });
  await flushEditorSaves();
  expect(readBase(opened)).toEqual(digests('theirs'));
  endTyping();
});

it('goes on undoing in a source that holds back what others have written', async () => {
  const { editing, notes, show } = openEditor();
  let shown: string | undefined;
  const typing = { noteId: 1, handOver: () => {}, renameLinks: () => {}, readText: () => shown };
  // From here on the source shows 'mine', although the store takes 'theirs'. `takeIn` sees that
  // the text is held and leaves the steps alone.
  const holdBack = () => {
    shown = 'mine';
  };
  onTestFinished(editing.followTyping({ ...typing, holdBack }));
  editing.edit({ content: 'mine' });
  await flushEditorSaves();
  notes.set(1, { ...makeNote(1), content: 'theirs' });
  show(1);
  // `takeStep` first fetches the shown 'mine' back into the store, then goes one step back from
  // there.
  expect([editing.takeStep('undo'), editing.store.getState().content]).toEqual([true, 'text 1']);
});

it('keeps a letter that the editor has not told of when its save comes back joined with words of others', async () => {
  const { editing, notes, noteWindow } = openEditor();
  let [shown, isTold] = ['mine', true];
  // Like an editor that tells late: a letter reaches the store only when somebody asks for it.
  const handOver = () => {
    if (!isTold) editing.edit({ content: shown });
    isTold = true;
  };
  onTestFinished(editing.followTyping({ noteId: 1, handOver, renameLinks: () => {}, readText: () => shown }));
  editing.edit({ content: shown });
  noteWindow.updateNote.mockImplementationOnce(async () => {
    const joined = { ...makeNote(1), content: 'theirs\nmine' };
    notes.set(1, joined);
    // The full stop is typed while the save is under way, and nobody has been told of it.
    [shown, isTold] = ['mine.', false];
    return { success: true, data: joined };
  });
  // The finished save clears the mark on the content. `takeIn` then calls `handOver` before it
  // compares, which marks 'mine.' as typed; in the other order the joined text would replace it.
  await vi.advanceTimersByTimeAsync(1500);
  expect(editing.store.getState()).toMatchObject({ content: 'mine.', isDirty: true });
});

it('knows the stored text by its old links and by its new ones', async () => {
  const opened = openEditor();
  opened.notes.set(2, { ...makeNote(2), content: '[[Road]]' });
  opened.show(2);
  opened.editing.edit({ content: '[[Road]] and more' });
  announceLinkRename({ oldTitle: 'Road', newTitle: 'Street' });
  await flushEditorSaves();
  // Either text may be the stored one when the save arrives, as the links are renamed there
  // independently of the editor.
  expect(readBase(opened)).toEqual(digests('[[Road]]', '[[Street]]'));
});
