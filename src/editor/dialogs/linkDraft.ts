import { type Editor, getMarkRange, getMarkType } from '@tiptap/core';
import { isAtLink, linkAddress } from '../../richtext/menus/linkCommands';

/** A link while it stands in its dialog. */
export interface LinkDraft {
  readonly text: string;
  readonly originalText: string;
  readonly url: string;
}

export function readLinkDraft(editor: Editor): LinkDraft {
  const { from, to } = findPlace(editor);
  const text = editor.state.doc.textBetween(from, to, ' ');
  return { text, originalText: text, url: linkAddress(editor) };
}

/** A text that wasn't changed keeps its formats. What is typed next is no part of the link. */
export function writeLink(editor: Editor, { text, originalText, url }: LinkDraft, href: string): void {
  const { from, to } = findPlace(editor);
  const chain = editor.chain().focus().setTextSelection({ from, to });
  if (from < to && text === originalText) chain.setMark('link', { href }).setTextSelection(to);
  else
    chain.insertContent({
      type: 'text',
      text: text || url.trim(),
      marks: [{ type: 'link', attrs: { href } }],
    });
  chain
    .setMeta('preventAutolink', true)
    .command(({ tr }) => {
      tr.removeStoredMark(getMarkType('link', editor.schema));
      return true;
    })
    .run();
}

/** The selection, which follows a text that comes from elsewhere meanwhile, or the whole link in which the caret stands. */
function findPlace(editor: Editor): Readonly<Record<'from' | 'to', number>> {
  const { selection, doc, schema } = editor.state;
  const isInLink = selection.empty && isAtLink(editor);
  const { from, to } = (isInLink && getMarkRange(selection.$from, getMarkType('link', schema))) || selection;
  // A selected picture stays, and the link comes behind it.
  return { from: doc.textBetween(from, to, ' ') ? from : to, to };
}
