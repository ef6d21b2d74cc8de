import { Extension } from '@tiptap/core';
import { Plugin, PluginKey, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { isInSight } from './isInSight';

const key = new PluginKey<boolean>('stillPointer');

/**
 * A click near the edge leaves the text where it is. If it moved to give the caret room, another link would be under the pointer
 * at its release, and a hand that isn't quite still would select the lines between, which the next letter replaces.
 */
export const stillPointer = Extension.create({
  name: 'stillPointer',
  addProseMirrorPlugins: () => [
    new Plugin<boolean>({
      key,
      state: {
        init: () => false,
        apply: (tr) => (tr.getMeta('appendedTransaction') ?? tr).getMeta('pointer') === true,
      },
      props: { handleScrollToSelection: (view) => key.getState(view.state) === true && !isDraggedOut(view) },
    }),
  ],
});

/** Whether a selection is being drawn beyond what can be seen. */
function isDraggedOut(view: EditorView): boolean {
  const { selection } = view.state;
  return selection instanceof TextSelection && !selection.empty && !isInSight(view, selection.head);
}
