import { decodePercent } from '../../../../../common/markdown/decodePercent';
import { bareTarget } from '../../../../utils/linkTarget';
import { changeLinks, isStoredFile, LINK_TITLE } from '../../wikiLinks';

/** A target without pairs of brackets can hold blanks. */
const WITH_BLANKS = String.raw`(?=[^)])[^\s)\]]*(?:(?:\](?!\()|\s(?!["']))[^\s)\]]*)*`;
/** The target of a link or picture is its first group. Its title is the second. */
export const DESTINATION = String.raw`\((${bareTarget()}(?=\)|\s+["'])|${WITH_BLANKS})(?:(\s${LINK_TITLE})\s*)?\)`;
/** Its text holds no "[": in "[0, 1) … [a](b)" the link begins at the second, and `[![a](picture)](page)` is none. */
export const LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]${DESTINATION}`, 'g');

/** In round brackets, this begins the address of another program. One letter is a drive. */
const SCHEME = /^[a-z][a-z\d+.-]+:\S/i;

export function isWebAddress(target: string): boolean {
  return /^https?:\/\//.test(target);
}

/** A target without its angle brackets. */
export function readDestination(written: string): string {
  return written.trim().replace(/^<(.*)>$/s, '$1');
}

export function convertToWikiLinks(content: string): string {
  return changeLinks(content, (piece, bar) =>
    piece.replace(LINK, (link, text: string, written: string, title?: string) => {
      const destination = readDestination(written);
      // A wiki link would look for the heading itself, not for its anchor, and has no place for a title.
      if (SCHEME.test(destination) || destination.startsWith('#') || title) return link;
      const target = isStoredFile(destination) ? destination : toNoteName(destination);
      return text === target ? `[[${target}]]` : `[[${target}${bar}${text}]]`;
    }),
  );
}

/** Readers of a vault look for the name as it is, without its extension. */
function toNoteName(destination: string): string {
  return decodePercent(destination).replace(/\.md(?=#|$)/i, '');
}
