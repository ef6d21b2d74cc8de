import type { MarkdownIt } from 'markdown-it';

const BESIDE_CHINESE = /"\p{Script=Han}|\p{Script=Han}"/u;

/**
 * The standard rule tells the opening `"` from the closing one by the blanks around them. Chinese sets none, and the signs
 * take turns.
 */
export function chineseQuotesPlugin(md: MarkdownIt): void {
  md.core.ruler.before('smartquotes', 'zezar_chinese_quotes', ({ tokens }) => {
    for (const { children } of tokens) {
      const texts = children?.filter(({ type }) => type === 'text') ?? [];
      if (!takeTurns(texts.map(({ content }) => content).join(''))) continue;
      let isOpen = false;
      for (const text of texts) {
        text.content = text.content.replaceAll('"', () => {
          isOpen = !isOpen;
          return isOpen ? '“' : '”';
        });
      }
    }
  });
}

/** An odd one, or one behind a number, may be an inch. */
function takeTurns(text: string): boolean {
  if (!BESIDE_CHINESE.test(text)) return false;
  const parts = text.split('"');
  return parts.length % 2 === 1 && parts.slice(0, -1).every((part, index) => index % 2 || !/\d$/.test(part));
}
