import { type CommandProps, commands, Extension } from '@tiptap/core';
import { selectNodeBackward, selectNodeForward } from '@tiptap/pm/commands';
import { GapCursor } from '@tiptap/pm/gapcursor';
import { Fragment, type Node } from '@tiptap/pm/model';
import { NodeSelection, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { Mapping } from '@tiptap/pm/transform';
import { leaveLineBelow } from '../blocks/leaveLineBelow';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';
import { isInCell } from '../schema/cells';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    carets: {
      leaveSelectedBlock: () => ReturnType;
      /** What is inserted next leaves the selected words alone. */
      goBehindSelection: () => ReturnType;
      /** Cells keep nothing but words: a table or a divider comes behind the whole table. */
      leaveTable: () => ReturnType;
    };
  }
}

/** Never a selected picture, which the first tool would replace. */
export function caretNear(doc: Node, position: number): Selection {
  const $at = doc.resolve(Math.min(position, doc.content.size));
  return Selection.findFrom($at, 1, true) ?? Selection.findFrom($at, -1, true) ?? new GapCursor($at);
}

/** Behind a picture, a table, a quote or code the caret stands in the gap, where the first key makes a paragraph. */
export function caretAtEnd(doc: Node): Selection {
  const last = Selection.atEnd(doc);
  const isInText = last instanceof TextSelection && !last.$head.parent.type.spec.code;
  const { isolating, createGapCursor } = doc.lastChild?.type.spec ?? {};
  return isInText && !isolating && !createGapCursor ? last : new GapCursor(doc.resolve(doc.content.size));
}

/**
 * The next key would replace a picture or formula that stays selected after it was inserted. One writes on behind it in the
 * rest of the line that it has parted, or in a line of its own, and not in a text that stood there before the `change`.
 */
export function leaveSelectedBlock(tr: Transaction, change: Mapping = tr.mapping): void {
  if (!(tr.selection instanceof NodeSelection)) return;
  const { pos, nodeAfter } = tr.selection.$to;
  if (tr.selection.node.isInline) {
    tr.setSelection(TextSelection.create(tr.doc, pos));
    return;
  }
  const isLineFree =
    nodeAfter && (isEmptyParagraph(nodeAfter) || (nodeAfter.isTextblock && isNewBlock(change, pos)));
  if (!isLineFree) tr.insert(pos, tr.doc.type.schema.node('paragraph'));
  tr.setSelection(TextSelection.near(tr.doc.resolve(pos)));
}

/** Whether the change has made the block that begins here, or has made it out of another. */
export function isNewBlock(change: Mapping, position: number): boolean {
  return change.invert().mapResult(position).deletedAfter;
}

/**
 * A block that they can't join is selected by the keys for deleting, and the next key would take away all of it. A table, a
 * quote or code is entered instead.
 */
function enterSelected(select: typeof selectNodeBackward, side: 1 | -1) {
  return ({ state, tr, dispatch }: CommandProps): boolean => {
    if (!select(state, dispatch)) return false;
    const { selection } = tr;
    if (dispatch && selection instanceof NodeSelection && !selection.node.isAtom) {
      tr.setSelection(Selection.near(side < 0 ? selection.$to : selection.$from, side));
    }
    return true;
  };
}

/** Joined with a line of text, all of the code would become text, or the line code. The caret goes there instead. */
function isBesideCode({ $from }: Selection, side: 1 | -1): boolean {
  const own = $from.parent;
  if (!own.isTextblock) return false;
  const $edge = $from.doc.resolve(side < 0 ? $from.before() : $from.after());
  const next = Selection.findFrom($edge, side)?.$from.parent;
  const isOneCode = next?.isTextblock && Boolean(next.type.spec.code) !== Boolean(own.type.spec.code);
  return Boolean(isOneCode && own.content.size > 0 && next?.content.size);
}

/** The words of an item come up from below, and what belongs to them takes its place. Around that, an empty one would stay. */
function joinFullItem({ tr, dispatch }: CommandProps): boolean {
  const { $from, empty } = tr.selection;
  const isAtEnd = empty && $from.parentOffset > 0 && $from.parentOffset === $from.parent.content.size;
  const next =
    isAtEnd && !isInCell($from) ? Selection.findFrom(tr.doc.resolve($from.after()), 1)?.$from : undefined;
  if (!next || next.depth < 3 || $from.sharedDepth(next.pos) > next.depth - 3) return false;
  const [list, item] = [next.node(-2), next.node(-1)];
  if (!item.type.name.endsWith('Item') || item.childCount === 1) return false;
  if (!dispatch) return true;
  const below = item.content.cut(next.parent.nodeSize);
  const others = list.content.cut(item.nodeSize);
  const isOneList = below.childCount === 1 && below.firstChild?.type === list.type;
  const blocks = isOneList
    ? Fragment.from(list.copy(below.child(0).content.append(others)))
    : below.append(Fragment.from(others.size > 0 ? list.copy(others) : null));
  tr.replaceWith(next.before(-2), next.after(-2), blocks).insert($from.pos, next.parent.content);
  tr.setSelection(TextSelection.create(tr.doc, $from.pos)).scrollIntoView();
  return true;
}

export function goBehindSelection(tr: Transaction): void {
  leaveLineBelow(tr);
  const { empty, $to } = tr.selection;
  if (!empty) tr.setSelection($to.parent.inlineContent ? new TextSelection($to) : new GapCursor($to));
}

function leaveTable(tr: Transaction): void {
  const { $to } = tr.selection;
  for (let depth = 1; depth <= $to.depth; depth++) {
    if ($to.node(depth).type.name !== 'table') continue;
    tr.setSelection(new GapCursor(tr.doc.resolve($to.after(depth))));
    return;
  }
}

/** The toolbar, which must not load the editor's libraries, has them as commands. */
export const caretCommands = Extension.create({
  name: 'caretCommands',
  addCommands: () => ({
    leaveSelectedBlock:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) leaveSelectedBlock(tr);
        return true;
      },
    goBehindSelection:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) goBehindSelection(tr);
        return true;
      },
    leaveTable:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) leaveTable(tr);
        return true;
      },
    /** Who has looked at a picture and inserts something wants to keep it. */
    insertContent: (value, options) => (props) => {
      const { tr, dispatch } = props;
      if (dispatch && tr.selection instanceof NodeSelection && tr.selection.node.isBlock)
        goBehindSelection(tr);
      return commands.insertContent(value, options)(props);
    },
    joinTextblockBackward: () => (props) =>
      !isBesideCode(props.tr.selection, -1) && commands.joinTextblockBackward()(props),
    joinBackward: () => (props) => !isBesideCode(props.tr.selection, -1) && commands.joinBackward()(props),
    /** What stands below comes up with the first press, also out of a list or quote, and into one. */
    joinForward: () => (props) => {
      const { selection } = props.tr;
      if (isBesideCode(selection, 1)) return false;
      const hasWords = selection.$from.parent.content.size > 0;
      return (
        joinFullItem(props) ||
        (hasWords && commands.joinTextblockForward()(props)) ||
        commands.joinForward()(props)
      );
    },
    selectNodeBackward: () => enterSelected(selectNodeBackward, -1),
    selectNodeForward: () => enterSelected(selectNodeForward, 1),
  }),
});
