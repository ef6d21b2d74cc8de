import type { Markup } from './markup';

interface Block<Code> extends Markup {
  querySelectorAll(selector: 'code'): ArrayLike<Code>;
}

/**
 * The element of a `pre` that holds its code alone: many pages put the numbers of the lines, the language and a button beside it.
 * Some have an element for each line, and others mark one word of a text that stands in the block itself.
 */
export function findCodeSource<Code>(block: Code & Block<Code>): Code {
  const [code, ...others] = Array.from(block.querySelectorAll('code'));
  const hasWords = Array.from(block.childNodes).some(
    ({ nodeName, textContent }) => nodeName === '#text' && textContent?.trim(),
  );
  return code && others.length === 0 && !hasWords ? code : block;
}
