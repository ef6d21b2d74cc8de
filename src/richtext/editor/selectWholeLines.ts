import { Plugin, Selection, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { hiddenLength } from '../extensions/calloutDecoration';
import { beginsLine } from '../paste/cutEnds';
import { isInCell } from '../schema/cells';
import { isInTask } from '../schema/taskItem';

/**
 * Who selects whole lines by Shift+Down means no letters of the next one. From within an item or code, the browser would take some of
 * a line below that begins further left.
 */
export function selectWholeLines(): Plugin {
  return new Plugin({
    props: {
      handleKeyDown: (view, { key, shiftKey, ctrlKey, metaKey, altKey }) =>
        shiftKey &&
        !ctrlKey &&
        !metaKey &&
        !altKey &&
        ((key === 'ArrowDown' && goToNextLine(view)) || (key === 'ArrowUp' && leaveLastTask(view))),
    },
  });
}

function goToNextLine(view: EditorView): boolean {
  const { doc, selection, tr } = view.state;
  const { $anchor, $head, anchor, head } = selection;
  // Who began within a line selects up to that column.
  if (!(selection instanceof TextSelection) || head < anchor || !beginsLine($anchor)) return false;
  const below = Selection.findFrom(doc.resolve($head.after()), 1);
  // The browser selects nothing of the last task of a note. Of any other line it does, and goes back up by its column.
  const isLastTask = !below && isInTask($head);
  const next = isLastTask ? TextSelection.create(doc, $head.end()) : below;
  // Pictures and cells are selected in ways of their own.
  const isLine = next instanceof TextSelection && !isInCell(next.$head) && !isInCell($head);
  const leftOf = (position: number) => view.coordsAtPos(position).left;
  // Of a long line it can be the last row.
  const isAtStart = () => Math.abs(leftOf(head) - leftOf($head.start() + hiddenLength($head))) < 1;
  // To any other line it goes by itself, and keeps the column by which Shift+Up leads back.
  const isFurtherLeft = () => leftOf(next?.head ?? head) < leftOf(head) - 1;
  if (!isLine || !view.endOfTextblock('down') || !isAtStart() || !(isLastTask || isFurtherLeft()))
    return false;
  view.dispatch(tr.setSelection(TextSelection.between($anchor, next.$head)).scrollIntoView());
  return true;
}

/** The way back from the end of the last task, to which the browser has no column. */
function leaveLastTask(view: EditorView): boolean {
  const { doc, selection, tr } = view.state;
  const { $anchor, $head, anchor, head } = selection;
  const isAtEnd = head > anchor && head === Selection.atEnd(doc).head;
  if (!isAtEnd || !isInTask($head) || !beginsLine($anchor)) return false;
  const start = $head.start();
  // An empty one is left by itself, and so is each row of a long one.
  if (head === start || view.coordsAtPos(start).bottom <= view.coordsAtPos(head).top) return false;
  view.dispatch(tr.setSelection(TextSelection.create(doc, anchor, start)).scrollIntoView());
  return true;
}
