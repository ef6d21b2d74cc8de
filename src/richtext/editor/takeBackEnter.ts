import { type EditorState, Plugin, type Selection, TextSelection } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';

/**
 * Backspace right after Enter brings back what stood there, also the levels of the items below. Only an empty line at the end of
 * a list or quote leaves it.
 */
export function takeBackEnter(): Plugin {
  let isEntering = false;
  let entered: { readonly before: EditorState; readonly after: EditorState } | undefined;
  return new Plugin({
    props: {
      handleKeyDown: (view, { key }) => {
        const { doc, selection, tr } = view.state;
        const isJustEntered = entered?.after.doc === doc && entered.after.selection.eq(selection);
        isEntering = key === 'Enter' && selection.empty;
        if (key !== 'Backspace' || !entered || !isJustEntered || isLastEmpty(selection)) return false;
        const { before } = entered;
        // In a menu Enter chooses something.
        if (before.doc.textContent !== doc.textContent) return false;
        const from = before.doc.content.findDiffStart(doc.content) ?? 0;
        const ends = before.doc.content.findDiffEnd(doc.content) ?? { a: from, b: from };
        const overlap = Math.max(0, from - Math.min(ends.a, ends.b));
        tr.step(new ReplaceStep(from, ends.b + overlap, before.doc.slice(from, ends.a + overlap)));
        view.dispatch(tr.setSelection(TextSelection.create(tr.doc, before.selection.from)).scrollIntoView());
        return true;
      },
    },
    view: () => ({
      update: ({ state }, before) => {
        if (state.doc === before.doc) return;
        entered = isEntering ? { before, after: state } : undefined;
        isEntering = false;
      },
    }),
  });
}

function isLastEmpty({ $from }: Selection): boolean {
  const isLast = (depth: number) => $from.indexAfter(depth) === $from.node(depth).childCount;
  return (
    $from.parent.content.size === 0 && $from.depth > 1 && isLast($from.depth - 1) && isLast($from.depth - 2)
  );
}
