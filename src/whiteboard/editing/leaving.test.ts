/*
 * Runs a real `WhiteboardEditing` against a fake core and a map of notes, to check what ends up
 * stored when boards are switched, saves fail or notes change elsewhere. Each test starts with
 * board 1 open. Tests change the drawing through `report`, which plays the drawing component, then
 * switch, flush or let time pass, and look at the map, the editor's state, the notices or the
 * requests that reached the core.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { textDigest } from '../../../common/textDigest';
import type { NoteChanges, NoteRecord, PageNote } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { subscribeNotify } from '../../ui/notify/notify';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { followNote } from './followNote';
import { WhiteboardEditing } from './WhiteboardEditing';

// What goes wrong between the editor and the core. That drawing is saved at all shows in the running program.

vi.mock('../../utils/whiteboards/whiteboardPreviews');
vi.mock('../scene/expectReadable');

/**
 * Stands for the notes on disk: the fake core reads from it, `updateNote` writes to it, and tests
 * put foreign content straight into it.
 */
const stored = new Map<number, Pick<NoteRecord, 'content' | 'note_type'>>();
let isDiskFull = false;
let lastBase: NoteChanges['base'];
let core: ReturnType<typeof startFakeCore>;
let editing: WhiteboardEditing;

const scene = (...ids: string[]) =>
  JSON.stringify({ elements: ids.map((id) => ({ id, type: 'rectangle' })) });
const storedIds = (id: number) =>
  JSON.parse(stored.get(id)?.content ?? '').elements.map(({ id }: { id: string }) => id);

/** Reports as the component would: what it was given, then the change. */
function report(change: object): void {
  const { canvas } = editing.store.getState();
  if (!canvas) throw new Error('Nothing is shown');
  editing.openBoard?.track(canvas.drawing, false);
  editing.openBoard?.track({ ...canvas.drawing, ...change }, false);
}
/**
 * Replaces all elements. After `draw('new')` board 1 holds only 'new', so tests expect ['new'] and
 * not ['one', 'new'].
 */
const draw = (id: string) => report({ elements: [{ id, type: 'rectangle' }] });

beforeEach(async () => {
  isDiskFull = false;
  stored.set(1, { note_type: 'whiteboard', content: scene('one') });
  stored.set(2, { note_type: 'whiteboard', content: scene('two') });
  // Loading images never settles here, so a stored picture stays unread for the whole test.
  core = startFakeCore({
    'note:get-by-id': (id) =>
      stored.has(id)
        ? { success: true, data: { id, ...stored.get(id) } as NoteRecord }
        : { success: false, error: '笔记不存在' },
    'note:stage-draft': () => ({ success: true }),
    'note:clear-draft': () => ({ success: true }),
    'whiteboard:load-images': () => new Promise(() => {}),
  });
  // A bare object will do where no window events are sent. The test for 'blur' puts an
  // `EventTarget` in its place.
  vi.stubGlobal('window', {});
  const updateNote = async (id: number, { content = '', base }: NoteChanges) => {
    // Noted before the disk is checked, so a refused save leaves its base here as well.
    lastBase = base;
    if (isDiskFull) return { success: false, error: '磁盘已满' };
    return stored.set(id, { note_type: 'whiteboard', content });
  };
  const findNote = (id: number) => stored.get(id) as PageNote | undefined;
  editing = new WhiteboardEditing({ updateNote, findNote }, () => 'neat');
  await editing.show(1);
});

afterEach(async () => {
  // Closing can leave a last save behind. The flush waits for it, so that it doesn't write into
  // the notes of the next test.
  editing.close();
  await flushEditorSaves();
  vi.unstubAllGlobals();
});

it.each([
  [2, '画布数据格式错误，无法加载'],
  [3, '笔记不存在'],
])('saves the board that it leaves for note %i, and nothing into that', async (id, loadError) => {
  // Only the first case opens this note. Note 3 is not in the map, so the core answers that it
  // doesn't exist.
  stored.set(2, { note_type: 'whiteboard', content: '{damaged' });
  draw('new');
  await editing.show(id);
  await flushEditorSaves();
  // `toEqual` passes over undefined fields but no others, so this also demands that no canvas is
  // left in the state.
  expect(editing.store.getState()).toEqual({ loadError });
  expect(storedIds(1)).toEqual(['new']);
  expect(stored.get(2)?.content).toBe('{damaged');
});

it('saves as soon as the user goes to another window', async () => {
  vi.stubGlobal('window', new EventTarget());
  const flush = vi.spyOn(editing, 'flush');
  const end = followNote(editing, 1);
  draw('new');
  window.dispatchEvent(new Event('blur'));
  // The listener runs during the dispatch, so the spy already holds the promise of the save.
  await flush.mock.results[0]?.value;
  end();
  expect(storedIds(1)).toEqual(['new']);
});

it('shows the last of several switches', async () => {
  // None waits for the one before. Note 3 can't be loaded, so a failure in the middle must not win
  // over the last switch either.
  await Promise.all([editing.show(2), editing.show(3), editing.show(1), editing.show(2)]);
  expect(editing.store.getState().canvas?.drawing.elements).toMatchObject([{ id: 'two' }]);
});

