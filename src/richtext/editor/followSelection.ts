import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { type EditorState, Selection, TextSelection } from '@tiptap/pm/state';
import { followPosition } from '../../editor/source/followPosition';
import { caretNear } from './carets';

/** What is selected in one document, in another one that has come in its place. Words that others have changed are no longer selected. */
export function followSelection({ doc, selection }: EditorState, present: Node): Selection {
  if (present.eq(doc)) return Selection.fromJSON(present, selection.toJSON());
  const [before, after] = [writeFlat(doc), writeFlat(present)];
  const follow = (position: number) => followPosition(position, before, after);
  const { from, to, anchor, head, empty } = selection;
  const $from = present.resolve(follow(from));
  if (selection instanceof GapCursor && !$from.parent.inlineContent) return new GapCursor($from);
  const isSame = before.slice(from, to) === after.slice($from.pos, follow(to));
  return selection instanceof TextSelection && !empty && isSame
    ? TextSelection.between(present.resolve(follow(anchor)), present.resolve(follow(head)))
    : caretNear(present, $from.pos);
}

/** With one character for each position of the document. */
function writeFlat(doc: Node): string {
  const write = (node: Node): string => {
    if (node.isText) return node.text ?? '';
    return node.isLeaf ? '\uFFFC' : `\u0002${node.children.map(write).join('')}\u0003`;
  };
  return doc.children.map(write).join('');
}
