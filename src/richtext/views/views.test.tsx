/*
 * Tests the views mostly through a rendered editor, by acting on the page and comparing the
 * Markdown or the elements that result. The helpers for delimiters, picker placement and media
 * kinds are tested directly, as tables. Transcription is mocked for the whole file, and each test
 * that needs an answer queues its own.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { transcribeRecording } from '../../api/transcribeRecording';
import { renderEditor } from '../editor/renderEditor';
import { placePicker } from './code/placePicker';
import { stripMathDelimiters } from './math/formulaDraft';
import { LateTranscripts } from './media/lateTranscripts';
import { kindOfSource } from './media/mediaSource';

vi.mock('../../api/transcribeRecording');

// The last two drafts must stay whole: `$$` has nothing between its signs, and `$a` lacks the
// closing one.
it.each([
  [' $$ E=mc^2 $$ ', 'E=mc^2'],
  ['\\[a\\]', 'a'],
  ['\\(a\\)', 'a'],
  ['$a$', 'a'],
  ['$$', '$$'],
  ['$a', '$a'],
])('takes the delimiters off %j', (draft, latex) => expect(stripMathDelimiters(draft)).toBe(latex));

it('edits a formula in its dialog, where a blank one is not saved', async () => {
  const { handle } = renderEditor('a $x$ b');
  fireEvent.click(await screen.findByLabelText('编辑公式'));
  const field = screen.getByLabelText('LaTeX 公式');
  fireEvent.change(field, { target: { value: ' ' } });
  // Must neither save nor close, as the next steps go on in the same field.
  fireEvent.keyDown(field, { key: 'Enter', ctrlKey: true });
  fireEvent.change(field, { target: { value: '$$y$$' } });
  // The template goes behind the stripped draft, so `$$y$$` becomes `y \sqrt{x}`.
  fireEvent.click(screen.getByText('根号'));
  fireEvent.keyDown(field, { key: 'Enter', ctrlKey: true });
  expect(handle.getMarkdown()).toBe('a $y \\sqrt{x}$ b');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('writes on behind a formula whose dialog was closed, and not in its place', async () => {
  const { editor, handle } = renderEditor('a\n\n$$\nx\n$$\n\nb');
  // The paragraph with `a` takes up 0 to 3, so the block formula begins at 3.
  editor.commands.setNodeSelection(3);
  fireEvent.click(await screen.findByLabelText('编辑公式'));
  fireEvent.click(screen.getByText('取消'));
  // With the formula still selected, this would replace it. From the gap cursor the paragraph
  // lands between the formula and `b`.
  editor.commands.insertContent({ type: 'paragraph', content: [{ type: 'text', text: 'typed' }] });
  expect(handle.getMarkdown()).toBe('a\n\n$$\nx\n$$\n\ntyped\n\nb');
});

it('colours code by the language that is picked', async () => {
  const { editor, handle } = renderEditor('```js title=a\nreturn 1\n```');
  const keyword = () => editor.view.dom.querySelector('.hljs-keyword')?.textContent;
  fireEvent.click(await screen.findByText('JavaScript'));
  // The search ignores the space and the capital, and finds `c++` in the label, as the id is
  // `cpp`.
  fireEvent.change(screen.getByPlaceholderText('搜索语言…'), { target: { value: ' C++' } });
  fireEvent.click(screen.getByText('cpp'));
  expect([handle.getMarkdown(), keyword()]).toEqual(['```cpp title=a\nreturn 1\n```', 'return']);
  fireEvent.click(await screen.findByText('C++'));
  fireEvent.click(screen.getByText('纯文本'));
  // Going back to plain text also drops the `title=a` that the change of language had kept.
  expect([handle.getMarkdown(), keyword()]).toEqual(['```\nreturn 1\n```', undefined]);
});

// In the second row the label ends at 620, which leaves 180 below and 600 above: the picker opens
// upward, with its bottom at 800 - 600 + 4 = 204. In the third, 90 below beats 40 above, and the
// 78 left after gap and margin are raised to the least height of 120.
it.each([
  [100, 800, { left: 280, top: 124, maxHeight: 320 }],
  [600, 800, { bottom: 204, maxHeight: 320 }],
  [40, 150, { top: 64, maxHeight: 120 }],
])('places the picker for a label at %i in a window of %i', (top, innerHeight, expected) => {
  const label = { top, bottom: top + 20, right: 500 };
  expect(placePicker(label, { innerWidth: 1000, innerHeight })).toMatchObject(expected);
});

// Capitals in a file extension make no difference, and an address without one counts as a picture.
it.each([
  ['app://audio/rec', 'audio'],
  ['attachments/a.MP3', 'audio'],
  ['attachments/a.pdf', 'attachment'],
  ['attachments/a.png', 'picture'],
  ['https://host/a?size=2', 'picture'],
])('shows %s as %s', (src, kind) => expect(kindOfSource(src)).toBe(kind));

it('takes in files that a later pass of the sync brings', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const missing = { success: false, error: '图片不存在' } as const;
  // While this is false, neither the lookup nor the download finds the file.
  let isThere = false;
  const core = startFakeCore({
    'image:get-path': (path) => (isThere ? { success: true, data: path } : missing),
    'sync:download-image': () => missing,
  });
  const { editor } = renderEditor('![a](images/a.png)\n\n![b](attachments/b.png)\n\n![c](audio/c.ogg)');
  const pictures = () => [...editor.view.dom.querySelectorAll<HTMLImageElement>('.media-node img')];
  // The first picture shows a data address while its file is missing. The second has a page
  // address from the start, whether or not its file is there.
  await waitFor(() => expect(pictures().map(({ src }) => src.slice(0, 5))).toEqual(['data:', 'http:']));
  const [, broken = document.body] = pictures();
  // Marks the second picture as missing, which makes it wait for the next pass of the sync.
  fireEvent.error(broken);
  const load = vi.fn();
  // Gives the recording a failed state and a load that can be counted.
  Object.assign(editor.view.dom.querySelector('audio') ?? {}, { error: {}, load });

  isThere = true;
  // A pass that ends in an error counts too.
  act(() => core.push('sync:error', { message: '网络不稳定' }));
  await waitFor(() => expect(pictures()[0]?.src).toContain('/images/a.png'));
  expect(pictures()[1]).not.toBe(broken); // The browser loads no element twice.
  expect(load).toHaveBeenCalledOnce();
});

it('puts what a recording says below it, and nothing when that fails', async () => {
  const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockReturnValue();
  // The first press is refused and the second answered, so one button goes through both outcomes.
  vi.mocked(transcribeRecording).mockRejectedValueOnce(new Error('没有开启')).mockResolvedValueOnce('你好');
  const { handle } = renderEditor('![](audio/a.ogg)\n\nend');
  const button = await screen.findByTitle('转文字');
  fireEvent.click(button);
  await waitFor(() => expect(button.dataset.status).toBe('error'));
  expect(alert).toHaveBeenCalledExactlyOnceWith('转文字失败：没有开启');
  fireEvent.click(button);
  await screen.findByTitle('重新转文字');
  expect(handle.getMarkdown()).toBe('![](audio/a.ogg)\n\n你好\n\nend');
});

it('hands on what a recording says when its editor is gone by then', async () => {
  // Replaced by the promise's own resolve, which lets the test decide when the transcript arrives.
  let finish = (_text: string) => {};
  vi.mocked(transcribeRecording).mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  const writeLate = vi.fn();
  const { unmount } = renderEditor('![](audio/a.ogg)', {}, ({ children }) => (
    <LateTranscripts value={writeLate}>{children}</LateTranscripts>
  ));
  fireEvent.click(await screen.findByTitle('转文字'));
  // Has to come before the answer: by then the node has no position, and the text goes to the
  // context instead.
  unmount();
  finish('你好');
  await waitFor(() => expect(writeLate.mock.calls).toEqual([[{ text: '你好', recording: 'audio/a.ogg' }]]));
});
