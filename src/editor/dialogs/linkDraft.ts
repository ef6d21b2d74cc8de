import { type Editor, getMarkRange, getMarkType } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { followRange, type Range } from '../../richtext/editor/followSelection';
import { isAtLink, linkAddress } from '../../richtext/menus/linkCommands';

/** A link while it stands in its dialog. */
export interface LinkDraft extends Range {
  /** The text in which its place is counted. Another may come from elsewhere meanwhile. */
  readonly doc: Node;
  readonly text: string;
  readonly originalText: string;
  readonly url: string;
}

/** The selection, or the whole link in which the caret stands. */
export function readLinkDraft(editor: Editor): LinkDraft {
  const { selection, doc, schema } = editor.state;
  const isInLink = selection.empty && isAtLink(editor);
  const { from, to } = (isInLink && getMarkRange(selection.$from, getMarkType('link', schema))) || selection;
  const text = doc.textBetween(from, to, ' ');
  // A selected picture stays, and the link comes behind it.
  return { doc, from: text ? from : to, to, text, originalText: text, url: linkAddress(editor) };
}

/** A text that wasn't changed keeps its formats. What is typed next is no part of the link. */
export function writeLink(editor: Editor, draft: LinkDraft, href: string): void {
  const { text, originalText, url } = draft;
  const place = followRange(draft.doc, draft, editor.state.doc);
  // What others have written in its place isn't written over.
  const from = place.isSame || text === originalText ? place.from : place.to;
  const { to } = place;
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
