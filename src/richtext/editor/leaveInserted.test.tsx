/*
 * Pastes into a rendered editor, types one character and compares the Markdown that results. Where
 * 字 turns up tells where the paste has left the caret. Each case runs through the editor's own
 * paste handling by a DOM event, not by a call of `leaveInserted`.
 */
import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderEditor } from './renderEditor';

const TABLE = '<table><tr><td>一</td><td>二</td></tr></table>';
/**
 * Its HTML holds only "x", while the plain text beside it is "x\ny". The expected code has both
 * lines, so it must come from the plain text.
 */
const CODE = '<meta charset="utf-8"><div style="font-family: Menlo; white-space: pre;">x</div>';
const PICTURE = '<img src="https://a.example/c.png">';

/** The caret stands at "^". What is pasted is HTML, or else plain text. */
it.each([
  ['^', PICTURE, '![](https://a.example/c.png)\n\n字'],
  ['上^\n\n下', PICTURE, '上\n\n![](https://a.example/c.png)\n\n字\n\n下'],
  ['上^文', PICTURE, '上\n\n![](https://a.example/c.png)\n\n字文'],
  ['^', `<p>看</p>${PICTURE}`, '看\n\n![](https://a.example/c.png)\n\n字'],
  ['^', '<p>看</p><hr>', '看\n\n---\n\n字'],
  ['^\n\n# 下', '<p>看</p><p>$$x$$</p>', '看\n\n$$\nx\n$$\n\n字\n\n# 下'],
  ['^', TABLE, '| 一 | 二 |\n| --- | --- |\n\n字'],
  ['上^\n\n下', TABLE, '上\n\n| 一 | 二 |\n| --- | --- |\n\n字\n\n下'],
  ['^', '| 一 | 二 |\n| --- | --- |', '| 一 | 二 |\n| --- | --- |\n\n字'],
  ['| a | b |\n| --- | --- |\n| ^c | d |', TABLE, '| a | b |\n| --- | --- |\n| 一 | 二字 |'],
  ['上^\n\n下', CODE, '上\n\n```\nx\ny\n```\n\n字\n\n下'],
  ['^', '# 一\n\n```\nx\n```', '# 一\n\n```\nx\n```\n\n字'],
  ['```\na^\n```', CODE, '```\nax\ny字\n```'],
  ['^\n\n下', '<ul><li>一</li></ul>', '- 一字\n\n下'],
  ['^', '$$x$$', '$$\nx\n$$\n\n字'],
])('writes on behind what is pasted into %j: %s', (content, pasted, expected) => {
  const { editor, handle } = renderEditor(content);
  let caret = 0;
  editor.state.doc.descendants((node, position) => {
    // For "上^" in the first paragraph, the text begins at position 1 and the sign has index 1,
    // which gives 2. Once the sign is deleted, the same number is the place where it stood.
    if (node.text?.includes('^')) caret = position + node.text.indexOf('^');
  });
  editor.view.dispatch(editor.state.tr.delete(caret, caret + 1));
  editor.commands.setTextSelection(caret);
  const isHtml = pasted.startsWith('<');
  const flavours = new Map([
    ['text/plain', isHtml ? 'x\ny' : pasted],
    ['text/html', isHtml ? pasted : ''],
  ]);
  const clipboardData = { getData: (type: string) => flavours.get(type) ?? '', items: [], files: [] };
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData });
  act(() => void editor.view.dom.dispatchEvent(event));
  // Without a range, this replaces the selection: a picture or table that stayed selected would be
  // gone from the Markdown.
  editor.view.dispatch(editor.state.tr.insertText('字'));
  expect(handle.getMarkdown().trim()).toBe(expected);
});
