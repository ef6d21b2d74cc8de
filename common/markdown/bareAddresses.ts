import { ADDRESS_EDGE } from './addressEdges';

/**
 * What a note makes a link without any mark. It reads on to the next blank or Chinese sign, also over marks and backslashes. A dash that
 * begins a text is escaped, and then parts the two. It ends before "](", also when the bracket may follow in the next
 * text: where the note sees no address after all, that would make a link.
 */
export const BARE_ADDRESS = new RegExp(
  String.raw`(?<![a-z\d.+]|[\s\S]-)(?:https?|ftp):\/\/[\w.:@%-]+(?:[/?#](?:(?!\](?:\(|$)|${ADDRESS_EDGE})[^\s<>"｜])*)?`,
  'giu',
);

/** Changes the text around the bare addresses: a backslash inside one would become a part of it. */
export function changeAroundAddresses(text: string, change: (part: string) => string): string {
  const parts: string[] = [];
  let end = 0;
  for (const { 0: address, index } of text.matchAll(BARE_ADDRESS)) {
    parts.push(change(text.slice(end, index)));
    end = index + address.length;
    // The backslash of an escaped mark behind the address would belong to it too.
    parts.push(text[end] === '<' ? `<${address}>` : address);
    if (text[end] === '>') parts.push(text.charAt(end++));
  }
  return [...parts, change(text.slice(end))].join('');
}
