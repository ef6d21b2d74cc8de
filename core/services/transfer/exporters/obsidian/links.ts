import { linkTarget } from '../../../../utils/linkTarget';

/** Its text holds no "[": in "[0, 1) … [a](b)" the link begins at the second, and `[![a](picture)](page)` is none. */
const LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]\((${linkTarget()})\)`, 'g');

export function isWebAddress(target: string): boolean {
  return /^https?:\/\//.test(target);
}

export function convertToWikiLinks(content: string): string {
  return content.replace(LINK, (link, text: string, destination: string) => {
    if (isWebAddress(destination)) return link;
    return text === destination ? `[[${destination}]]` : `[[${destination}|${text}]]`;
  });
}
