/*
 * Copies whole notes and checks both directions: the plain text and visible words that other
 * programs get, and the Markdown that comes back from the same HTML. The way back is tried twice,
 * first through the conversion functions alone and then through a paste into the editor.
 */
import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { restoreCopied } from '../../markdown/paste/html/ownMarkup';
import { renderEditor } from '../editor/renderEditor';
import { copiedToMarkdown } from '../paste/copiedToMarkdown';

// jsdom has none.
vi.stubGlobal(
  'ClipboardEvent',
  class extends Event {
    /**
     * The editor's pasteHTML creates such an event when it is given none. The HTML reaches it as
     * an argument, so nothing needs to be read from here.
     */
    clipboardData = null;
  },
);

/**
 * The header cell spans two columns, which a pipe table can't express: the plain text gets an
 * empty second cell, and only the HTML can bring the span back.
 */
const MERGED =
  ':::zezar-table v=1\n' +
  '{"version":1,"rows":[[{"text":"甲","colspan":2,"rowspan":1,"header":true}],' +
  '[{"text":"1","colspan":1,"rowspan":1,"header":false},{"text":"2","colspan":1,"rowspan":1,"header":false}]]}\n' +
  ':::';

/** What stands in a note, as plain text, and in words where its formats can be shown. */
it.each([
  [MERGED, '| 甲 |  |\n| --- | --- |\n| 1 | 2 |', '甲12'],
  ['<span style="color:#ef4444">红</span> =={#fef08a}黄== ==亮==', '红 ==黄== ==亮==', '红 黄 亮'],
  ['> [!tip] 技巧\n> 喝水', '> 💡 技巧\n> 喝水', '💡 技巧喝水'],
  ['> [!warning]\n> 当心', '> ⚠️ 警告\n> 当心', '⚠️ 警告当心'],
  ['- [ ] 买菜\n- [x] 做饭\n  - [ ] 洗碗', '- [ ] 买菜\n- [x] 做饭\n  - [ ] 洗碗', '☐ 买菜☑ 做饭☐ 洗碗'],
  [
    '[官网](<https://a.cn/>) [笔记](<app://note/1>) [[计划#周一|别名]]',
    '[官网](https://a.cn/) 笔记 [[计划#周一|别名]]',
    '官网 笔记 别名',
  ],
  ['::: tip 盒子\n\n字\n\n:::', '盒子\n\n字', '盒子字'],
  ['<details>\n<summary>更多</summary>\n\n字\n\n</details>', '更多\n\n字', '更多字'],
  ['| a<br>b | c |\n| --- | --- |', '| a b | c |\n| --- | --- |', 'abc'],
  ['![报告.pdf](attachments/a.pdf)\n\n字', '报告.pdf\n\n字', '报告.pdf字'],
  ['[关联画布](app://whiteboard/1)\n\n[时钟](app://widget/1)', '关联画布\n\n时钟', '关联画布时钟'],
  ['[今天](app://todo-list/all)\n\n字', '今天\n\n字', '今天字'],
])('copies %j for other programs, and takes it back as it was', (markdown, text, words) => {
  const { editor, handle } = renderEditor(markdown);
  const { view, commands } = editor;
  // Read from the editor and not from the row, so that its own way of writing Markdown doesn't
  // count as a loss.
  const before = handle.getMarkdown();
  commands.selectAll();
  const copied = view.serializeForClipboard(view.state.selection.content());
  expect(copied.text).toBe(text);
  expect(copied.dom.textContent).toBe(words);
  expect(copied.dom.querySelector('[href^="app:"], [src^="app:"]')).toBeNull();
  expect(copiedToMarkdown(restoreCopied(copied.dom.innerHTML))).toBe(before);
  // Everything is still selected, so the paste replaces the note instead of adding to it.
  act(() => void view.pasteHTML(copied.dom.innerHTML));
  expect(handle.getMarkdown().trimEnd()).toBe(before);
});
