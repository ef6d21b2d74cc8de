import { seenText } from '../../../../common/markdown/acrossMarks';
import { escapeRegExp } from '../../../utils/escapeRegExp';
import { isSource, type Surface } from '../surface';
import type { Stretch } from './searchHighlights';

/** In the source its node is the text area. */
export interface Match extends Stretch {
  /** All that its line said when it was searched. In the source that is the whole text. */
  readonly text: string;
  /** Where the match stands in there. */
  readonly at: number;
  readonly length: number;
}

/** What dresses words, and doesn't part them. */
const INLINE = new Set('a b code del em font i mark s small span strong sub sup u'.split(' '));
/** Their text is never drawn. */
const UNSEEN = new Set(['annotation', 'option', 'style']);

/** Every occurrence, in any letter case, also where some of its letters are bold or a link. */
export function findMatches(surface: Surface, query: string): Match[] {
  if (isSource(surface)) {
    const text = surface.value;
    return Array.from(text.matchAll(seenText(query, 'g')), ({ index, 0: { length } }) => {
      return { node: surface, start: index, end: index + length, text, at: index, length };
    });
  }
  // Lower-casing the text would change its length here and there, and with it the offsets.
  const pattern = new RegExp(escapeRegExp(query).replaceAll(' ', '[ \\u00a0]'), 'gi');
  return listLines(surface).flatMap((nodes) => {
    const text = nodes.map((node) => node.data).join('');
    const findPlace = createPlaceFinder(nodes);
    return Array.from(text.matchAll(pattern), ({ index, 0: { length } }) => {
      const [node, start] = findPlace(index + 1);
      const [endNode, end] = findPlace(index + length);
      return { node, start: start - 1, endNode, end, text, at: index, length };
    });
  });
}

/** The text nodes that are read in one go. */
function listLines(surface: Element): readonly (readonly Text[])[] {
  const lines: Text[][] = [];
  let block: Element | null = null;
  const walker = document.createTreeWalker(surface, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    if (node instanceof Text) {
      if (UNSEEN.has(node.parentElement?.localName ?? '')) continue;
      const around = findBlock(node, surface);
      if (around !== block) lines.push([]);
      block = around;
      lines.at(-1)?.push(node);
    } else if (node instanceof Element && !INLINE.has(node.localName)) block = null; // such as a line break
  }
  return lines;
}

function findBlock(node: Node, surface: Element): Element {
  let block = node.parentElement;
  while (block && block !== surface && INLINE.has(block.localName)) block = block.parentElement;
  return block ?? surface;
}

/** Leads to the node in which the line has come so far. Each place must lie behind the former one. */
function createPlaceFinder(nodes: readonly Text[]): (place: number) => readonly [Text, number] {
  let index = 0;
  let passed = 0;
  return (place) => {
    for (let node = nodes[index]; node; node = nodes[++index]) {
      if (passed + node.length >= place) return [node, place - passed];
      passed += node.length;
    }
    throw new RangeError('The line is shorter');
  };
}
