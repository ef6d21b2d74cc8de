/*
 * Tests the change of a note's type from the request to the write, with a real NoteEditing and
 * TypeConversion over a faked core. `open` builds both for one note and records each write and
 * each error. Most tests request the change, answer the question and look at what was written.
 * Several disturb the note or the board in between, and expect that nothing converted is stored
 * then.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteChanges, NoteRecord } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { renderInPage } from '../../theme/renderInPage';
import { NoteEditing } from '../note/NoteEditing';
import { NoteConversionDialog } from './NoteConversionDialog';
import { TypeConversion } from './TypeConversion';

// Previews wait for a quiet moment, which comes after the test.
vi.mock('../../utils/whiteboards/whiteboardPreviews');

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // Without a drawing context the code under test can't measure or paint, and has to get by.
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
});
// The second call is needed too: restoring mocks doesn't bring back a global such as `Image` that
// was stubbed.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * The smallest answer of the assistant: a canvas with a single text, whose word the tests look for
 * in what is written.
 */
const DESIGN = { success: true, data: { canvas: { type: 'text', props: { text: '设计' } } } } as const;
const pageNote = (fields: Partial<NoteRecord>) =>
  toPageNote(noteRecord({ id: 1, title: '', content: '', ...fields }));

/**
 * `push` returns the new length, so `updateNote` both records the change and always reports
 * success. The board answers with the note's own content unless a test queues something else.
 * `onTestFinished` runs the cleanup that `mount` returns.
 */
function open(fields: Partial<NoteRecord>) {
  const note = pageNote(fields);
  const written: NoteChanges[] = [];
  const errors: string[] = [];
  const updateNote = async (_id: number, changes: NoteChanges) => ({ success: written.push(changes) > 0 });
  const editing = new NoteEditing({ findNote: () => note, updateNote, togglePinNote: vi.fn() }, vi.fn());
  onTestFinished(editing.mount());
  editing.show(note);
  const board = { isLoaded: () => true, getSceneContent: vi.fn(async () => note.content) };
  const conversion = new TypeConversion(editing, board, (error, text) => errors.push(`${text} ${error}`));
  // A write with the note's own type is an ordinary save and drops out, which leaves the
  // conversions.
  const converted = () => written.filter(({ note_type }) => note_type !== note.note_type);
  return { editing, conversion, board, written, converted, errors };
}

// Empty means without anything to lose: white space alone counts, and so does a board whose only
// element is deleted. The write comes without a call of `answer`, and the working copy ends up
// empty and not dirty.
it.each([
  ['markdown', ' \n', 'whiteboard'],
  ['whiteboard', '{"elements":[{"isDeleted":true}]}', 'markdown'],
] as const)('converts an empty %s note without asking', async (note_type, content, target) => {
  const { conversion, editing, written } = open({ note_type, content });
  await conversion.requestTypeChange(target);
  expect(written).toMatchObject([{ note_type: target }]);
  expect(editing.store.getState()).toMatchObject({ noteType: target, content: '', isDirty: false });
});

// Two writes are expected, in this order: the typed text is saved first, and only then replaced by
// the design. The pattern is anchored at its end, so title and body must close the prompt.
it('saves what is typed, then writes what the assistant has designed of it', async () => {
  const core = startFakeCore({ 'ai:compose-canvas': () => DESIGN });
  const { conversion, editing, written } = open({ title: '题' });
  editing.edit({ content: '正文' });
  await conversion.requestTypeChange('whiteboard');
  await conversion.answer('ai');
  expect(core.asked('ai:compose-canvas')[0]?.[1]).toMatch(/\n\n笔记标题：题\n\n笔记正文：\n正文$/);
  expect(written).toMatchObject([{ content: '正文' }, { content: expect.stringContaining('设计') }]);
  expect(conversion.store.getState().isOpen).toBe(false);
});

/** The tests' page reads no pictures, and would wait for them. */
class UnreadImage {
  onerror?: () => void;
  /**
   * The error comes in a later task, so a handler that is set only after `src` is still called.
   */
  set src(_address: string) {
    setTimeout(() => this.onerror?.());
  }
}

