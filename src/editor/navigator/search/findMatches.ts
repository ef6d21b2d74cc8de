import { escapeRegExp } from '../../../utils/escapeRegExp';
import { isSource, type Surface } from '../surface';
import type { Stretch } from './searchHighlights';

/** In the source its node is the text area. */
export interface Match extends Stretch {
  /** All that the node said when it was searched. */
  readonly text: string;
}

/** Their text is never drawn. */
const UNSEEN = new Set(['annotation', 'option', 'style']);

/** Every occurrence, in any letter case. One that runs over the end of a text node isn't found. */
export function findMatches(surface: Surface, query: string): Match[] {
  // Lower-casing the text would change its length here and there, and with it the offsets.
  const pattern = new RegExp(escapeRegExp(query), 'gi');
  const matches: Match[] = [];
  const searchIn = (node: Node, text: string) => {
    for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
      matches.push({ node, text, start: found.index, end: pattern.lastIndex });
    }
  };

  if (isSource(surface)) {
    searchIn(surface, surface.value);
    return matches;
  }
  const walker = document.createTreeWalker(surface, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    if (!UNSEEN.has(node.parentElement?.localName ?? '')) searchIn(node, node.nodeValue ?? '');
  }
  return matches;
}
