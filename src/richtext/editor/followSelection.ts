import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { type EditorState, Selection, TextSelection } from '@tiptap/pm/state';
import { followPosition } from '../../editor/source/followPosition';
import { clamp } from '../../utils/clamp';
import { caretNear } from './carets';

export type Range = Readonly<Record<'from' | 'to', number>>;

/** What is selected in one document, in another one that has come in its place. Words that others have changed are no longer selected. */
export function followSelection({ doc, selection }: EditorState, present: Node): Selection {
  if (present.eq(doc)) return Selection.fromJSON(present, selection.toJSON());
  const { from, to, isSame } = followRange(doc, selection, present);
  const [$from, $to] = [present.resolve(from), present.resolve(to)];
  if (selection instanceof GapCursor && !$from.parent.inlineContent) return new GapCursor($from);
  if (!(selection instanceof TextSelection) || selection.empty || !isSame) return caretNear(present, from);
  return selection.anchor < selection.head
    ? TextSelection.between($from, $to)
    : TextSelection.between($to, $from);
}

/** A part of one document, in another one that has come in its place. */
export function followRange(doc: Node, { from, to }: Range, present: Node): Range & { isSame: boolean } {
  if (present.eq(doc)) return { from, to, isSame: true };
  const [before, after] = [writeFlat(doc), writeFlat(present)];
  const part = before.slice(from, to);
  const [start, end] = [followPosition(from, before, after), followPosition(to, before, after)];
  // What has come in right before it, such as a line above, may count as its beginning.
  const found = [start, Math.max(0, end - part.length)].find((place) => after.startsWith(part, place));
  if (found !== undefined) return { from: found, to: found + part.length, isSame: true };
  // Lines that others have written behind it are no part of it.
  const $start = present.resolve(start);
  const endOfLine = $start.parent.inlineContent ? $start.end() : start;
  return { from: start, to: clamp(end, start, endOfLine), isSame: false };
}

/** With one character for each position of the document. */
function writeFlat(doc: Node): string {
  const write = (node: Node): string => {
    if (node.isText) return node.text ?? '';
    return node.isLeaf ? '\uFFFC' : `\u0002${node.children.map(write).join('')}\u0003`;
  };
  return doc.children.map(write).join('');
}
