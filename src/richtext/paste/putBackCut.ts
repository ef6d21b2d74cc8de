import type { Fragment, Slice } from '@tiptap/pm/model';
import { Plugin, PluginKey, type Selection, TextSelection } from '@tiptap/pm/state';
import type { Step } from '@tiptap/pm/transform';
import type { EditorView } from '@tiptap/pm/view';
import { goBehindSelection } from '../editor/carets';
import { beginPaste } from '../editor/writeBehindBlocks';
import { isBreak } from './cutEnds';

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
  beginPaste(view);
  const { tr } = view.state;
  for (const step of cut.steps) tr.step(step);
  tr.setSelection(TextSelection.create(tr.doc, cut.selection.from, cut.selection.to));
  goBehindSelection(tr);
  view.dispatch(tr.scrollIntoView().setMeta('paste', true));
  return true;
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