// Of the three pictures one is read from disk and two are downloaded. The one at the 'gone'
// address fails, and stays as a text with its link, which leaves two image elements. Both the
// plain and the AI conversion must do this.
it.each([true, 'ai'] as const)('takes pictures along, also those of the web (%s)', async (choice) => {
  const data = 'data:image/png;base64,AAAA';
  const core = startFakeCore({
    'ai:compose-canvas': () => DESIGN,
    'image:get-base64': () => ({ success: true, data }),
    'image:download': (address) =>
      String(address).includes('gone') ? { success: false, error: '404' } : { success: true, data },
    'whiteboard:save-images': (images) => ({
      success: true,
      data: Object.fromEntries(
        Object.keys(images).map((id) => [id, { fileName: 'a.png', mimeType: 'image/png', created: 1 }]),
      ),
    }),
  });
  vi.stubGlobal('Image', UnreadImage);
  const { conversion, converted, errors } = open({
    content: '![](images/a.png) ![](https://a.b/c.png) ![不在](https://gone.test/d.png)',
  });
  await conversion.requestTypeChange('whiteboard');
  await conversion.answer(choice);
  expect(errors).toEqual([]);
  const { elements } = JSON.parse(converted()[0]?.content ?? '');
  expect(elements.filter(({ type }: { type: string }) => type === 'image')).toHaveLength(2);
  expect(elements).toContainEqual(expect.objectContaining({ text: '不在', link: 'https://gone.test/d.png' }));
  expect(core.asked('image:download')).toHaveLength(2);
});

type Open = ReturnType<typeof open>;

// The cases in order: the text is edited, the same note is shown with other content, another note
// is selected, and the user cancels. The first two differ from the snapshot, the third from the id
// that the request was made for.
it.each<[string, (open: Open) => void]>([
  ['转换期间笔记已修改', ({ editing }) => editing.edit({ content: '更新的' })],
  ['转换期间笔记已修改', ({ editing }) => editing.show(pageNote({ content: '别处写的' }))],
  ['选择已变化', ({ editing }) => editing.show(pageNote({ id: 2, content: '正文' }))],
  ['已停止生成', ({ conversion }) => conversion.cancel()],
])('writes nothing when it is overtaken: %s', async (reason, overtake) => {
  const opened = open({ content: '正文' });
  const core = startFakeCore({
    'ai:cancel-chat': () => ({ success: true }),
    'ai:compose-canvas': () => {
      // Runs while the assistant is still being asked, thus after the snapshot and before the
      // write, which is the gap that the guard has to cover.
      overtake(opened);
      return DESIGN;
    },
  });
  await opened.conversion.requestTypeChange('whiteboard');
  await opened.conversion.answer('ai');
  expect(opened.converted()).toEqual([]);
  expect(opened.errors[0]).toContain(reason);
  // Only the user's own cancelling has to reach the core, and just once.
  expect(core.asked('ai:cancel-chat')).toHaveLength(reason === '已停止生成' ? 1 : 0);
});

// The note has the target type already when the answer comes, so the guard refuses. Not even an
// ordinary save may happen here, hence `written` and not `converted`.
it('leaves a note alone that another window has converted while the question was open', async () => {
  const { conversion, editing, written } = open({ content: '正文' });
  await conversion.requestTypeChange('whiteboard');
  editing.show(pageNote({ note_type: 'whiteboard', content: '{"elements":[{}]}' }));
  await conversion.answer(true);
  expect(written).toEqual([]);
});

it('keeps a text whose picture cannot be read', async () => {
  const core = startFakeCore({ 'image:get-base64': () => ({ success: false, error: '图片文件不存在' }) });
  const { conversion, written, errors } = open({ content: '![](app://images/a%20b.png?t=1 "题")' });
  await conversion.requestTypeChange('whiteboard');
  await conversion.answer(true);
  expect(core.asked('image:get-base64')).toEqual([['images/a b.png']]);
  expect(written).toEqual([]);
  expect(errors[0]).toContain('图片读取失败，原笔记已保留：图片文件不存在');
});

it('keeps a board that is drawn on meanwhile', async () => {
  const content = '{"elements":[{"type":"line"}]}';
  const { conversion, board, written, errors } = open({ note_type: 'whiteboard', content });
  await conversion.requestTypeChange('markdown');
  // Queued after the request, so that the two answers go to the reads made while answering. The
  // first read gives the scene to convert and the second finds it changed, as if someone had drawn
  // in between.
  board.getSceneContent.mockResolvedValueOnce(content).mockResolvedValueOnce('{"elements":[]}');
  await conversion.answer(true);
  expect(written).toEqual([]);
  expect(errors[0]).toContain('转换期间画布已修改');
});

// Escape is tried on a waiting dialog. No button may be there either, since each of them would
// answer the question.
it('has a dialog that cannot be left while it waits', async () => {
  const onClose = vi.fn();
  renderInPage(
    <NoteConversionDialog open loading conversionType="markdown-to-whiteboard" onClose={onClose} />,
  );
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('button')).toBeNull();
  expect(onClose).not.toHaveBeenCalled();
});
