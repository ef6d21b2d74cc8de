import {
  AllSelection,
  type EditorState,
  Plugin,
  Selection,
  TextSelection,
  type Transaction,
} from '@tiptap/pm/state';
import { CellSelection } from '@tiptap/pm/tables';
import { Transform } from '@tiptap/pm/transform';
import type { EditorView } from '@tiptap/pm/view';
import { leaveLineBelow, leaveSelectedLine } from '../blocks/leaveLineBelow';
import { hiddenLength } from '../extensions/calloutDecoration';
import { beginsLine } from '../paste/cutEnds';

/** What is typed over whole lines takes their place. The next line, at whose start the selection ends, would join it and take its tick. */
export function typeOverLines(): Plugin {
  return new Plugin({
    appendTransaction: leaveLinesCut,
    props: {
      attributes: ({ selection }): Record<string, string> =>
        selection instanceof AllSelection ? { class: 'all-selected' } : {},
      // Together with other keys it means something else.
      handleKeyDown: (view, { key, shiftKey, ctrlKey, metaKey, altKey }) =>
        // Shift+Delete cuts.
        ((key === 'Backspace' || (key === 'Delete' && !shiftKey)) && deleteLines(view)) ||
        (key === 'Enter' && !ctrlKey && !metaKey && !altKey && emptyLines(view)),
      handleDOMEvents: {
        keydown: (view, { key, ctrlKey, metaKey }) => {
          if (key.length === 1 && !ctrlKey && !metaKey) leaveLine(view);
          if (/^(?:Backspace|Delete)$/.test(key)) leaveBlockBelow(view);
        },
        compositionstart: makeRoom,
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
 * What an input method writes over goes before its first letter. Where the browser takes away more than one piece of text, the rest is
 * drawn anew, and it loses hold of that letter.
 */
function makeRoom({ state: { selection, tr }, dispatch }: EditorView): void {
  if (selection instanceof AllSelection) dispatch(tr.deleteSelection());
  if (!(selection instanceof TextSelection) || selection.empty) return;
  leaveSelectedLine(tr);
  const { $from, $to, from, to } = tr.selection;
  const marks = $from.marksAcross($to) ?? [];
  // The lines of code that are left become those of a text.
  if ($to.parent.type.spec.code && !$from.sameParent($to)) tr.setBlockType(to, to, $from.parent.type);
  // Of a list that was the whole note an item stays as well, as for what is typed.
  dispatch(tr.delete(from, to).ensureMarks(marks).setMeta('preventClearDocument', true).scrollIntoView());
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

function deleteLines({ state: { tr }, dispatch }: EditorView): boolean {
  if (!replaceTable(tr) && !emptyFirstLine(tr)) return false;
  dispatch(tr.scrollIntoView());
  return true;
}

/** Of a whole list its first item stays, empty. Without it, one would write on in another line. */
function emptyFirstLine(tr: Transaction): boolean {
  const { selection, doc } = tr;
  const { $from, $to, from, to, empty } = selection;
  if (empty || !(selection instanceof TextSelection) || $to.parentOffset < $to.parent.content.size)
    return false;
  const { doc: rest, mapping } = new Transform(doc).deleteRange(from, to);
  if (Selection.near(rest.resolve(mapping.map(from))).$from.parent.content.size === 0) return false;
  // What is written there would become the title of its todo.
  const isTodo = $from.parentOffset === 0 && $from.depth > 1 && Boolean($from.node(-1).attrs.todoRef);
  if (isTodo) tr.setNodeAttribute($from.before(-1), 'todoRef', null);
  tr.delete(from, to);
  return true;
}

/** Likewise for a table of which all cells are selected. */
function replaceTable(tr: Transaction): boolean {
  const { selection, doc } = tr;
  if (!(selection instanceof CellSelection && selection.isRowSelection() && selection.isColSelection()))
    return false;
  const { $anchorCell } = selection;
  const start = $anchorCell.before(-1);
  tr.replaceWith(start, $anchorCell.after(-1), doc.type.schema.node('paragraph'));
  tr.setSelection(TextSelection.create(tr.doc, start + 1));
  return true;
}

/**
 * The block below the last lines of another would come into that when they are cut, and lose its own form, its tick and its todo. They
 * are copied with what parts them from it, and so are whole lines where they are pasted. Of others a line stays, as when they are deleted.
 */
function leaveLinesCut(causes: readonly Transaction[], { selection }: EditorState, { tr }: EditorState) {
  const isCut = causes.some((cause) => cause.getMeta('uiEvent') === 'cut');
  if (!isCut || !(selection instanceof TextSelection)) return null;
  for (const { steps, docs } of causes.toReversed()) {
    const back = steps.map((step, index) => step.invert(docs[index] ?? tr.doc));
    for (const step of back.reverse()) tr.step(step);
  }
  tr.setSelection(TextSelection.create(tr.doc, selection.from, selection.to));
  if (isBehindBreak(selection) || isTitle(selection)) leaveLineBelow(tr);
  if (emptyFirstLine(tr)) return tr;
  return tr.selection.to === selection.to ? null : tr.deleteSelection();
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
