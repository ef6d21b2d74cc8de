/*
 * Checks when a document in a note gets a file of its own and when it keeps the one it has. Blocks
 * are duplicated, cut, pasted and brought back by undo through transactions, and the fake core
 * answers each request for a copy with a prepared name. The tests await flushUploads before they
 * compare, because the new name reaches the text only after the copy is answered.
 */
import type { JSONContent } from '@tiptap/core';
import { expect, it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { duplicateBlocks } from '../blocks/chosenBlocks';
import { renderEditor } from '../editor/renderEditor';

/**
 * The names differ in their first letter, which is all that the patterns in these tests read.
 */
const ORIGINAL = `attachments/${'a'.repeat(40)}.docx`;
const COPY = `attachments/${'b'.repeat(40)}.docx`;

it('gives a copied document a file of its own, and leaves its file to one that is cut', async () => {
  const core = startFakeCore({ 'attachments:copy': () => ({ success: true, data: COPY }) });
  const { editor, handle } = renderEditor(`![周报](${ORIGINAL})\n\n完`);
  const files = () => handle.getMarkdown().match(/attachments\/\w/g);
  const [first] = editor.state.doc.content.content;
  const block = { from: 0, to: first?.nodeSize ?? 0 };
  duplicateBlocks(editor, [block]);
  await handle.flushUploads();
  expect(files()).toEqual(['attachments/a', 'attachments/b']);

  // Taken before the deletion, so that the same content can be put back at the end.
  const cut = editor.state.doc.slice(block.from, block.to);
  // This mark is how the extension tells a cut from a plain deletion.
  editor.view.dispatch(editor.state.tr.delete(block.from, block.to).setMeta('uiEvent', 'cut'));
  editor.view.dispatch(editor.state.tr.insert(editor.state.doc.content.size, cut.content));
  await handle.flushUploads();
  expect(files()).toEqual(['attachments/b', 'attachments/a']);
  // Asked once, for the duplicate; cutting and putting back asked for nothing.
  expect(core.asked('attachments:copy')).toEqual([[ORIGINAL]]);
});

it('gives the copy of a copy and what is cut from another note, but comes back there, files of their own', async () => {
  const names = ['b', 'c', 'd'].map((letter) => `attachments/${letter.repeat(40)}.docx`);
  // Hands out b, c and d in the order in which copies are asked for.
  startFakeCore({ 'attachments:copy': () => ({ success: true, data: names.shift() ?? '' }) });
  const notes = [`![周报](${ORIGINAL})\n\n完`, '第二周', '第三周'].map((text) => renderEditor(text));
  const [one, two, three] = notes as [(typeof notes)[0], (typeof notes)[0], (typeof notes)[0]];
  const files = () =>
    notes.map(({ handle }) =>
      handle
        .getMarkdown()
        .match(/attachments\/\w/g)
        ?.join(),
    );
  // As JSON, because a node belongs to the schema of its own editor and has to be built anew for
  // another.
  const firstOf = ({ editor }: typeof one): JSONContent => editor.state.doc.firstChild?.toJSON();
  const paste = async ({ editor, handle }: typeof one, block: JSONContent) => {
    editor.view.dispatch(editor.state.tr.insert(0, editor.schema.nodeFromJSON(block)));
    await handle.flushUploads();
  };
  await paste(two, firstOf(one));
  // The second note already names b, so this is a copy of a copy and gets c.
  await paste(three, firstOf(two));
  expect(files()).toEqual(['attachments/a', 'attachments/b', 'attachments/c']);

  const cut = firstOf(one);
  one.editor.view.dispatch(
    one.editor.state.tr.delete(0, one.editor.state.doc.firstChild?.nodeSize ?? 0).setMeta('uiEvent', 'cut'),
  );
  await paste(two, cut);
  // Brings a back into the first note while the second one holds it by now, so the first note gets
  // d.
  one.editor.commands.undo();
  await one.handle.flushUploads();
  expect(files()).toEqual(['attachments/d', 'attachments/a,attachments/b', 'attachments/c']);
});

it('gives the links to a document one file of their own, and leaves it to them where somebody writes in them', async () => {
  const core = startFakeCore({ 'attachments:copy': () => ({ success: true, data: COPY }) });
  // The bold part splits the first link into three text nodes, which still count as one link.
  const { editor, handle } = renderEditor(`见[合**同**书](${ORIGINAL})和[它](${ORIGINAL})。`);
  duplicateBlocks(editor, [{ from: 0, to: editor.state.doc.firstChild?.nodeSize ?? 0 }]);
  await handle.flushUploads();
  const text = [ORIGINAL, COPY].map((file) => `见[合**同**书](${file})和[它](${file})。`).join('\n\n');
  expect(handle.getMarkdown().trim()).toBe(text);
  // Position 3 lies behind the first character of the link, so the new text is written inside it.
  editor.commands.insertContentAt(3, '约');
  const cut = editor.state.doc.slice(0, editor.state.doc.firstChild?.nodeSize);
  editor.view.dispatch(editor.state.tr.delete(0, cut.size).setMeta('uiEvent', 'cut'));
  editor.view.dispatch(editor.state.tr.insert(0, cut.content));
  await handle.flushUploads();
  // Still the one request of the duplication: writing in a link makes no copy, and neither does
  // moving it.
  expect(core.asked('attachments:copy')).toEqual([[ORIGINAL]]);
});
