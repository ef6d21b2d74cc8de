import type { MarkdownIt } from 'markdown-it';

const FOOTNOTE = /\[\^[^[\]\n]+\]:/y;

/** The text of a footnote, as in `[^1]: 见第三章。`, is a paragraph. The parser would take it for the address of a link. */
export function footnotePlugin({ block: { ruler } }: MarkdownIt): void {
  ruler.before('reference', 'footnote', (state, startLine, endLine, silent) => {
    FOOTNOTE.lastIndex = (state.bMarks[startLine] ?? 0) + (state.tShift[startLine] ?? 0);
    const readParagraph = FOOTNOTE.test(state.src) && ruler.getRules('').at(-1);
    return readParagraph ? readParagraph(state, startLine, endLine, silent) : false;
  });
}
