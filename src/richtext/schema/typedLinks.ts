import { type Editor, InputRule, markInputRule } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { MarkType } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { detectPastedLink } from '../paste/detectPastedLink';
import { pasteParser } from '../paste/pasteParser';
import { textAttribute } from './attributes';
import { isPlainRange } from './isPlainRange';

/** Without a scheme it can be code, as in "list[0](item.name)". */
const MARKDOWN_LINK = /(?<![!\\])\[(?!\s+\])([^[\]]+)\]\(<?[a-z]+:(?:(?!\]\().)+\)$/i;
/** What can have been typed last behind an address: a blank, a sign or a word of Chinese, also as in `(https://a.example)这里`. */
const JUST_ENDED = /^(?:[^\s\p{L}\p{N}]*\s|[^!-~]|[!-/:-@[-`{-~]*\p{Script=Han}+)$/u;

/** `[text](address)`, as soon as it is closed. */
export function typedMarkdownLink(type: MarkType): InputRule {
  return markInputRule({
    type,
    find: (text) => {
      const found = MARKDOWN_LINK.exec(text);
      const link = found && detectPastedLink(found[0]);
      // A label with an escape in it would not be found in the text.
      if (!link || link.label !== found[1]) return null;
      return { index: found.index, text: found[0], replaceWith: link.label, data: { href: link.href } };
    },
    getAttributes: ({ data }) => data ?? null,
  });
}

interface TypedAddress {
  readonly index: number;
  readonly text: string;
  readonly href: string;
}

/** An address, once something stands behind it that is no part of it. */
export function typedAddress(type: MarkType): InputRule {
  return new InputRule({
    // The next Backspace takes the blank away, as everywhere.
    undoable: false,
    find: (text) => {
      const address = findTypedAddress(text);
      return address ? { index: address.index, text: text.slice(address.index), data: { address } } : null;
    },
    handler: ({ state: { tr }, range, match }) =>
      linkAddress(tr, type, range.from, match.data?.address) ? undefined : null,
  });
}

/** For keys that end a line, which no rule may take for itself. */
export function linkAddressBeforeCaret({ state, view }: Editor, type: MarkType): false {
  const { $from, empty } = state.selection;
  const before = $from.parent.textBetween(0, $from.parentOffset, '\n', '\n');
  const address = empty && findTypedAddress(`${before}\n`);
  const { tr } = state;
  if (address && linkAddress(tr, type, $from.start() + address.index, address))
    view.dispatch(closeHistory(tr));
  return false;
}

function findTypedAddress(text: string): TypedAddress | undefined {
  const address = pasteParser.linkify.match(text)?.at(-1);
  const link = address && detectPastedLink(address.raw);
  const end = text.slice(address?.lastIndex);
  if (!link || !JUST_ENDED.test(end)) return undefined;
  const { index, raw, schema } = address;
  // A word with a dot is no part of code, as in "f(item.name)", where it has blanks or Chinese on both sides.
  const isCertain = link.isCertain || schema !== '' || /^[^!-~]*$/.test(text.charAt(index - 1) + end);
  return isCertain ? { index, text: raw, href: link.href } : undefined;
}

function linkAddress(tr: Transaction, type: MarkType, from: number, { text, href }: TypedAddress): boolean {
  const to = from + text.length;
  const isPlain = !tr.doc.resolve(from).parent.type.spec.code && isPlainRange(tr.doc, { from, to });
  if (!isPlain || leadsElsewhere(tr, type, from, to)) return false;
  return tr.addMark(from, to, type.create({ href })).docChanged;
}

/** An address that was a link already, and was written on, is linked anew. */
function leadsElsewhere({ doc }: Transaction, type: MarkType, from: number, to: number): boolean {
  let isOther = false;
  doc.nodesBetween(from, to, (node) => {
    const link = type.isInSet(node.marks);
    if (link && normalizeLinkHref(node.text) !== normalizeLinkHref(textAttribute(link, 'href')))
      isOther = true;
  });
  return isOther;
}
