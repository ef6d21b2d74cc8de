import { writeWikiTarget } from '../../../common/markdown/wikiLinks';
import { escapeRegExp } from '../../utils/escapeRegExp';
import type { Span } from './findBracketLinks';
import { maskMarkup } from './maskMarkup';
import { toPlainLine } from './previewLines';

const LETTER = String.raw`[\p{L}\p{N}_]`;
/** Behind these, two brackets would embed the note, be escaped, or link to another title. */
const SPOILS_LINK = /[![\\]/;

/** Han characters are letters too, so a title is never found in the middle of a Chinese sentence. */
export function wholeWordRegex(term: string, flags = ''): RegExp {
  return new RegExp(`(?<!${LETTER})${escapeRegExp(term)}(?!${LETTER})`, `${flags}u`);
}

/** Makes a wiki link of each place where the prose names the title, and changes nothing else. */
export function linkUnlinkedMentions(content: string, title: string) {
  const mentions = findMentions(content, title);
  let linked = '';
  let done = 0;
  for (const [start, end] of mentions) {
    linked += `${content.slice(done, start)}[[${writeWikiTarget(title)}]]`;
    done = end;
  }
  return { content: linked + content.slice(done), count: mentions.length };
}

/** The first line whose prose names the title, as plain text. Empty when there is none. */
export function unlinkedMentionSnippet(content: string, title: string): string {
  const [first] = findMentions(content, title);
  if (!first) return '';
  const [start, end] = first;
  const lineEnd = content.indexOf('\n', end);
  return toPlainLine(content.slice(content.lastIndexOf('\n', start) + 1, lineEnd < 0 ? undefined : lineEnd));
}

function findMentions(content: string, title: string): readonly Span[] {
  if (!content || !title.trim()) return [];
  const words = [...content.matchAll(wholeWordRegex(title.trim(), 'gi'))];
  if (words.length === 0) return [];
  const prose = maskMarkup(content);
  return words
    .filter(
      ({ index, 0: word }) => prose.startsWith(word, index) && !SPOILS_LINK.test(content.charAt(index - 1)),
    )
    .map(({ index, 0: word }) => [index, index + word.length]);
}
