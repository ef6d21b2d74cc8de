/*
 * Types or toggles in a rendered editor and compares the Markdown that comes out. The caret is
 * first put at the end of the text, since the input rules look at what stands before it.
 */
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';
import { typeInto } from '../schema/testTyping';

// In the first row "2. " and "3、" match the number their item already has and vanish. The fourth
// item is no 5, so that sign stays as text and is escaped.
it.each([
  ['1. 甲', '\n2. 乙\n3、丙\n5. 丁', '1. 甲\n2. 乙\n3. 丙\n4. 5\\. 丁'],
  ['- 甲', '\n- 乙\n2. 丙', '- 甲\n- 乙\n- 2\\. 丙'],
  ['- [ ] 甲', '\n- [x] 乙\n[ ] 丙', '- [ ] 甲\n- [x] 乙\n- [ ] 丙'],
])('gives no item of %j its sign twice', (content, typed, expected) => {
  const { editor, handle } = renderEditor(content);
  editor.commands.setTextSelection(editor.state.doc.content.size);
  typeInto(editor, typed);
  expect(handle.getMarkdown()).toBe(expected);
});

it('leaves a number that is meant as such after an undo', () => {
  const { editor, handle } = renderEditor('1. 甲');
  editor.commands.setTextSelection(editor.state.doc.content.size);
  typeInto(editor, '\n2. ');
  // Brings back the "2. " that the rule had just taken, so the item holds it as text.
  editor.commands.undoInputRule();
  typeInto(editor, '号');
  expect(handle.getMarkdown()).toBe('1. 甲\n2. 2\\. 号');
});

it.each([
  ['☐ 甲\n\n☑ 乙\n\n\\[x] 丙', '- [ ] 甲\n- [x] 乙\n- [x] 丙'],
  ['- □ 甲\n- ✅ **乙**\n- 丙', '- [ ] 甲\n- [x] **乙**\n- [ ] 丙'],
  ['- [ ] ✅ 甲\n\n☑ 乙', '- [ ] ✅ 甲\n- [x] 乙'],
])('takes the boxes in %j for those of its new tasks', (content, expected) => {
  const { editor, handle } = renderEditor(content);
  editor.chain().selectAll().toggleTaskList().run();
  expect(handle.getMarkdown()).toBe(expected);
});
