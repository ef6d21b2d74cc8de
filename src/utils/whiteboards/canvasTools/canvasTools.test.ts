/*
 * Drives the canvas tools from the check of a proposal to the stored note, against a small note
 * store in memory. The map `stored` is the state that everything shares: the fake core answers
 * `note:get-by-id` from it and the functions of `lend` write to it, so a test reads there what a
 * tool has done. Before each test it is emptied and gets a whiteboard as note 1 and a Markdown
 * note as note 2. Note 3 is there only after a creation has stored it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { drawingDigest } from '../../../../common/drawingDigest';
import { noteRecord } from '../../../../common/testRecords';
import type { NewNote, NoteChanges, NoteRecord } from '../../../../common/types/notes/note';
import { startFakeCore } from '../../../api/fakeCore';
import { checkCanvasProposal } from '../../diagrams/canvasCheck';
import { noteToCanvasRequest } from '../../diagrams/composeCanvas';
import { parseWhiteboardContent } from '../whiteboardContent';
import { renewPreview } from '../whiteboardPreviews';
import { canvasResultMessage, toCanvasError } from './canvasMessages';
import { executeCreateWhiteboardToolAction } from './executeCreateWhiteboardToolAction';
import { executeUpdateWhiteboardToolAction } from './executeUpdateWhiteboardToolAction';

vi.mock('../whiteboardPreviews');

const canvas = { type: 'text', props: { text: '新' } };
/**
 * The image points by `fileId` to its entry in `fileMap`, so a test can see whether a picture goes
 * when its element does.
 */
const BOARD = JSON.stringify({
  elements: [{ id: 'old', type: 'image', fileId: 'kept', x: 0, y: 0, width: 50, height: 50 }],
  fileMap: { kept: { fileName: 'kept.png' } },
});

const stored = new Map<number, NoteRecord>();
/**
 * Writes over the stored record. A missing or empty title keeps the old one, while `content` and
 * `note_type` are passed on from the call even when it lacks them.
 */
const store = (id: number, { title, content, note_type }: NewNote | NoteChanges) => {
  const data = noteRecord({ ...stored.get(id), id, content, note_type, ...(title && { title }) });
  stored.set(id, data);
  return { success: true, data };
};
const sceneOf = (id: number) => parseWhiteboardContent(stored.get(id)?.content);
/**
 * `notes` is a snapshot taken at the call, so a tool doesn't see in it what is written to the map
 * later. A created note gets the id 3 each time.
 */
const lend = () => ({
  notes: [...stored.values()],
  createNote: async (note: NewNote) => store(3, note),
  updateNote: async (id: number, changes: NoteChanges) => store(id, changes),
  deleteNote: (id: number) => stored.delete(id),
});

beforeEach(() => {
  stored.clear();
  store(1, { note_type: 'whiteboard', content: BOARD });
  store(2, { note_type: 'markdown', content: '' });
  // A bare event target is enough: no editor listens on it, so the request for one stays unhandled
  // and the update writes the note itself.
  vi.stubGlobal('window', new EventTarget());
  startFakeCore({
    'setting:get': () => ({ success: true, data: 'neat' }),
    'note:get-by-id': (id) => {
      const data = stored.get(Number(id));
      return data ? { success: true, data } : { success: false, error: '笔记不存在' };
    },
  });
});
afterEach(() => vi.unstubAllGlobals());

// The context names note 1, a proper whiteboard, in all rows. An empty target is refused all the
// same, so the check doesn't fall back from it to the context.
it.each([
  [{}, '缺少画布内容'],
  [{ canvas, mode: 'Append' }, 'mode 只能是'],
  [{ canvas, target_note_id: '' }, '没有指定要修改的画布'],
  [{ canvas, target_note_id: 2 }, '笔记 2 不存在或不是画布'],
  [{ canvas, target_note_id: '9' }, '笔记 9 不存在或不是画布'],
  [{ canvas: '{' }, 'canvas 不是合法 JSON'],
])('the check refuses the update %j', async (args, error) => {
  const answer = await checkCanvasProposal({
    name: 'update_whiteboard',
    args,
    actionContext: { currentNoteId: 1 },
  });
  expect(answer).toEqual({ ok: false, error: expect.stringContaining(error) });
});

// Note 9 doesn't exist and `x` is no mode, yet a new canvas passes, because neither counts for it.
// With a patch the mode is ignored too, and the summary says `edit`.
it('the check reads no note for a new canvas, and takes a patch for an edit', async () => {
  expect(
    await checkCanvasProposal({ name: 'create_whiteboard', args: { canvas, target_note_id: 9, mode: 'x' } }),
  ).toEqual({
    ok: true,
    summary: expect.objectContaining({ mode: 'replace', elements: 1 }),
    warnings: [],
  });
  const args = { patch: { updates: [{ id: 'old', changes: { x: 5 } }] }, target_note_id: 1, mode: 'x' };
  expect(await checkCanvasProposal({ name: 'update_whiteboard', args })).toMatchObject({
    summary: { mode: 'edit' },
  });
});

