import { expect, it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { duplicateBlocks } from '../blocks/chosenBlocks';
import { renderEditor } from '../editor/renderEditor';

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

  const cut = editor.state.doc.slice(block.from, block.to);
  editor.view.dispatch(editor.state.tr.delete(block.from, block.to).setMeta('uiEvent', 'cut'));
  editor.view.dispatch(editor.state.tr.insert(editor.state.doc.content.size, cut.content));
  await handle.flushUploads();
  expect(files()).toEqual(['attachments/b', 'attachments/a']);
  expect(core.asked('attachments:copy')).toEqual([[ORIGINAL]]);
});
