import { Fragment, type Mark, type Node, Slice } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { leaveSelectedLine } from '../blocks/leaveLineBelow';
import { leaveInserted } from '../editor/leaveInserted';
import { currentMarks, isInCode } from '../extensions/isInCode';
import { buildPastedBlocks } from './buildPastedBlocks';
import { detectPastedLink, type PastedLink } from './detectPastedLink';
import { insertLines } from './insertLines';
import { normalizeLineEndings } from './pasteParser';

/** Puts text in the place of the selection. Unless it is to be `plain`, links and formulas in it become such. */
export function insertPastedText(view: EditorView, pasted: string, { plain = false } = {}): boolean {
  if (!pasted) return false;
  const { state } = view;
  const { tr, schema } = state;
  const text = normalizeLineEndings(pasted);
  const marks = currentMarks(state);
  const link = detectPastedLink(text);
  const isLiteral = plain || isInCode(state);
  if (tr.selection.$from.parent.type.spec.code) {
    leaveSelectedLine(tr);
    tr.insertText(text);
  } else if (link && !isLiteral) insertLink(tr, link, marks);
  else {
    // The words of a paragraph go on in one, but no others take them in.
    const isInText = tr.selection.$from.parent.type.name === 'paragraph';
    const blocks = buildPastedBlocks(schema, text, marks, isLiteral);
    insertLines(tr, openSlice(blocks), { start: isInText, end: isInText });
  }
  dispatchPaste(view, tr);
  return true;
}

/** The editor's own linking keeps off what was pasted. */
export function dispatchPaste(view: EditorView, tr: Transaction): void {
  leaveInserted(tr);
  view.dispatch(tr.setMeta('preventAutolink', true).scrollIntoView());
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
