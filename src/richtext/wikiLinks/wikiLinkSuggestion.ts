import { type Editor, Extension, type Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { type EditorState, Plugin, PluginKey, TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { writeWikiTarget } from '../../../common/markdown/wikiLinks';
import { isInCode } from '../extensions/isInCode';
import { typedQuery } from '../extensions/typedQuery';

type CaretRect = Readonly<Record<'top' | 'bottom' | 'left' | 'right' | 'width' | 'height', number>>;

export interface OpenSuggestion {
  readonly open: true;
  readonly query: string;
  /** From the first bracket to the caret. */
  readonly range: Range;
  readonly clientRect: CaretRect;
}

export type SuggestionState = OpenSuggestion | { readonly open: false };

interface SuggestionOptions {
  readonly onStateChange: (state: SuggestionState) => void;
}

const key = new PluginKey<WikiLinkQuery | null>('wikiLinkSuggestion');

/** Tells its owner what is typed behind `[[`, and where. */
export const wikiLinkSuggestion = Extension.create<SuggestionOptions>({
  name: 'wikiLinkSuggestion',
  addOptions: () => ({ onStateChange: () => {} }),
  addProseMirrorPlugins() {
    const view = (editorView: EditorView) => reportQuery(editorView, this.options);
    return [new Plugin({ key, state: typedQuery(findWikiLinkQuery), view })];
  },
});

/** Titles have pairs of brackets of their own, of which the last may still be open, and may begin with some. */
const OPEN_LINK = /\[\[\[*(?:[^[\]\n]|\[[^[\]\n]*\])*(?:\[[^[\]\n]*)?$/;

type WikiLinkQuery = Range & { readonly query: string };

export function findWikiLinkQuery(state: EditorState): WikiLinkQuery | null {
  const { empty, $from } = state.selection;
  if (!empty || !$from.parent.isTextblock || isInCode(state)) return null;
  const before = $from.parent.textBetween(0, $from.parentOffset, '\n', leafText);
  const start = before.search(OPEN_LINK);
  if (start < 0) return null;
  return { query: before.slice(start + 2), from: $from.start() + start, to: $from.pos };
}

/** In a link that is closed already only the title changes: its section, its alias and one pair of brackets stay. */
export function completeWikiLink({ state, view }: Editor, { from, to }: Range, title: string): void {
  const rest = state.doc.textBetween(to, state.doc.resolve(to).end(), '\n', leafText);
  const [closed = '', details = ''] = /^[^[\]#|\n\0]*([#|][^[\]\n\0]*)?\]\]/.exec(rest) ?? [];
  const link = `[[${writeWikiTarget(title)}${details}]]`;
  const tr = state.tr.insertText(link, from, to + closed.length);
  view.dispatch(tr.setSelection(TextSelection.create(tr.doc, from + link.length)).scrollIntoView());
}

function leafText({ type }: Node): string {
  return type.name === 'hardBreak' ? '\n' : '\0';
}

function reportQuery(view: EditorView, { onStateChange }: SuggestionOptions) {
  let isOpen = false;
  const close = () => {
    if (isOpen) onStateChange({ open: false });
    isOpen = false;
  };
  const update = () => {
    const found = key.getState(view.state);
    // An open menu takes keys, which it must not do while another field is written in.
    if (!found || !view.hasFocus()) return close();
    const { query, from, to } = found;
    const { top, bottom, left } = view.coordsAtPos(to);
    const clientRect = { top, bottom, left, right: left, width: 0, height: bottom - top };
    isOpen = true;
    onStateChange({ open: true, query, range: { from, to }, clientRect });
  };
  return { update, destroy: close };
}
