import './searchHighlights.css';

export const NOTE_SEARCH_HIGHLIGHT = 'zezar-note-search';
export const NOTE_SEARCH_ACTIVE_HIGHLIGHT = 'zezar-note-search-active';

/** Without them matches are listed, but not painted. */
function supportsCssHighlights(): boolean {
  return typeof Highlight === 'function' && typeof CSS !== 'undefined' && CSS.highlights !== undefined;
}

/** Some characters of a text node, or of several. */
export interface Stretch {
  readonly node: Node;
  readonly start: number;
  /** Where it isn't that of the start. */
  readonly endNode?: Node;
  readonly end: number;
}

/** Paints over the text without touching it, so that no editor takes it for an edit. */
export function paintHighlight(name: string, stretches: readonly Stretch[]): void {
  if (!supportsCssHighlights()) return;
  const highlight = new Highlight();
  highlight.priority = name === NOTE_SEARCH_ACTIVE_HIGHLIGHT ? 1 : 0;
  for (const { node, start, endNode = node, end } of stretches) {
    // The browser would bring thousands of live ranges up to date with each key.
    highlight.add(
      new StaticRange({ startContainer: node, startOffset: start, endContainer: endNode, endOffset: end }),
    );
  }
  CSS.highlights.set(name, highlight);
}

export function clearSearchHighlights(): void {
  if (!supportsCssHighlights()) return;
  CSS.highlights.delete(NOTE_SEARCH_HIGHLIGHT);
  CSS.highlights.delete(NOTE_SEARCH_ACTIVE_HIGHLIGHT);
}

export function measureStretch({ node, start, endNode = node, end }: Stretch): DOMRect {
  const range = document.createRange();
  range.setStart(node, start);
  range.setEnd(endNode, end);
  return range.getBoundingClientRect();
}
