import { type Attrs, Fragment, type Node, Slice } from '@tiptap/pm/model';
import { type EditorState, Plugin, type Transaction } from '@tiptap/pm/state';
import { Mapping, ReplaceAroundStep, ReplaceStep } from '@tiptap/pm/transform';
import { isTodoDone } from '../bridge/isTodoDone';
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
      const own = transactions.filter((tr) => tr.docChanged && !isFromElsewhere(tr));
      if (own.length === 0) return null;
      const lines = [...findEmptied(own, state), ...findCopies(own, transactions, before, state)];
      const { tr } = state;
      for (const position of lines) {
        const item = tr.doc.nodeAt(position);
        if (item) tr.setNodeMarkup(position, null, withoutTodo(item));
      }
      return lines.length > 0 ? tr : null;
    },
  });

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

/** The box has shown the todo's state, which may have changed since the note was written. */
function withoutTodo(item: Node): Attrs {
  const isDone = isTodoDone(textAttribute(item, 'todoRef'));
  return { ...item.attrs, todoRef: null, checked: isDone ?? item.attrs.checked };
}

/** A step of the history, a text that was loaded, and a todo that was chosen for this very place. */
function isFromElsewhere(tr: Transaction): boolean {
  return ['history$', 'preventUpdate', 'insertedAtPlace'].some((name) => tr.getMeta(name));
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