// Merging adds the new text to the old image, 1 + 1 = 2 elements, and keeps its picture. Replacing
// leaves the text alone, and the picture `kept` goes with the image that used it.
it.each([
  ['merge', 2, ['kept'], '已在当前画布插入 1 个元素。'],
  [' REPLACE ', 1, [], '已重新生成画布，共 1 个元素。'],
])(
  'an update in the mode "%s" leaves %i elements and the pictures %j',
  async (mode, count, files, message) => {
    // The id in the context is a text here, while the note is stored under the number 1.
    const call = { ...lend(), args: { canvas, mode }, actionContext: { selectedNoteId: '1' } };
    expect(await executeUpdateWhiteboardToolAction(call)).toMatchObject({ noteId: 1, message });
    expect(sceneOf(1).elements).toHaveLength(count);
    expect(Object.keys(sceneOf(1).fileMap)).toEqual(files);
  },
);

// The digest covers the elements only. Moving the image from x 0 to 9 changes it, so the
// replacement is refused and the moved image stays. A new scroll position alone leaves the digest
// as it was, and the replacement goes through.
it('a new drawing takes no place of one that has changed since its card was made', async () => {
  const _base_hash = drawingDigest(sceneOf(1).elements);
  const replace = () =>
    executeUpdateWhiteboardToolAction({
      ...lend(),
      args: { canvas, mode: 'replace', target_note_id: 1, _base_hash },
    });
  const content = BOARD.replace('"x":0', '"x":9');
  store(1, { note_type: 'whiteboard', content });
  await expect(replace()).rejects.toThrow('画布在确认前已被修改');
  expect(stored.get(1)?.content).toBe(content);

  // `replace` with a string changes the first match only, which is the opening brace of the scene.
  store(1, { note_type: 'whiteboard', content: BOARD.replace('{', '{"appState":{"scrollX":9},') });
  expect(await replace()).toMatchObject({ success: true });
});

it('an update writes nothing over what was stored while it rendered', async () => {
  // The cancellation check serves as a hook: the tool calls it while it works, and here that call
  // puts other content into the note. The update must then reject and leave that content alone.
  const task = {
    throwIfCancelled: () => store(1, { note_type: 'whiteboard', content: '' }),
    beginCommit: vi.fn(),
  };
  const update = executeUpdateWhiteboardToolAction({ ...lend(), args: { canvas, target_note_id: 1 }, task });
  await expect(update).rejects.toThrow('生成期间画布已有新修改');
  expect(stored.get(1)?.content).toBe('');
});

it('a new whiteboard gets its title, its drawing and its preview', async () => {
  // The title in the arguments is blank after trimming, so the one inside the canvas is used,
  // without its spaces.
  const args = { title: ' ', canvas: { title: ' 计划 ', children: [canvas] } };
  const { message } = await executeCreateWhiteboardToolAction({ ...lend(), args });
  expect(message).toMatch(/^已创建画布《计划》并生成 \d+ 个元素。$/);
  expect(sceneOf(3).elements).toContainEqual(expect.objectContaining({ text: '新' }));
  const drawing = expect.objectContaining({ elements: sceneOf(3).elements });
  // The preview may be made after the tool has answered, so the test waits for it, up to 30
  // seconds.
  await vi.waitFor(
    () => expect(renewPreview).toHaveBeenLastCalledWith(stored.get(3)?.sync_id, drawing),
    30_000,
  );
});

// The empty note is stored before the drawing starts, so its absence after the stop shows that it
// was deleted again. `toBe` also demands that the abort error arrives as the same object, not
// reworded like other failures.
it('a creation that fails, or is stopped at the last moment, leaves no note', async () => {
  const stop = Object.assign(new Error('aborted'), { name: 'AbortError' });
  const beginCommit = () => {
    throw stop;
  };
  const task = { throwIfCancelled: vi.fn(), beginCommit };
  await expect(executeCreateWhiteboardToolAction({ ...lend(), args: { canvas }, task })).rejects.toBe(stop);
  expect(stored.has(3)).toBe(false);
  await expect(
    executeCreateWhiteboardToolAction({ ...lend(), args: { canvas: { type: '无' } } }),
  ).rejects.toThrow();
  expect(stored.has(3)).toBe(false);
});

// A missing count reads as 0, and of three warnings the first two are shown, with dots for the
// rest.
it('words failures and warnings', () => {
  expect(toCanvasError('read ECONNRESET').message).toContain('网络请求失败');
  expect(toCanvasError(undefined).message).toBe('画布生成失败');
  expect(canvasResultMessage({ warnings: ['a', 'b', 'c'] })).toBe(
    '已在当前画布插入 0 个元素。 提示：a；b；...',
  );
});

// The emoji takes two UTF-16 units, so 29,999 + 2 = 30,001 is one too many. A cut at 30,000 would
// leave half of it, so it goes entirely. With one letter less the text has exactly 30,000 units
// and stays whole.
it('cuts a long note for the assistant, but no emoji in half', () => {
  const content = `${'a'.repeat(29_999)}😀`;
  expect(noteToCanvasRequest({ content }).slice(-14)).toBe('a\n…（后面内容过长已省略）');
  expect(noteToCanvasRequest({ content: content.slice(1) }).slice(-3)).toBe('a😀');
});
