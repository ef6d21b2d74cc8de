import { type Attrs, Fragment, type Node, Slice } from '@tiptap/pm/model';
import { type EditorState, Plugin, type Transaction } from '@tiptap/pm/state';
import { Mapping, ReplaceAroundStep, ReplaceStep } from '@tiptap/pm/transform';
import { followTodoLines, hasLineAgain } from '../../store/todos/cutTodos';
import { isTodoDone } from '../bridge/isTodoDone';
import { MAY_FOLLOW_UNDO } from '../extensions/exactSteps';
import { textAttribute } from '../schema/attributes';
import { findLinkedItems } from './linkedItems';

let whatMoves: 'selection' | 'anything' | undefined;

/** For the moment in which the selection goes to the clipboard: it is about to leave the text. */
export function cutsSelection(): void {
  startMove('selection');
}

/** A todo has one line. What is copied becomes a plain task, and what is cut or dragged away keeps its link. */
export const oneLinePerTodo = () =>
  new Plugin({
    props: {
      handleDOMEvents: { cut: cutsSelection, dragstart: () => startMove('anything') },
      transformCopied: (slice, { state }) => {
        if (whatMoves === 'anything') return slice;
        const after = whatMoves ? state.tr.deleteSelection().doc : state.doc;
        const staying = new Set(
          findLinkedItems(after).flatMap(({ reference, text }) => (text ? reference : [])),
        );
        return new Slice(unlink(slice.content, staying), slice.openStart, slice.openEnd);
      },
    },
    appendTransaction: (transactions, before, state) => {
      const edits = transactions.filter((tr) => tr.docChanged && !isFromElsewhere(tr));
      if (edits.length === 0) return null;
      const own = edits.filter((tr) => !tr.getMeta('history$'));
      const lines = new Set([
        ...findEmptied(own, state),
        ...findCopies(own, transactions, before, state),
        ...findSecondLines(edits, before, state),
      ]);
      const { tr } = state;
      for (const position of lines) {
        const item = tr.doc.nodeAt(position);
        if (item) tr.setNodeMarkup(position, null, withoutTodo(item));
      }
      return lines.size > 0 ? tr.setMeta(MAY_FOLLOW_UNDO, true) : null;
    },
  });

/** A cut line can be pasted more than once, and come back by an undo. Only one of them keeps the todo. */
export function followCutLines(edit: Transaction, { doc }: EditorState): void {
  if (!edit.docChanged || edit.getMeta('preventUpdate')) return;
  // A single letter. Looking through a long text for each would hold up who types.
  if (Math.abs(doc.content.size - edit.before.content.size) === 1) return;
  followTodoLines(listTodos(edit.before), listTodos(doc), edit.getMeta('uiEvent') === 'cut');
}

/** The browser tells of the event first, and only then the editor writes the clipboard. */
function startMove(what: typeof whatMoves): void {
  whatMoves = what;
  queueMicrotask(() => {
    whatMoves = undefined;
  });
}

function unlink(content: Fragment, references: ReadonlySet<string>): Fragment {
  return Fragment.fromArray(
    content.content.map((node) => {
      if (node.isTextblock || node.isLeaf) return node;
      const isCopy = node.attrs.todoRef && references.has(textAttribute(node, 'todoRef'));
      return node.type.create(
        isCopy ? withoutTodo(node) : node.attrs,
        unlink(node.content, references),
        node.marks,
      );
    }),
  );
}

function withoutTodo(item: Node): Attrs {
  const isDone = item.attrs.checked ?? isTodoDone(textAttribute(item, 'todoRef')) ?? false;
  return { ...item.attrs, todoRef: null, checked: isDone };
}

/** A text that was loaded, and a todo that was chosen for this very place. */
function isFromElsewhere(tr: Transaction): boolean {
  return ['preventUpdate', 'insertedAtPlace'].some((name) => tr.getMeta(name));
}

/** Of a line whose words were cut, the box may stay behind. */
function findEmptied(own: readonly Transaction[], { doc }: EditorState): number[] {
  if (!own.some((tr) => tr.getMeta('uiEvent') === 'cut')) return [];
  return findLinkedItems(doc).flatMap(({ text, position }) => (text === '' ? position : []));
}

function findCopies(
  own: readonly Transaction[],
  all: readonly Transaction[],
  before: EditorState,
  { doc }: EditorState,
): number[] {
  const added = new Set(own.flatMap(findAddedReferences));
  if (added.size === 0) return [];
  const mapping = new Mapping(all.flatMap((tr) => tr.mapping.maps));
  const originals = new Map(
    findLinkedItems(before.doc).map(({ reference, position }) => [reference, mapping.map(position)]),
  );
  const lines = findLinkedItems(doc).filter(({ reference }) => added.has(reference));
  return lines.flatMap(({ reference, position }) => {
    const alike = lines.filter((line) => line.reference === reference);
    const original = alike.find((line) => line.position === originals.get(reference)) ?? alike[0];
    return position === original?.position ? [] : position;
  });
}

/** Of todos that have got a line in another text since theirs was cut. */
function findSecondLines(edits: readonly Transaction[], before: EditorState, { doc }: EditorState): number[] {
  const added = new Set(edits.flatMap(findAddedReferences));
  if (added.size === 0) return [];
  const present = new Set(listTodos(before.doc));
  return findLinkedItems(doc).flatMap(({ reference, position }) =>
    added.has(reference) && !present.has(reference) && hasLineAgain(reference) ? position : [],
  );
}

const listTodos = (doc: Node) => findLinkedItems(doc).map(({ reference }) => reference);

function findAddedReferences({ steps }: Transaction): string[] {
  return steps.flatMap((step) => {
    const references: string[] = [];
    const collect = (node: Node) => {
      if (node.attrs.todoRef) references.push(textAttribute(node, 'todoRef'));
      return !node.isTextblock;
    };
    if (step instanceof ReplaceStep || step instanceof ReplaceAroundStep)
      step.slice.content.descendants(collect);
    return references;
  });
}
