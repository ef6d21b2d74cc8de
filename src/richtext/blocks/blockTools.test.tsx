/*
 * Checks the formatting commands from outside, through Markdown. A text is rendered in a real
 * editor, a selection is made by looking up words in the document, and a toolbar action or typed
 * signs change it. The Markdown that the handle then gives back is compared with the expected one,
 * so parsing and writing are tested along with the commands.
 */
import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { applyFormatAction } from '../../editor/toolbar/applyFormatAction';
import { renderEditor } from '../editor/renderEditor';
import { typeInto } from '../schema/testTyping';

const TODO = '[买票](app://todo/1)';
/**
 * Has the angle brackets with which the editor writes a link, so that the text can be compared
 * exactly after a round trip.
 */
const LINK = '[网](<https://a.b>)';

// A row holds the marker, the first and last selected word, the text before and the text after.
// Tasks among other blocks keep their boxes when a plain list is made or undone, but a selection
// of nothing but tasks does become a plain list.
it.each([
  ['- [ ] ', '牛奶', '新行', `- [x] 牛奶\n- [ ] ${TODO}\n\n新行`, `- [x] 牛奶\n- [ ] ${TODO}\n- [ ] 新行`],
  ['- [ ] ', '题', '乙', '## 题\n\n- 甲\n  - [x] 乙', '- [ ] 题\n- [ ] 甲\n  - [x] 乙'],
  ['1. ', '新行', '梨', `新行\n\n- ${LINK}\n  - 梨\n- 桃`, `1. 新行\n2. ${LINK}\n   1. 梨\n3. 桃`],
  ['- ', '甲', '丙', '- 甲\n\n![图](a.png)\n\n丙', '- 甲\n  ![图](a.png)\n- 丙'],
  ['1. ', '甲', '丙', `甲\n\n- [x] 乙\n- [ ] ${TODO}\n\n丙`, `1. 甲\n\n- [x] 乙\n- [ ] ${TODO}\n\n1. 丙`],
  ['- ', '甲', '丙', '- 甲\n- [x] 乙\n- 丙', '甲\n\n- [x] 乙\n\n丙'],
  ['- ', '甲', '乙', '- [x] 甲\n- [ ] 乙', '- 甲\n- 乙'],
  ['- ', '甲', '丙', '- 甲\n  - 乙\n- 丙\n- 丁', '甲\n\n乙\n\n丙\n\n- 丁'],
  ['1. ', '乙', '丙', '1. 甲\n2. 乙\n3. 丙\n4. 丁', '1. 甲\n\n乙\n\n丙\n\n4. 丁'],
  ['- ', '乙', '丙', '- 甲\n  - 乙\n  - 丙', '- 甲\n- 乙\n- 丙'],
  ['> ', '甲', '乙', '- [x] 甲\n- [ ] 乙', '> - [x] 甲\n> - [ ] 乙'],
  ['> ', '甲', '乙', '> 甲\n>\n> 乙', '甲\n\n乙'],
  ['> [!tip] ', '甲', '乙', '- 甲\n- 乙', '> [!tip]\n>\n> - 甲\n> - 乙'],
  ['$', '甲', '乙', '甲\n\n乙', '甲\n\n乙$x$'],
  ['[[', '甲', '乙', `甲${LINK}乙`, `甲${LINK}乙[[`],
  ['__clearFormat__', '甲', '丙', `# **甲**${LINK}\n\n- [x] 乙\n\n> 丙`, `甲${LINK}\n\n- [x] 乙\n\n丙`],
  ['```', '甲', '丙', '甲 2\\*3\n\n乙\n\n丙', '```\n甲 2*3\n乙\n丙\n```'],
  ['```', '甲', '乙', '- [x] 甲\n- [ ] 乙\n- [ ] 丁', '```\n- [x] 甲\n- [ ] 乙\n```\n\n- [ ] 丁'],
  ['- [ ] ', '甲', '乙', '上\n甲\n乙\n下', '上\n\n- [ ] 甲\n- [ ] 乙\n\n下'],
  ['# ', '甲', '甲', '上\n甲\n乙', '上\n\n# 甲\n\n乙'],
  ['> ', '甲', '乙', '上\n甲\n乙\n下', '上\n\n> 甲\n> 乙\n\n下'],
  ['```', '甲', '乙', '甲\n乙\n下', '```\n甲\n乙\n```\n\n下'],
])('with %j from "%s" to "%s" in %j', (marker, first, last, content, expected) => {
  const { editor, handle } = renderEditor(content);
  const range = { from: 0, to: 0 };
  // Nodes without text count as empty. In `甲\n\n乙` the words begin at 1 and 4, so selecting both
  // gives 1 to 5.
  editor.state.doc.descendants(({ text = '' }, position) => {
    if (text.includes(first)) range.from = position + text.indexOf(first);
    if (text.includes(last)) range.to = position + text.indexOf(last) + last.length;
  });
  act(() => void editor.commands.setTextSelection(range));
  // The last argument is the text for an insertion: `$` with `x` gives `$x$`.
  act(() => void applyFormatAction(editor, marker, marker === '[[' ? ']]' : '', 'x'));
  // Spaces at line ends and blank space around the whole are left out of the comparison.
  expect(handle.getMarkdown().replace(/ +$/gm, '').trim()).toBe(expected);
  // A single undo must bring back the whole text, so an action may not leave several steps in the
  // history.
  act(() => void editor.commands.undo());
  expect(handle.getMarkdown().trim()).toBe(content);
});

it.each([
  ['```', '```\n```'],
  ['$', '$x$'],
])('with %j keeps a selected picture', (marker, inserted) => {
  const { editor, handle } = renderEditor('![图](a.png)\n\n尾');
  // Position 0 stands before the first node, the one with the picture. The insertion has to go
  // after it, where a plain replacement of the selection would delete it.
  act(() => void editor.commands.setNodeSelection(0));
  act(() => void applyFormatAction(editor, marker, '', 'x'));
  expect(handle.getMarkdown()).toBe(`![图](a.png)\n\n${inserted}\n\n尾`);
});

it.each([
  ['- ', '- 甲\n- 乙\n\n下'],
  ['2. ', '2. 甲\n3. 乙\n\n下'],
  ['[] ', '- [ ] 甲\n- [ ] 乙\n\n下'],
  ['## ', '## 甲\n\n## 乙\n\n下'],
  ['> ', '> 甲\n>\n> > 乙\n>\n> 下'],
])('makes a block of each line before which %j is typed', (signs, expected) => {
  const { editor, handle } = renderEditor('甲\n乙\n下');
  for (const word of ['甲', '乙']) {
    // Looked up afresh for each word, since the signs typed before the first one have already
    // changed the positions behind it.
    editor.state.doc.descendants(({ text }, position) => {
      if (text === word) editor.commands.setTextSelection(position);
    });
    typeInto(editor, signs);
  }
  expect(handle.getMarkdown()).toBe(expected);
});
