/*
 * Hands files to a rendered editor and checks the Markdown it ends with, while a fake core answers
 * the requests to store them. The usual path is insertImageFiles, then some typing while storing
 * still runs, then flushUploads, which has to be awaited before the Markdown or the toasts are
 * compared. Messages to the user gather in one array that the tests share. Failures, input
 * methods, an unmounted editor and a change of note are covered as well.
 */
import { fireEvent, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { subscribeNotify } from '../../ui/notify/notify';
import { pause } from '../../utils/time/pause';
import { renderEditor } from '../editor/renderEditor';
import { uploadsOf } from './Uploads';

const toasts: string[] = [];
// Subscribed once for all tests; events without a severity are left out.
subscribeNotify((event) => 'severity' in event && toasts.push(event.message));
// Empties the array in place, because the subscriber keeps pushing to this same one.
afterEach(() => toasts.splice(0));

/** The files of the tests' document can't be read. */
const file = (name: string, type: string) =>
  Object.assign(new File([], name, { type }), { arrayBuffer: async () => new ArrayBuffer(1) });
const picture = () => file('a.png', 'image/png');
/**
 * Drops the label only: "![a.png](images/a.png)" becomes "![](images/a.png)".
 */
const withoutNames = (markdown: string) => markdown.replace(/!\[\w+\.png\]/g, '![]');

/**
 * Every picture is stored under the same path, so the Markdown shows how many there are and where,
 * but not which is which.
 */
function openWithPictures(content: string) {
  startFakeCore({ 'image:save-from-buffer': () => ({ success: true, data: 'images/a.png' }) });
  return renderEditor(content);
}

it('inserts a slow picture where its place has moved to, and leaves the caret to who writes', async () => {
  const { editor, handle } = openWithPictures('one\n\ntwo');
  editor.view.focus();
  // "one" fills 0 to 5 with its paragraph, so 5 is the gap before "two". The five characters of
  // "zero " then move that gap to 10.
  handle.insertImageFiles([picture(), file('a.txt', 'text/plain')], 5);
  editor.commands.insertContent('zero ');
  await handle.flushUploads();
  // Lands right behind "zero " only if the insertion has left the caret alone.
  editor.commands.insertContent('and ');
  expect(handle.getMarkdown()).toBe('zero and one\n\n![a.png](images/a.png)\n\ntwo');
});

it('puts pictures one after the other in the place of the selection, and the next key behind them', async () => {
  const { editor, handle } = openWithPictures('gone');
  editor.commands.setTextSelection({ from: 1, to: 5 });
  // Without a position, and with nothing but pictures, the selection is the place: 1 to 5, the
  // whole of "gone".
  handle.insertImageFiles([picture(), picture()]);
  await handle.flushUploads();
  editor.commands.insertContent('next');
  expect(withoutNames(handle.getMarkdown())).toBe('![](images/a.png)\n\n![](images/a.png)\n\nnext');
});

it('leaves a picture ahead of what is typed behind it while it is being stored', async () => {
  const { editor, handle } = openWithPictures('one');
  editor.commands.setTextSelection(4);
  handle.insertImageFiles([picture(), picture()]);
  // Typed at the same spot where the pictures are to go, before they are stored; they still have
  // to end up ahead of it.
  editor.commands.insertContent('two');
  await handle.flushUploads();
  editor.commands.insertContent('three');
  expect(withoutNames(handle.getMarkdown())).toBe(
    'one\n\n![](images/a.png)\n\n![](images/a.png)\n\ntwothree',
  );
});

it('tells of a picture that is stored only after the editor has gone', async () => {
  const onLateFiles = vi.fn<(from: string, to: string) => void>();
  const { editor, handle, show, unmount } = openWithPictures('text');
  show({ onLateFiles });
  editor.commands.insertContent('more ');
  handle.insertImageFiles([picture(), picture()]);
  // Storing is still under way here, so the result can reach the note only through onLateFiles.
  unmount();
  await waitFor(() => expect(onLateFiles).toHaveBeenCalledOnce());
  const [from, to = ''] = onLateFiles.mock.calls[0] ?? [];
  // The first text has what was typed but no pictures. In the second they split the paragraph at
  // the caret, behind "more ".
  expect([from, withoutNames(to)]).toEqual([
    'more text',
    'more \n\n![](images/a.png)\n\n![](images/a.png)\n\ntext',
  ]);
});

it('lets an input method finish its word before it inserts a picture', async () => {
  const { editor, handle } = openWithPictures('text');
  handle.insertImageFiles([picture()]);
  fireEvent.compositionStart(editor.view.dom);
  // Gives storing time to finish, so that the unchanged text shows a wait for the composition and
  // not for the core.
  await pause(100);
  expect(handle.getMarkdown()).toBe('text');
  fireEvent.compositionEnd(editor.view.dom);
  await handle.flushUploads();
  expect(handle.getMarkdown()).toContain('images/a.png');
});

it('waits for no word of an input method when the window closes', async () => {
  const { editor, handle } = openWithPictures('text');
  // Losing the focus ends the composition. Nothing else in this test does, so the flush can't
  // count on the typist to finish the word.
  editor.view.dom.addEventListener('blur', () => fireEvent.compositionEnd(editor.view.dom));
  editor.view.focus();
  fireEvent.compositionStart(editor.view.dom);
  handle.insertImageFiles([picture()]);
  await flushEditorSaves({ reason: 'close' });
  expect(handle.getMarkdown()).toContain('images/a.png');
});

it('never replaces what was typed over the selection meanwhile', async () => {
  const { editor, handle } = openWithPictures('gone');
  editor.commands.setTextSelection({ from: 1, to: 5 });
  handle.insertImageFiles([picture()]);
  // Replaces the selected "gone" while the picture is being stored, so the place no longer holds
  // what it was chosen for.
  editor.commands.insertContent('kept');
  await handle.flushUploads();
  expect(withoutNames(handle.getMarkdown())).toMatch(/^kept\n\n!\[\]/);
});

it('inserts nothing of a picture that fails, says so, and rejects once', async () => {
  startFakeCore({ 'image:save-from-buffer': () => ({ success: false, error: '磁盘已满' }) });
  const { handle } = renderEditor('text');
  handle.insertImageFiles([picture()]);
  await expect(handle.flushUploads()).rejects.toThrow('磁盘已满');
  // The first flush took the recorded failure with it, so this one must resolve; a second
  // rejection would fail the test.
  await handle.flushUploads();
  expect(toasts).toEqual(['图片 a.png 保存失败：磁盘已满']);
  expect(handle.getMarkdown()).toBe('text');
});

it('attaches a picture that no browser can show', async () => {
  startFakeCore({
    'attachments:save-from-buffer': (_bytes, displayName) => ({
      success: true,
      data: { relativePath: 'attachments/1.heic', displayName },
    }),
  });
  const { handle } = renderEditor('');
  // Goes the way of attachments in spite of its image type, and is labelled with the display name
  // that the core answers.
  handle.insertImageFiles([file('IMG_1.HEIC', 'image/heic')]);
  await handle.flushUploads();
  expect(handle.getMarkdown()).toBe('![IMG_1.HEIC](attachments/1.heic)\n');
});

it.each([
  ['is refused', () => ({ success: false, error: '太大' }) as const],
  ['throws', () => Promise.reject(new Error('太大'))],
])('says so when an attachment %s', async (_, answer) => {
  startFakeCore({ 'attachments:save-from-buffer': answer });
  const { editor, handle } = renderEditor('text');
  // Can be left without a catch, as saveFiles never rejects. The flush below resolves too, because
  // only pictures record a failure for it.
  void uploadsOf(editor).saveFiles([file('a.pdf', 'application/pdf')]);
  await handle.flushUploads();
  expect([toasts, handle.getMarkdown()]).toEqual([['附件 a.pdf 保存失败：太大'], 'text']);
});

it('inserts a picture nowhere when its note was left', async () => {
  const { editor, handle, onChange, show } = openWithPictures('first');
  handle.insertImageFiles([picture()]);
  show({ noteId: 2, content: 'second' });
  await handle.flushUploads();
  await waitFor(() => expect(editor.isDestroyed).toBe(true));
  // Read from the page, since the editor in hand is the destroyed one of the first note.
  expect(document.querySelector('.ProseMirror')?.innerHTML).toBe('<p>second</p>');
  expect([toasts, onChange.mock.calls]).toEqual([[], []]);
});
