import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { NodeSelection, Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { leaveSelectedBlock } from './carets';

/**
 * A click selects a picture, also the double one that shows it large, and a widget, a list or a board by its title. What one
 * writes next goes behind it, and not in its place. Only the keys for deleting take it away.
 */
export const writeBehindBlocks = Extension.create({
  name: 'writeBehindBlocks',
  priority: 1200,
  addKeyboardShortcuts() {
    const leave = () => goBehind(this.editor.view);
    return { Enter: leave, 'Shift-Enter': leave, 'Mod-Enter': leave };
  },
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyPress: writeOn,
        // An input method tells of its first key so. What it begins to write must find its paragraph there.
        handleKeyDown: (view, { keyCode }) => keyCode === 229 && writeOn(view),
        handleDOMEvents: {
          compositionstart: writeOn,
          // Of what comes without a key, as from the system's dictation and its list of signs.
          beforeinput: (view, event) => event.inputType.startsWith('insert') && writeWithoutKey(view, event),
        },
      },
    }),
  ],
});

/** As a step of its own: undoing it must not take along what was typed just before. */
export function beginPaste(view: EditorView): void {
  const { tr } = view.state;
  leaveSelectedBlock(tr);
  view.dispatch(closeHistory(tr));
}

/** The editor or the browser writes it where the caret is by then. */
function writeOn(view: EditorView): false {
  goBehind(view);
  return false;
}

/** The browser has chosen by then where to write, and there it would be lost. */
function writeWithoutKey(view: EditorView, event: InputEvent): boolean {
  if (!goBehind(view) || event.inputType !== 'insertText' || !event.data) return false;
  event.preventDefault();
  view.dispatch(view.state.tr.insertText(event.data));
  return true;
}

function goBehind(view: EditorView): boolean {
  const { tr, selection } = view.state;
  if (!(selection instanceof NodeSelection)) return false;
  leaveSelectedBlock(tr);
  view.dispatch(tr.scrollIntoView());
  return true;
}
