import { textToMarkdown } from './plainText';

/** Stands where a footnote or endnote belongs. All notes of a document are counted together. */
export function noteMark(number: number): string {
  return `[${number}]`;
}

/** Each note comes as Markdown, and stands in a list behind the document. */
export function withNotes(markdown: string, notes: readonly string[]): string {
  const items = notes.map((note, index) => {
    const marker = `${index + 1}. `;
    return marker + note.trim().replace(/\n(?=.)/g, `\n${' '.repeat(marker.length)}`);
  });
  return [markdown, items.join('\n')].filter(Boolean).join('\n\n');
}

/** The same for a document that is nothing but text. */
export function textWithNotes(text: string, notes: readonly string[]): string {
  const [body = '', ...rest] = [text, ...notes].map((part) => textToMarkdown(part.replaceAll('\t', '    ')));
  return withNotes(body, rest);
}

/** Comments stand behind the text, where each of their lines says what it is. */
export function labelComments(text: string): string {
  return text.replace(/^[^\S\n]*(?=\S)/gm, '批注：');
}
