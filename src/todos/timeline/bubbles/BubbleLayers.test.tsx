/*
 * Checks that BubbleLayers loses no typed words when saves are refused, slow or late, with
 * saveNoteText mocked so that each test decides how a save ends. Drafts that wait for a save live
 * in a module-level map shared by all instances, so a test has to save or drop its draft before it
 * ends, or the next one would find it.
 */
import { expect, it, vi } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { toPageNote } from '../../../store/main/notes/noteList';
import { saveNoteText } from '../actions/noteChanges';
import { noteToTimelineItem } from '../model/buildTimelineItems';
import { BubbleLayers } from './BubbleLayers';

vi.mock('../actions/noteChanges', () => ({ saveNoteText: vi.fn(), withText: vi.fn() }));

const bubble = (id: number) => ({
  item: noteToTimelineItem(toPageNote(noteRecord({ id, content: `note ${id}` }))),
  anchor: document.body,
});

it('leaves what is being typed alone when the former note could not be saved, and shows that one afterwards', async () => {
  const layers = new BubbleLayers();
  const shown = () => {
    const { detail, draft } = layers.store.getState();
    return [detail?.item.rawId, draft?.text];
  };
  // The first save, that of note 1, is refused, and later ones succeed.
  vi.mocked(saveNoteText).mockResolvedValueOnce(false).mockResolvedValue(true);

  layers.edit(bubble(1));
  layers.setDraftText('first words');
  layers.edit(bubble(2));
  layers.setDraftText('second words');
  // The timer fires after the pending promise callbacks, so the refusal has been handled by then
  // and has found the second draft in the popover.
  await new Promise((done) => setTimeout(done));
  expect(shown()).toEqual([2, 'second words']);

  // Saving note 2 empties the popover, which lets showRefused bring note 1 back.
  await layers.saveDraft();
  expect(shown()).toEqual([1, 'first words']);
  await layers.saveDraft();
  expect(shown()).toEqual([1, undefined]);
});

it('goes on with a text that is still being saved when its note is edited again', async () => {
  const layers = new BubbleLayers();
  let refuse = (_isDone: boolean) => {};
  vi.mocked(saveNoteText).mockReturnValueOnce(
    new Promise((resolve) => {
      refuse = resolve;
    }),
  );
  layers.edit(bubble(1));
  layers.setDraftText('words');
  layers.closeDetail();
  layers.edit(bubble(1));
  // closeDetail has started the save, and trySaving enters the draft in the map before it first
  // waits, so the second edit finds it there.
  expect(layers.store.getState().draft).toMatchObject({ text: 'words', saving: true });
  refuse(false);
  await expect.poll(() => layers.store.getState().draft).toMatchObject({ text: 'words', saving: false });
  // Takes the refused draft out of the shared map.
  layers.dropDraft();
});

it('stays open while somebody writes in a note that is deleted elsewhere', async () => {
  const layers = new BubbleLayers();
  layers.edit(bubble(1));
  layers.setDraftText('words');
  layers.follow([]);
  expect(layers.store.getState()).toMatchObject({ isDetailOpen: true, draft: { text: 'words' } });
  vi.mocked(saveNoteText).mockResolvedValueOnce(true);
  await layers.saveDraft();
  expect(layers.store.getState()).toMatchObject({ isDetailOpen: false, draft: null });
});

/** The next visit, after one in which "words" could not be saved. */
async function comeBack(): Promise<BubbleLayers> {
  const left = new BubbleLayers();
  vi.mocked(saveNoteText).mockResolvedValueOnce(false).mockResolvedValue(true);
  left.edit(bubble(1));
  left.setDraftText('words');
  await left.saveAll();

  // The new instance knows nothing of the old one's store and gets the words from the shared map
  // alone.
  const next = new BubbleLayers();
  next.showRefused();
  return next;
}

it('keeps words that could not be saved when the view was left, and shows them in the next one', async () => {
  const next = await comeBack();
  expect(next.store.getState()).toMatchObject({ isDetailOpen: true, draft: { text: 'words' } });
  await next.saveDraft();
  next.showRefused();
  expect(next.store.getState().draft).toBeNull();
});

it('saves words that came back as late ones when nobody has touched them before the view is left again', async () => {
  // Untouched words are saved with isLate true. Typing clears that mark, and saveAll then leaves
  // out the refused copy, so either way there is exactly one save.
  for (const typed of ['', ' and more']) {
    const next = await comeBack();
    if (typed) next.setDraftText(`words${typed}`);
    // Forgets the refused save made in comeBack, but keeps the mock answering true.
    vi.mocked(saveNoteText).mockClear();
    await next.saveAll();
    const saves = vi.mocked(saveNoteText).mock.calls.map(([, { text, isLate }]) => [text, isLate]);
    expect(saves).toEqual([[`words${typed}`, !typed]]);
  }
});
