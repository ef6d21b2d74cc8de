import type { MarkdownIt } from 'markdown-it';

/** Not in a path, nor before the name of a list in code. */
const ELLIPSIS = /(?<![./\\])(?:(?<=[\p{L}\p{N}])\.{3,}|\.{3,}(?![a-z]))(?![./\\])/giu;
const EM_DASH = /(?<!-)---(?!-)/g;
const EN_DASH = /(?<=^|\s)--(?=\s|$)|(?<=[^-\s])--(?=[^-\s])/gm;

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
