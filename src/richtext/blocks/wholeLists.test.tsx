/*
 * Checks that deleting an empty item, or what stands between two lists, leaves one list, and that
 * undo restores two. The key goes straight to the editor's key handlers, and the character typed
 * afterwards shows where the caret ended up.
 */
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';

/** The keys are pressed at "^", where nothing stands. */
it.each([
  ['- 一\n- ^\n- 三', 'Backspace', '- 一字\n- 三'],
  ['1. 一\n2. ^\n3. 三', 'Backspace', '1. 一字\n2. 三'],
  ['- 甲\n  - ^\n  - 二\n- 乙', 'Backspace', '- 甲字\n  - 二\n- 乙'],
  ['- [ ] 一\n- [x] ^\n- [ ] 三', 'Delete', '- [ ] 一\n- [ ] 字三'],
  ['1. 一\n2. 二\n\n^\n\n1. 三', 'Backspace', '1. 一\n2. 二字\n3. 三'],
  ['- 一\n- ^', 'Backspace', '- 一\n\n字'],
  ['^\n\n- 一\n- 二', 'Delete', '- 字一\n- 二'],
])('leaves one list of %j after %s', (content, key, expected) => {
  const { editor, handle } = renderEditor(content);
  const { view, state } = editor;
  // The mark is there because it makes the spot easy to find; deleting it leaves an empty block
  // with the caret in it.
  state.doc.descendants(({ text }, position) => {
    if (text !== '^') return;
    editor.commands.setTextSelection(position);
    view.dispatch(view.state.tr.delete(position, position + 1));
  });
  const press = new KeyboardEvent('keydown', { key });
  // Backspace in the middle item sends the caret back to the end of the first, hence "一字"; Delete
  // sends it on to the next, hence "字三".
  view.someProp('handleKeyDown', (handle) => handle(view, press));
  view.dispatch(view.state.tr.insertText('字'));
  expect(handle.getMarkdown().trim()).toBe(expected);
});

it('joins two lists when what stood between them is deleted, and parts them again by undo', () => {
  const content = '1. 一\n2. 二\n\n字\n\n1. 三\n\n# 末';
  const { editor, handle } = renderEditor(content);
  // The loop runs over the document from before the deletion, and its positions hold because a
  // single block matches.
  editor.state.doc.forEach((node, from) => {
    if (node.textContent === '字') editor.commands.deleteRange({ from, to: from + node.nodeSize });
  });
  expect(handle.getMarkdown()).toBe('1. 一\n2. 二\n3. 三\n\n# 末');
  // One undo takes back both the deletion and the joining it caused. The joining skips history
  // transactions, otherwise it would join the lists again.
  editor.commands.undo();
  expect(handle.getMarkdown()).toBe(content);
});
