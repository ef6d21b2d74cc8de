/** What a note makes a link without any mark. It reads on to the next blank, also over marks and backslashes. */
export const BARE_ADDRESS = /(?<![a-z\d.+-])https?:\/\/[\w.:@%-]+(?:[/?#][^\s<>"|｜]*)?/gi;

/** Changes the text around the bare addresses: a backslash inside one would become a part of it. */
export function changeAroundAddresses(text: string, change: (part: string) => string): string {
  const parts: string[] = [];
  let end = 0;
  for (const { 0: address, index } of text.matchAll(BARE_ADDRESS)) {
    parts.push(change(text.slice(end, index)), address);
    end = index + address.length;
  }
  return [...parts, change(text.slice(end))].join('');
}
