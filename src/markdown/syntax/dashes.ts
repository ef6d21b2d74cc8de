import type { MarkdownIt } from 'markdown-it';

/** Not in a path, nor before the name of a list in code. */
const ELLIPSIS = /(?<![./\\])(?:(?<=[\p{L}\p{N}])\.{3,}|\.{3,}(?![a-z]))(?![./\\])/giu;
const EM_DASH = /(?<!-)---(?!-)/g;
/** Elsewhere they begin the option of a command, or part a name, as in "btn--primary". */
const EN_DASH = /(?<=^|\s)--(?=\s|$)|(?<=\d)--(?=\d)/gm;

/**
 * Takes the place of the standard rule, which also makes signs of what are mostly letters, as in "(a), (b), (c)", and shortens
 * "!!!!".
 */
export function dashesPlugin(md: MarkdownIt): void {
  md.core.ruler.at('replacements', ({ tokens }) => {
    for (const { children } of tokens) {
      let isInAddress = false;
      for (const token of children ?? []) {
        if (token.info === 'auto') isInAddress = token.type === 'link_open';
        if (token.type !== 'text' || isInAddress) continue;
        token.content = token.content.replace(ELLIPSIS, '…').replace(EM_DASH, '—').replace(EN_DASH, '–');
      }
    }
  });
}
