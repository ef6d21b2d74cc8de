import path from 'node:path';
import { decodePercent } from '../../../../../common/markdown/decodePercent';
import { writeWikiTarget, writeWikiTargetInTable } from '../../../../../common/markdown/wikiLinks';
import { changeLinks, isAddress, isStoredFile, toMarkdownLink } from '../../wikiLinks';
import { DESTINATION, WIKI_LINK } from './references';

export const NOTE_EXTENSION = /\.(?:md|markdown)$/i;
const EMBEDDED_NOTE = /(?<=!\[\[)[^[\]|#\\]+/g;
const MARKDOWN_LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]${DESTINATION}`, 'g');

/**
 * Links in a vault name files, but the program finds a linked note by its title. `findTitle` is given each file as it is
 * named.
 */
export function linkByTitle(text: string, findTitle: (file: string) => string | undefined): string {
  return changeLinks(text, (piece, bar) =>
    piece
      .replace(WIKI_LINK, (link, target: string, section = '', name?: string) => {
        const title = findTitle(target);
        if (title) return toWikiLink(title, section, bar + (name ?? nameOf(target)));
        // Other vaults, and older exports, name these in wiki links too.
        const isNoNote = isAddress(target) || isStoredFile(target);
        return isNoNote ? toMarkdownLink(name ?? target, target + section) : link;
      })
      .replace(EMBEDDED_NOTE, (target) => findTitle(target) ?? target)
      .replace(MARKDOWN_LINK, (link, name: string, inBrackets?: string, bare = '') => {
        const [, file = '', section = ''] = /^([^#]*)(.*)/.exec(decodePercent(inBrackets ?? bare)) ?? [];
        const title = NOTE_EXTENSION.test(file) ? findTitle(file) : undefined;
        return title ? toWikiLink(title, section, bar + name) : link;
      }),
  );
}

function nameOf(target: string): string {
  return path.posix.basename(target.trim()).replace(NOTE_EXTENSION, '');
}

function toWikiLink(title: string, section: string, barAndName: string): string {
  const write = barAndName.startsWith('\\') ? writeWikiTargetInTable : writeWikiTarget;
  return `[[${write(title)}${section}${barAndName.endsWith(`|${title}`) ? '' : barAndName}]]`;
}
