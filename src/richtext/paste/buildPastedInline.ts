/*
 * Cuts a line into formulas, verbatim pieces and ordinary text, and makes inline nodes of them
 * that carry the given marks. Only the ordinary text is searched for addresses.
 */
import type { Mark, Node, Schema } from '@tiptap/pm/model';
import { splitLine } from '../../../common/markdown/splitLine';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { pasteParser } from './pasteParser';

/** One line of plain text, with its addresses as links and its formulas typeset. */
export function buildPastedInline(schema: Schema, line: string, marks: readonly Mark[]): Node[] {
  return splitLine(line).flatMap(({ kind, text }) => {
    if (kind === 'formula') return schema.node('inlineMath', { latex: text }, undefined, marks);
    return kind === 'verbatim' ? schema.text(text, marks) : withLinks(schema, text, marks);
  });
}

function withLinks(schema: Schema, text: string, marks: readonly Mark[]): Node[] {
  const nodes: Node[] = [];
  let done = 0;
  const addUpTo = (end: number, dress: readonly Mark[]) => {
    // ProseMirror allows no empty text nodes, as would arise where an address begins the text or
    // two of them touch.
    if (end > done) nodes.push(schema.text(text.slice(done, end), dress));
    done = end;
  };
  for (const { url, index, lastIndex } of pasteParser.linkify.match(text) ?? []) {
    const href = normalizeLinkHref(url);
    // Leaves `done` where it is, so the refused address goes in with the plain text that follows.
    if (!href) continue;
    addUpTo(index, marks);
    addUpTo(lastIndex, schema.mark('link', { href }).addToSet(marks));
  }
  addUpTo(text.length, marks);
  return nodes;
}
