/*
 * Drives the link dialog through a rendered rich-text editor and compares the Markdown that comes
 * out. The cases cover changing a link, linking selected words while the document changes
 * underneath, inserting a link where there is no text, and refusing bad addresses. Positions are
 * those of the editor's document, where the opening and the closing of a paragraph count one each.
 */
import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { requestLinkEdit } from '../../api/requestLinkEdit';
import { renderEditor } from '../../richtext/editor/renderEditor';

/**
 * Opens the dialog at the caret, fills it and confirms with Enter. Without `text` the text field
 * stays as it was read, so the link keeps its formats.
 */
async function editLink(content: string, caret: number, url: string, text?: string) {
  const opened = renderEditor(content);
  opened.editor.commands.setTextSelection(caret);
  act(() => requestLinkEdit(opened.editor));
  const fill = async (label: string, value: string) => {
    await userEvent.clear(screen.getByLabelText(label));
    await userEvent.paste(value);
  };
  if (text !== undefined) await fill('显示文字', text);
  await fill('网址或邮箱', url);
  await userEvent.keyboard('{Enter}');
  return opened;
}

it.each([
  ['[a **b** c](https://old.org)', 'new.org', undefined, '[a **b** c](<https://new.org/>)'],
  ['[a **b** c](https://old.org)', 'me@new.org', 'mail', '[mail](<mailto:me@new.org>)'],
])('changes the whole link around the caret: %s to %s', async (before, url, text, after) => {
  const { handle } = await editLink(before, 2, url, text);
  expect(handle.getMarkdown()).toBe(after);
  expect(screen.queryByRole('dialog')).toBeNull();
});

it.each([
  ['further up', 'new\n\none\n\ntwo', '[two]'],
  ['right above them', 'one\n\nnew\n\ntwo', '[two]'],
  ['before them', 'one\n\nnow two', '[two]'],
  ['in them', 'one\n\ntoo', '[too]'],
])('links the chosen words also when others have written %s meanwhile', async (_, content, words) => {
  const { editor, handle, show } = renderEditor('one\n\ntwo');
  // The first paragraph takes 0 to 5 and the second opens at 5, so 6 to 9 is "two".
  editor.commands.setTextSelection({ from: 6, to: 9 });
  act(() => requestLinkEdit(editor));
  show({ content });
  await waitFor(() => expect(handle.getMarkdown()).toBe(content));
  await userEvent.paste('example.org');
  await userEvent.keyboard('{Enter}');
  // Each new content ends in the three letters to be linked, so slicing off 3 leaves what must
  // stay untouched.
  expect(handle.getMarkdown()).toBe(`${content.slice(0, -3)}${words}(<https://example.org/>)`);
});

it('writes over no line that others have written in place of the chosen words', async () => {
  const { editor, handle, show } = renderEditor('- 牛奶\n- 买鸡蛋\n- 米');
  // The list, item and paragraph open at 0, 1 and 2, and 牛奶 fills 3 to 5. After two closings and
  // two openings, 买鸡蛋 fills 9 to 12.
  editor.commands.setTextSelection({ from: 9, to: 12 });
  act(() => requestLinkEdit(editor));
  const content = '- 牛奶\n- 买两箱鸡蛋\n- 油\n- 盐\n- 米';
  show({ content });
  await waitFor(() => expect(handle.getMarkdown()).toBe(content));
  await userEvent.paste('example.org');
  const words = screen.getByLabelText('显示文字');
  await userEvent.clear(words);
  await userEvent.type(words, 'XYZ{Enter}');
  for (const word of ['两箱鸡蛋', '油', '盐', '[XYZ]']) expect(handle.getMarkdown()).toContain(word);
});

it('shows the address where there is no text, and does not link what is typed next', async () => {
  const { editor, handle } = await editLink('', 1, ' example.org ');
  // Without a range, `insertText` takes over the marks at the caret as typing does, so a link mark
  // left there would show.
  editor.view.dispatch(editor.state.tr.insertText('，'));
  expect(handle.getMarkdown()).toBe('[example.org](<https://example.org/>)，');
});

it.each(['word', '#top', 'javascript:alert(1)'])('stays open for %s', async (url) => {
  const { handle } = await editLink('a', 1, url);
  screen.getByText('请输入有效的网址、邮箱或本地文件链接');
  expect(handle.getMarkdown()).toBe('a');
});

it('does not open for another editor', () => {
  renderEditor('a');
  act(() => requestLinkEdit({}));
  expect(screen.queryByRole('dialog')).toBeNull();
});
