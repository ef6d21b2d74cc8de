import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Fragment, Node, Slice } from '@tiptap/pm/model';
import { Plugin, PluginKey, type Selection, TextSelection } from '@tiptap/pm/state';
import type { Step } from '@tiptap/pm/transform';
import type { EditorView } from '@tiptap/pm/view';
import { goBehindSelection } from '../editor/carets';
import { beginPaste } from '../editor/writeBehindBlocks';
import { hiddenLength } from '../extensions/calloutDecoration';
import { beginsLine, isBreak } from './cutEnds';
import { rememberEnd } from './placeLines';

interface Cut {
  readonly selection: Selection;
  /** Where the caret was left. */
  readonly place: Selection;
  /** They lead back to the text before it. */
  readonly steps: readonly Step[];
}

const key = new PluginKey<Cut | undefined>('lastCut');

/** Until the text changes otherwise. */
export function rememberCut(): Plugin {
  return new Plugin<Cut | undefined>({
    key,
    state: {
      init: () => undefined,
      apply: (change, cut, { selection }) => {
        const isCut = change.getMeta('uiEvent') === 'cut';
        const isOfCut = change.getMeta('appendedTransaction')?.getMeta('uiEvent') === 'cut';
        if (!isCut && !isOfCut) return change.docChanged ? undefined : cut;
        const steps = change.steps.map((step, index) => step.invert(change.docs[index] ?? change.doc));
        const others = isCut ? undefined : cut;
        return {
          selection: others?.selection ?? selection,
          place: change.selection,
          steps: [...steps.reverse(), ...(others?.steps ?? [])],
        };
      },
    },
  });
}

/**
 * What is pasted right where it was just cut stands again as it stood. The place that is left tells nothing of the lists and quotes
 * to which the lines belonged.
 */
export function putBackCut(view: EditorView, { content }: Slice): boolean {
  const { selection } = view.state;
  const cut = key.getState(view.state);
  if (!cut?.place.eq(selection) || isWithinLine(cut.selection)) return false;
  const copied = cut.selection.content();
  // Into code comes the plain text.
  const isSame = content.firstChild?.isText
    ? content.textBetween(0, content.size) ===
      view.someProp('clipboardTextSerializer', (write) => write(copied, view))
    : wordsOf(content) === wordsOf(copied.content);
  if (!isSame) return false;
  const end = findEnd(cut.selection);
  const last = end === undefined ? undefined : cut.selection.$to.doc.resolve(end).nodeBefore;
  beginPaste(view);
  const { tr } = view.state;
  for (const step of cut.steps) tr.step(step);
  tr.setSelection(TextSelection.create(tr.doc, cut.selection.from, cut.selection.to));
  // Within a line began what goes on at the start of the next one.
  if (beginsLine(cut.selection.$from)) goBehindSelection(tr);
  else tr.setSelection(TextSelection.near(tr.doc.resolve(cut.selection.to)));
  const gap = end === undefined || !last ? undefined : findGap(last, end);
  if (gap !== undefined) tr.setSelection(new GapCursor(tr.doc.resolve(gap)));
  else if (end !== undefined && !last?.isTextblock) rememberEnd(tr, end);
  view.dispatch(tr.scrollIntoView().setMeta('paste', true));
  return true;
}

/** Behind whole lines, which are mostly selected up to the start of the next one, and behind an item with all that stands below it. */
function findEnd({ $from, $to }: Selection): number | undefined {
  const shared = $from.sharedDepth($to.pos);
  if ($from.sameParent($to)) return undefined;
  if ($to.parentOffset <= hiddenLength($to)) return $to.before(shared + 1);
  const isItem = /Item$/.test($from.node(shared).type.name) && $from.pos === $from.start(shared) + 1;
  const depth = isItem ? shared : shared + 1;
  return beginsLine($from) && $to.pos + $to.depth === $to.end(depth) + depth ? $to.after(depth) : undefined;
}

/** Below a divider, a picture, a table or code one writes on in a line of its own. */
function findGap(block: Node, end: number): number | undefined {
  const { isAtom, isTextblock, lastChild, type } = block;
  if (isAtom || type.spec.code || type.spec.tableRole) return end;
  return isTextblock || !lastChild ? undefined : findGap(lastChild, end - 1);
}

function isWithinLine({ $from, $to }: Selection): boolean {
  return (
    $from.sameParent($to) && !$from.parent.cut($from.parentOffset, $to.parentOffset).children.some(isBreak)
  );
}

/** The tag of a callout comes and goes with its first word. */
function wordsOf(content: Fragment): string {
  return content
    .textBetween(0, content.size, '', ({ attrs }) => JSON.stringify(attrs))
    .replace(/\[!\w+\][-+]? ?/g, '');
}
