import { Plugin, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { leaveSelectedLine } from '../blocks/leaveLineBelow';

/** What is typed over whole lines takes their place. The next line, at whose start the selection ends, would join it and take its tick. */
export function typeOverLines(): Plugin {
  return new Plugin({
    props: {
      // Together with other keys it means something else.
      handleKeyDown: (view, { key, ctrlKey, metaKey, altKey }) =>
        key === 'Enter' && !ctrlKey && !metaKey && !altKey && emptyLines(view),
      handleDOMEvents: {
        keydown: (view, { key, ctrlKey, metaKey }) => {
          if (key.length === 1 && !ctrlKey && !metaKey) leaveLine(view);
        },
        // Input methods, and what writes without keys.
        compositionstart: leaveLine,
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
  dispatch(tr.deleteSelection().scrollIntoView());
  return areWhole || tr.selection.$from.parent.content.size === 0;
}

function leaveLine({ state, dispatch }: EditorView): void {
  const { tr } = state;
  if (leaveSelectedLine(tr)) dispatch(tr);
}
