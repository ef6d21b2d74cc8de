/*
 * Turns links to the files of notes into wiki links by title. Each piece that changeLinks hands
 * over has its wiki links changed first and then its Markdown links, and toWikiLink writes the
 * result for both unless the note is embedded. Where findTitle answers nothing, a link keeps its
 * target, though a wiki link to an address or a stored file becomes a Markdown one.
 */
import path from 'node:path';
import { decodePercent } from '../../../../../common/markdown/decodePercent';
import {
  replaceWikiLinks,
  splitWikiLink,
  writeWikiTarget,
  writeWikiTargetInTable,
} from '../../../../../common/markdown/wikiLinks';
import { changeLinks, isAddress, isStoredFile, toMarkdownLink } from '../../wikiLinks';
import { DESTINATION, type FileLink } from './references';

export const NOTE_EXTENSION = /\.(?:md|markdown)$/i;
const MARKDOWN_LINK = new RegExp(String.raw`(?<!!)\[([^[\]]+)\]${DESTINATION}`, 'g');

/**
 * Links in a vault name files, but the program finds a linked note by its title. `findTitle` is given each link to a
 * file.
 */
export function linkByTitle(
  text: string,
  findTitle: (link: FileLink) => string | undefined,
  isOtherFile: (link: FileLink) => boolean = () => false,
): string {
  return changeLinks(text, (piece, bar) =>
    replaceWikiLinks(piece, (inner, index) => {
      const { target, details } = splitWikiLink(inner);
      const link = { type: 'wiki', place: target.trim() } as const;
      const title = target && findTitle(link);
      // Only the first bar parts the section from the name: #Goals|a|b gives #Goals and a|b.
      const [section = '', ...names] = details.split(/\\?\|/);
      const name = names.join('|');
      const isEmbedded = piece[index - 1] === '!';
      if (isEmbedded) return `[[${title ? writeWikiTarget(title) + details : inner}]]`;
      // A link without a name keeps showing its file's name: [[dir/plan]] to a note titled The
      // Plan becomes [[The Plan|plan]].
      if (title) return toWikiLink(title, section, bar, name || nameOf(target));
      // Other vaults, and older exports, name these in wiki links too.
      const isNoNote = isAddress(target + section) || (isStoredFile(target) && !isOtherFile(link));
      return isNoNote ? toMarkdownLink(name || target, target + section) : `[[${inner}]]`;
    }).replace(MARKDOWN_LINK, (link, name: string, inBrackets?: string, bare = '') => {
      // Decoded before it is split: My%20plan.md#goals gives My plan.md and #goals.
      const [, file = '', section = ''] = /^([^#]*)(.*)/.exec(decodePercent(inBrackets ?? bare)) ?? [];
      const title = NOTE_EXTENSION.test(file) ? findTitle({ type: 'markdown', place: file }) : undefined;
      return title ? toWikiLink(title, section, bar, name) : link;
    }),
  );
}

function nameOf(target: string): string {
  return path.posix.basename(target.trim()).replace(NOTE_EXTENSION, '');
}

function toWikiLink(title: string, section: string, bar: string, name: string): string {
  // In a table the bar is written with a backslash, as a bare one would end the cell, and the
  // title has to be written to suit.
  const write = bar.startsWith('\\') ? writeWikiTargetInTable : writeWikiTarget;
  const isTitle = name === title || name === writeWikiTargetInTable(title);
  return `[[${write(title)}${section}${isTitle ? '' : bar + name}]]`;
}
