import {
  AllSelection,
  type EditorState,
  Plugin,
  type Selection,
  TextSelection,
  type Transaction,
} from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { leaveLineBelow, leaveSelectedLine } from '../blocks/leaveLineBelow';
import { hiddenLength } from '../extensions/calloutDecoration';
import { beginsLine } from '../paste/cutEnds';

/** What is typed over whole lines takes their place. The next line, at whose start the selection ends, would join it and take its tick. */
export function typeOverLines(): Plugin {
  return new Plugin({
    appendTransaction: leaveLineBelowCut,
    props: {
      // Together with other keys it means something else.
      handleKeyDown: (view, { key, ctrlKey, metaKey, altKey }) =>
        (/^(?:Backspace|Delete)$/.test(key) && deleteLines(view)) ||
        (key === 'Enter' && !ctrlKey && !metaKey && !altKey && emptyLines(view)),
      handleDOMEvents: {
        keydown: (view, { key, ctrlKey, metaKey }) => {
          if (key.length === 1 && !ctrlKey && !metaKey) leaveLine(view);
          if (/^(?:Backspace|Delete)$/.test(key)) leaveBlockBelow(view);
        },
        // Input methods. Left to the browser, a whole list would go, and the words would come into the line below it.
        compositionstart: (view) => {
          const { selection, tr } = view.state;
          if (selection instanceof AllSelection) view.dispatch(tr.deleteSelection());
          else emptyLines(view);
        },
        // What writes without keys.
        beforeinput: (view, event) => {
          if (event.inputType !== 'insertText' || !event.data) return;
          leaveLine(view);
          const { selection, tr } = view.state;
          if (selection.$from.sameParent(selection.$to)) return;
          // The browser would join the lines by itself, and write their looks into the text.
          event.preventDefault();
          view.dispatch(tr.insertText(event.data).scrollIntoView());
        },
      },
    },
  });
}

/**
 * Several lines go before Enter does what it does at their place. Left to it, they would be parted where they no longer are. Whole
 * ones leave an empty line, with which all is done.
 */
function emptyLines({ state, dispatch }: EditorView): boolean {
  const { selection, tr } = state;
  if (!(selection instanceof TextSelection) || selection.$from.sameParent(selection.$to)) return false;
  const areWhole = leaveSelectedLine(tr);
  const { from, to, $to } = tr.selection;
  // Of a whole list its first item stays, as for what is typed. Otherwise the caret would go into the line below.
  const endsLine = $to.parentOffset === $to.parent.content.size;
  dispatch((endsLine ? tr.delete(from, to) : tr.deleteSelection()).scrollIntoView());
  return areWhole || tr.selection.$from.parent.content.size === 0;
}

/** Of a whole list its first item stays, empty. Without it, one would write on in another line. */
function deleteLines({ state, dispatch }: EditorView): boolean {
  const { selection, tr } = state;
  const { $from, $to, from, to, empty } = selection;
  const endsLine = selection instanceof TextSelection && $to.parentOffset === $to.parent.content.size;
  // That would take the title of a todo.
  const isTodo = $from.depth > 1 && Boolean($from.node(-1).attrs.todoRef);
  if (empty || isTodo || !endsLine || tr.deleteSelection().selection.$from.parent.content.size === 0)
    return false;
  dispatch(state.tr.delete(from, to).scrollIntoView());
  return true;
}

/**
 * The block below the last lines of another would come into that when they are cut, and lose its own form, its tick and its todo. They
 * are copied with what parts them from it, and so are whole lines where they are pasted.
 */
function leaveLineBelowCut(causes: readonly Transaction[], { selection }: EditorState, { tr }: EditorState) {
  const isCut = causes.some((cause) => cause.getMeta('uiEvent') === 'cut');
  if (!isCut || !(isBehindBreak(selection) || isTitle(selection))) return null;
  for (const { steps, docs } of causes.toReversed()) {
    const back = steps.map((step, index) => step.invert(docs[index] ?? tr.doc));
    for (const step of back.reverse()) tr.step(step);
  }
  tr.setSelection(TextSelection.create(tr.doc, selection.from, selection.to));
  leaveLineBelow(tr);
  return tr.selection.eq(selection) ? null : tr.deleteSelection();
}

function leaveLine({ state, dispatch }: EditorView): void {
  const { tr } = state;
  if (leaveSelectedLine(tr)) dispatch(tr);
}

/** With the last lines of a block goes the break above them. With the one below, the next block would come in. */
function leaveBlockBelow({ state: { selection, tr }, dispatch }: EditorView): void {
  if (!(isBehindBreak(selection) || isTitle(selection)) || !leaveSelectedLine(tr)) return;
  const { from, to } = tr.selection;
  if (isBehindBreak(selection)) tr.setSelection(TextSelection.create(tr.doc, from - 1, to));
  dispatch(tr);
}

function isBehindBreak({ $from }: Selection): boolean {
  return $from.parentOffset > hiddenLength($from) && beginsLine($from);
}

/** Of a callout, whose first task would come into it. */
function isTitle({ $from, $to }: Selection): boolean {
  const isAtStart = $from.parentOffset > 0 && $from.parentOffset === hiddenLength($from);
  return isAtStart && $to.depth > $from.depth && $to.pos < $from.end(-1);
}
