import type { MarkdownIt } from 'markdown-it';
import { type Look, LookReader } from '../../../common/markdown/looks';
import { addElementRule, type TextElement } from './addElementRule';
import { perText } from './perText';

/** Shows words that have the look. Its turn comes before emphasis, and after the looks added earlier. */
export function addLookRule(
  md: MarkdownIt,
  name: string,
  look: Look,
  dress: (color: string) => Pick<TextElement, 'tag' | 'attributes'>,
): void {
  const readerOf = perText((text) => new LookReader(text, look));
  addElementRule(md, 'emphasis', name, (state) => {
    const found = readerOf(state).read(state.pos, state.posMax);
    return found && { ...dress(found.color), text: found.words, end: found.end };
  });
}