it('keeps a drawing that could not be saved at a switch, and shows it again', async () => {
  const notices = vi.fn();
  const stopListening = subscribeNotify(notices);
  isDiskFull = true;
  draw('new');
  await editing.show(2);
  stopListening();
  // Exactly one notice: arrays must match in length too.
  expect(notices.mock.calls).toMatchObject([[{ message: expect.stringContaining('磁盘已满') }]]);
  expect(JSON.stringify(core.asked('note:stage-draft'))).toContain('new');
  await expect(flushEditorSaves()).rejects.toThrow();

  // Up to here every save was refused and the map still holds 'one', so 'new' lives on only as the
  // unsaved drawing.
  isDiskFull = false;
  await editing.show(1);
  expect(editing.store.getState().canvas?.drawing.elements).toMatchObject([{ id: 'new' }]);
  await flushEditorSaves();
  expect([storedIds(1), storedIds(2)]).toEqual([['new'], ['two']]);
});

it('leaves out a picture that is still being read at a switch, and tells so', async () => {
  const notices = vi.fn();
  onTestFinished(subscribeNotify(notices));
  const picture = { id: 'picture', type: 'image', fileId: null };
  report({ elements: [{ id: 'new', type: 'rectangle' }, picture] });
  await editing.flush();
  expect(storedIds(1)).toEqual(['new']);
  await editing.show(2);
  // Changes the very object that was reported, after its board was left. The save must not pick up
  // the late id.
  Object.assign(picture, { fileId: 'late' });
  await flushEditorSaves();
  expect(storedIds(1)).toEqual(['new']);
  expect(notices.mock.calls).toMatchObject([[{ message: expect.stringContaining('图片还没读完') }]]);
});

it('shows a failed save until one succeeds', async () => {
  isDiskFull = true;
  draw('new');
  await expect(editing.flush()).rejects.toThrow();
  expect(editing.store.getState().saveError).toBe('保存失败: 磁盘已满');
  isDiskFull = false;
  await flushEditorSaves();
  expect(editing.store.getState().saveError).toBeUndefined();
  expect(storedIds(1)).toEqual(['new']);
});

it('does not save its view over what somebody else has written', async () => {
  report({ appState: { scrollX: 5 } });
  // The stored elements are no longer those that were opened. The exact text must survive, so not
  // even the scroll position may be merged in.
  stored.set(1, { note_type: 'whiteboard', content: scene('theirs') });
  await editing.flush();
  expect(stored.get(1)?.content).toBe(scene('theirs'));
});

it.each([
  ['another view of its drawing', scene('one').replace('{', '{"appState":{"scrollX":9},'), true],
  ['another drawing', scene('theirs'), false],
])('saves over %s, and names only what it knows', async (_what, content, isKnown) => {
  draw('new');
  stored.set(1, { note_type: 'whiteboard', content });
  await editing.flush();
  expect(storedIds(1)).toEqual(['new']);
  // When only the view differs, the stored text counts as known and its digest becomes the base.
  // Over another drawing, the base stays the digest of the text that was opened.
  expect(lastBase).toEqual([textDigest(isKnown ? content : scene('one'))]);
});

it('writes no scene into a note that has become Markdown', async () => {
  draw('new');
  stored.set(1, { note_type: 'markdown', content: '# text' });
  await flushEditorSaves();
  expect(stored.get(1)?.content).toBe('# text');
});

it('lets the window close after a commit that was called off', async () => {
  // Passes at the first call and throws from the second on, so the commit is called off after it
  // has got under way.
  const validate = vi
    .fn()
    .mockReturnValueOnce(undefined)
    .mockImplementation(() => {
      throw new Error('changed');
    });
  await expect(editing.commitScene({ elements: [], appState: {}, files: {} }, { validate })).rejects.toThrow(
    'changed',
  );
  await flushEditorSaves();
  expect(storedIds(1)).toEqual(['one']);
});

it.each([
  ['put down', (moved: Drawing) => editing.openBoard?.track(moved, false)],
  ['held for long', () => vi.advanceTimersByTime(5000)],
  ['left with the board', () => editing.show(2)],
])('saves a move when the shape is %s, and drafts nothing on the way', async (_name, end) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const moved = { elements: [{ id: 'moved', type: 'rectangle' }], appState: {}, files: {} };
  report({});
  // The last argument says that the shape is still on the move.
  editing.openBoard?.track(moved, false, true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(core.asked('note:stage-draft')).toEqual([]);

  // Only the first case uses `moved`. 'held for long' adds 5000 ms to the 2000 that have passed,
  // and the shape is never put down.
  await end(moved);
  await vi.advanceTimersByTimeAsync(1500);
  expect(storedIds(1)).toEqual(['moved']);
});

it('keeps a picture that was erased and brought back before it had been read', async () => {
  const fileMap = { photo: { fileName: 'photo.jpg', mimeType: 'image/jpeg', created: 1 } };
  const elements = [{ id: 'frame', type: 'image', fileId: 'photo' }];
  stored.set(2, { note_type: 'whiteboard', content: JSON.stringify({ elements, fileMap }) });
  await editing.show(2);
  report({ elements: [] });
  await editing.flush();
  expect(storedIds(2)).toEqual([]);
  // Reports the drawing as it was opened, which brings the frame back. Its entry in `fileMap` must
  // return with it, though the save before wrote no elements.
  report({});
  await editing.flush();
  expect(JSON.parse(stored.get(2)?.content ?? '')).toMatchObject({ elements, fileMap });
});
