/*
 * Keeps the highlight as plugin state, outside the document, so it never gets into the note's
 * content. A transaction that carries `AI_ASSIST_META` replaces or clears it, and any other moves
 * it along with the text.
 */
import { Extension } from '@tiptap/core';
import { Plugin, PluginKey, type Transaction } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { AI_ASSIST_META, type AiAssistMeta, clampDocRange } from './aiAssistHighlight';

export const aiAssistSelectionKey = new PluginKey<DecorationSet>('aiAssistSelection');

const LOOK = { class: 'ai-assist-selection', 'data-ai-assist-selection': 'true' };

/** Draws what `showAiAssistSelection` marks, and keeps it on its text while the document changes. */
export const aiAssistSelection = Extension.create({
  name: 'aiAssistSelection',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: aiAssistSelectionKey,
      state: { init: () => DecorationSet.empty, apply },
      props: { decorations: (state) => aiAssistSelectionKey.getState(state) },
    }),
  ],
});

function apply(tr: Transaction, shown: DecorationSet): DecorationSet {
  const meta: AiAssistMeta | undefined = tr.getMeta(AI_ASSIST_META);
  if (!meta) return shown.map(tr.mapping, tr.doc);
  // Clamped against the document after the transaction, for which the decoration is made. Both
  // 'hide' and a range with nothing left in it end in the empty set.
  const range = meta.type === 'show' && clampDocRange(tr.doc, meta.range);
  if (!range) return DecorationSet.empty;
  return DecorationSet.create(tr.doc, [Decoration.inline(range.from, range.to, LOOK)]);
}
