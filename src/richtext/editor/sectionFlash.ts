/*
 * Puts a class on a block for a while when a DOM event reaches it. The handler resolves the block
 * and dispatches a decoration set as meta, which the plugin state adopts and the view draws. A
 * timer sends an empty set the same way.
 */
import { Extension } from '@tiptap/core';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view';
import { SECTION_FLASH } from '../../editor/wikiTargets/SectionJump';

const key = new PluginKey<DecorationSet>('sectionFlash');

/** Lights up the heading that a link has led to. A class that is put on its element the editor would take off again. */
export const sectionFlash = Extension.create({
  name: 'sectionFlash',
  addProseMirrorPlugins: () => [
    new Plugin<DecorationSet>({
      key,
      state: {
        init: () => DecorationSet.empty,
        // Without a new set, edits move the highlight along with its block.
        apply: (tr, shown) => tr.getMeta(key) ?? shown.map(tr.mapping, tr.doc),
      },
      props: {
        decorations: (state) => key.getState(state),
        handleDOMEvents: { [SECTION_FLASH.event]: flash },
      },
    }),
  ],
});

function flash(view: EditorView, event: Event): boolean {
  if (!(event.target instanceof Element)) return false;
  const { doc } = view.state;
  const $inside = doc.resolve(view.posAtDOM(event.target, 0));
  // At depth 0 no block surrounds the position, and before() would throw.
  if ($inside.depth === 0) return false;
  event.preventDefault();
  // The timer can outlive the view. The state is read at each call, as a transaction made from an
  // older one would be refused.
  const show = (shown: DecorationSet) => view.isDestroyed || view.dispatch(view.state.tr.setMeta(key, shown));
  const heading = Decoration.node($inside.before(), $inside.after(), { class: SECTION_FLASH.className });
  show(DecorationSet.create(doc, [heading]));
  setTimeout(() => show(DecorationSet.empty), SECTION_FLASH.ms);
  return true;
}
