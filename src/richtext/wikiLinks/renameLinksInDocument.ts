/*
 * Collects all renamed links of a document in one transaction and dispatches it only if something
 * has changed.
 */
import type { Editor } from '@tiptap/core';
import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import { findEdit } from '../../markdown/paste/place';

/** Changes nothing but the titles in the links, so the caret stays and the user's own steps can still be undone. */
export function renameLinksInDocument({ view, state }: Editor, rename: LinkRenamer): void {
  const { tr } = state;
  state.doc.descendants(({ type, attrs, marks, text }, position) => {
    if (typeof attrs.source === 'string' && rename(attrs.source) !== attrs.source) {
      tr.setNodeAttribute(tr.mapping.map(position), 'source', rename(attrs.source));
    }
    // Returning false keeps the walk out of code blocks, whose text is no link.
    if (text === undefined) return !type.spec.code;

    const renamed = marks.some((mark) => mark.type.spec.code) ? text : rename(text);
    if (renamed === text) return false;
    // With from 2, to 5 and growth 1, characters 2 to 5 give way to renamed.slice(2, 6).
    const { from, to, growth } = findEdit(text, renamed);
    // The walk reports positions in the old document. After an earlier title grew by 3, a text at
    // 20 starts at 23.
    const start = tr.mapping.map(position);
    const title = renamed.slice(from, to + growth);
    tr.replaceWith(start + from, start + to, title ? state.schema.text(title, marks) : []);
    return false;
  });
  if (tr.docChanged) view.dispatch(tr.setMeta('addToHistory', false).setMeta('preventAutolink', true));
}
