import { decodePercent } from '../../../../../common/markdown/decodePercent';
import { linkTarget } from '../../../../utils/linkTarget';
import { changeLinks, isStoredFile } from '../../wikiLinks';

/** Its text holds no "[": in "[0, 1) … [a](b)" the link begins at the second, and `[![a](picture)](page)` is none. */
const LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]\((${linkTarget()})\)`, 'g');

/** In round brackets, this begins the address of another program. One letter is a drive. */
const SCHEME = /^[a-z][a-z\d+.-]+:\S/i;

export function isWebAddress(target: string): boolean {
  return /^https?:\/\//.test(target);
}

/** What stands in the round brackets of a link or picture, without its title and angle brackets. */
export function readDestination(written: string): string {
  return written
    .replace(/(?<!\s)\s+(?:"[^"]*"|'[^']*')\s*$/, '')
    .trim()
    .replace(/^<(.*)>$/s, '$1');
}

export function convertToWikiLinks(content: string): string {
  return changeLinks(content, (piece, bar) =>
    piece.replace(LINK, (link, text: string, written: string) => {
      const destination = readDestination(written);
      // A wiki link would look for the heading itself, not for its anchor.
      if (SCHEME.test(destination) || destination.startsWith('#')) return link;
      const target = isStoredFile(destination) ? destination : toNoteName(destination);
      return text === target ? `[[${target}]]` : `[[${target}${bar}${text}]]`;
    }),
  );
}

/** Readers of a vault look for the name as it is, without its extension. */
function toNoteName(destination: string): string {
  return decodePercent(destination).replace(/\.md(?=#|$)/i, '');
}
