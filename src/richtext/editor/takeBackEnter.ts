import { type EditorState, Plugin, Selection } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';

interface Entered {
  readonly before: EditorState;
  readonly after: EditorState;
  /** The Enter right before this one. */
  readonly previous?: Entered | undefined;
}

/**
 * Backspace right after Enter brings back what stood there, also the levels of the items below. Only an empty line at the end of
 * a list or quote leaves it.
 */
export function takeBackEnter(): Plugin {
  let isEntering = false;
  let last: Entered | undefined;
  /** While the last one is taken back. */
  let left: { readonly previous: Entered | undefined } | undefined;
  const isAt = ({ doc, selection }: EditorState) =>
    last?.after.doc === doc && last.after.selection.eq(selection);
  return new Plugin({
    props: {
      handleKeyDown: (view, { key }) => {
        const { doc, selection, tr } = view.state;
        isEntering = key === 'Enter' && selection.empty;
        if (key !== 'Backspace' || !last || !isAt(view.state) || isLastEmpty(selection)) return false;
        const { before, previous } = last;
        // In a menu Enter chooses something.
        if (before.doc.textContent !== doc.textContent) return false;
        const from = before.doc.content.findDiffStart(doc.content) ?? 0;
        const ends = before.doc.content.findDiffEnd(doc.content) ?? { a: from, b: from };
        const overlap = Math.max(0, from - Math.min(ends.a, ends.b));
        tr.step(new ReplaceStep(from, ends.b + overlap, before.doc.slice(from, ends.a + overlap)));
        left = { previous };
        // It can have stood in the gap behind a table.
        view.dispatch(
          tr.setSelection(Selection.fromJSON(tr.doc, before.selection.toJSON())).scrollIntoView(),
        );
        left = undefined;
        return true;
      },
    },
    view: () => ({
      update: ({ state }, before) => {
        if (state.doc === before.doc) return;
        if (left) last = left.previous && { ...left.previous, after: state };
        else
          last = isEntering ? { before, after: state, previous: isAt(before) ? last : undefined } : undefined;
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
