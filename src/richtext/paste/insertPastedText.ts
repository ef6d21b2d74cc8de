import { Fragment, type Mark, type Node, Slice } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { leaveInserted } from '../editor/leaveInserted';
import { currentMarks, isInCode } from '../extensions/isInCode';
import { buildPastedBlocks } from './buildPastedBlocks';
import { detectPastedLink, type PastedLink } from './detectPastedLink';
import { normalizeLineEndings } from './pasteParser';

/** Puts text in the place of the selection. Unless it is to be `plain`, links and formulas in it become such. */
export function insertPastedText(view: EditorView, pasted: string, { plain = false } = {}): boolean {
  if (!pasted) return false;
  const { state } = view;
  const { tr, schema } = state;
  const text = normalizeLineEndings(pasted);
  const marks = currentMarks(state);
  const link = detectPastedLink(text);
  if (plain || isInCode(state)) insertLiterally(tr, text, marks);
  else if (link) insertLink(tr, link, marks);
  else tr.replaceSelection(openSlice(buildPastedBlocks(schema, text, marks)));
  dispatchPaste(view, tr);
  return true;
}

/** The editor's own linking keeps off what was pasted. */
export function dispatchPaste(view: EditorView, tr: Transaction): void {
  leaveInserted(tr);
  view.dispatch(tr.setMeta('preventAutolink', true).scrollIntoView());
}

function insertLiterally(tr: Transaction, text: string, marks: readonly Mark[]): void {
  if (tr.selection.$from.parent.type.spec.code) {
    tr.insertText(text);
    return;
  }
  const { schema } = tr.doc.type;
  const content = (text.match(/\n|[^\n]+/g) ?? []).map((piece) =>
    piece === '\n' ? schema.node('hardBreak') : schema.text(piece, marks),
  );
  tr.replaceSelection(openSlice([schema.node('paragraph', null, content)]));
}

/** Whether a pasted address becomes the link of the selected words, and doesn't replace them. */
export function isOnWords({ empty, $from, $to }: Selection): boolean {
  return !empty && $from.sameParent($to) && $from.parent.inlineContent;
}

function insertLink(tr: Transaction, { href, label, isCertain }: PastedLink, marks: readonly Mark[]): void {
  const { schema } = tr.doc.type;
  const link = schema.mark('link', { href });
  const { from, to } = tr.selection;
  if (isCertain && isOnWords(tr.selection)) {
    tr.addMark(from, to, link).setSelection(TextSelection.create(tr.doc, to));
  } else tr.replaceSelectionWith(schema.text(label, link.addToSet(marks)), false);
  tr.removeStoredMark(link.type);
}

/** A paragraph at either end joins the text at the caret. */
export function openSlice(blocks: readonly Node[]): Slice {
  const openness = (node: Node | undefined) => (node?.isTextblock ? 1 : 0);
  return new Slice(Fragment.fromArray(blocks), openness(blocks[0]), openness(blocks.at(-1)));
}
