// Types only: the panel also serves the source pane, which doesn't load the rich-text editor.
import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { clamp } from '../../utils/clamp';

export interface DocRange {
  readonly from: number;
  readonly to: number;
}

export const AI_ASSIST_META = 'aiAssistSelection';

export type AiAssistMeta = { readonly type: 'show'; readonly range: DocRange } | { readonly type: 'hide' };

/** Marks the text that a panel works on, so that it can be seen while the focus is elsewhere. */
export function showAiAssistSelection(editor: Editor | null | undefined, range: DocRange): void {
  if (editor && !editor.isDestroyed && clampDocRange(editor.state.doc, range)) {
    tell(editor, { type: 'show', range });
  }
}

export function hideAiAssistSelection(editor: Editor | null | undefined): void {
  if (editor && !editor.isDestroyed) tell(editor, { type: 'hide' });
}

/** The part of the range that lies in the document, if there is any. */
export function clampDocRange({ content }: Node, range: Partial<DocRange>): DocRange | null {
  const from = clamp(range.from || 0, 0, content.size);
  const to = clamp(range.to || 0, from, content.size);
  return from < to ? { from, to } : null;
}

function tell({ view, state }: Editor, meta: AiAssistMeta): void {
  view.dispatch(state.tr.setMeta(AI_ASSIST_META, meta).setMeta('addToHistory', false));
}
