const ESCAPE_OR_CODE = /\\.|(`+)[\s\S]*?\1/.source;
const INNER_LINK = /\[((?:\\.|[^[\]\\\n])*)\]\(#[^)\n]*\)/.source;
const PIECES = new RegExp(`${ESCAPE_OR_CODE}|${INNER_LINK}`, 'g');

/**
 * The footnotes and tables of contents of a converted document link to places that its Markdown no longer has. The preview
 * would show such a link as it is written; this leaves its words.
 */
export function withoutInnerLinks(markdown: string): string {
  return markdown.replace(PIECES, (piece: string, _fence?: string, words?: string) => words ?? piece);
}
