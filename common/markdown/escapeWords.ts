import { escapeInline } from './plainText';
import { splitLine } from './splitLine';

/**
 * Fences, code, links and what is bold, struck out or highlighted, as chats and the sources of texts show them, and links to what is
 * stored here, as they are copied from a note. Signs such as in "2**3**4" are none.
 */
const MARKDOWN = new RegExp(
  [
    /^ {0,3}(?:`{3}|~{3})/,
    /(?<![\w*~=])(\*\*|~~|==)(?![\s*~=])(?:(?!\1).)+\1(?!\w)/,
    /(?<!`)`[^`\n]+`(?!`)/,
    /\[[^[\]\n]*\]\((?=<?(?:(?:https?|app):\/\/|\/*(?:images|audio|attachments)\/))(?:<[^<>\n]*>|[^\s()]*[()])/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'm',
);

/**
 * Words of a page as a note shows them again, such as `2*3*4`. Formulas and wiki links count as such, as in the rich-text
 * editor, and so no other "$" opens anything. Where a page shows Markdown itself, that is what was copied.
 */
export function escapeWords(text: string): string {
  return holdsMarkdown(text) ? text : text.split('\n').map(escapeLine).join('\n');
}

export function holdsMarkdown(text: string): boolean {
  return MARKDOWN.test(text);
}

function escapeLine(line: string): string {
  return splitLine(line)
    .map(({ kind, source }) => {
      const isKept = kind === 'formula' || source.startsWith('[[');
      if (isKept) return source;
      // Between blanks a star is no mark of words, but may be one of an item.
      return escapeInline(source).replace(/\\(\$|(?<!\S\\)\*(?!\S))/g, '$1');
    })
    .join('');
}
