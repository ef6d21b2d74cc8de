import { escapeLine } from '../../../../common/markdown/plainText';

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const CONTROL_CHARACTERS = /[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g;
/** Indented so far, a paragraph would be shown as code. */
const CODE_INDENT = /^(?: {4}| {0,3}\t)[ \t]*/;

/** Every line becomes a paragraph. */
export function textToMarkdown(text: string): string {
  const lines = text.split(/\r\n?|\n/).map((line) => line.replace(CONTROL_CHARACTERS, '').trimEnd());
  const paragraphs = lines.filter(Boolean).map((line) => escapeLine(line.replace(CODE_INDENT, '   ')));
  return paragraphs.join('\n\n').trim();
}

export function collapseBlankLines(markdown: string | null | undefined): string {
  return (markdown ?? '').replace(/\n{3,}/g, '\n\n').trim();
}
