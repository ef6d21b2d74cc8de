import { createStore } from 'zustand/vanilla';
import { prefersReducedMotion } from '../../../utils/dom/prefersReducedMotion';
import { putCaret } from '../putCaret';
import { SourceTwin } from '../SourceTwin';
import { enterSurface, findSurface, isSource, type Surface } from '../surface';
import { findMatches, type Match } from './findMatches';
import {
  clearSearchHighlights,
  measureStretch,
  NOTE_SEARCH_ACTIVE_HIGHLIGHT,
  NOTE_SEARCH_HIGHLIGHT,
  paintHighlight,
} from './searchHighlights';

export interface SearchState {
  readonly matches: readonly Match[];
  readonly current: number;
}

const NO_MATCHES: SearchState = { matches: [], current: 0 };
/** How long the note has to stand still before it is searched again. */
const QUIET_MS = 250;

/** Finds a text in the note as it is shown, and leads from match to match. */
export class NoteSearch {
  readonly store = createStore<SearchState>(() => NO_MATCHES);
  private query = '';
  private surface?: Surface;
  private searchedSource = '';
  private twin?: SourceTwin;
  private isOutdated = false;
  private timer?: ReturnType<typeof setTimeout>;
  private readonly changes = new MutationObserver((records) => {
    this.isOutdated ||= records.some(({ target }) => this.surface?.contains(target));
    this.catchUpSoon();
  });

  constructor(private readonly getContainer: () => HTMLElement) {}

  /** Leads to the first match. */
  search(query: string): void {
    if (query === '') this.dropSelection();
    this.query = query;
    this.changes.disconnect();
    this.find(0);
    if (query === '') return;
    this.changes.observe(this.getContainer(), { subtree: true, childList: true, characterData: true });
    this.reveal();
  }

  /** Goes round at both ends. */
  goTo(index: number, { takesFocus = false } = {}): void {
    this.catchUp();
    const { matches } = this.store.getState();
    if (matches.length === 0) return;
    this.store.setState({ current: (index + matches.length) % matches.length });
    this.reveal();
    if (!takesFocus || !this.surface) return;
    if (isSource(this.surface)) this.surface.focus({ preventScroll: true });
    else this.putCaret()?.();
  }

  /** Leads to the match that is shown, where the caret is already. */
  enter(): void {
    if (this.store.getState().matches.length > 0) enterSurface(this.surface);
  }

  /** After an edit nothing is selected or scrolled: the next key would land on a match, and replace it. */
  catchUpSoon(): void {
    clearTimeout(this.timer);
    if (this.query !== '') this.timer = setTimeout(() => this.catchUp(), QUIET_MS);
  }

  private catchUp(): void {
    if (this.query === '') return;
    const { current } = this.store.getState();
    const surface = findSurface(this.getContainer());
    const isEdited = surface && isSource(surface) ? surface.value !== this.searchedSource : this.isOutdated;
    if (surface === this.surface && !isEdited) return;
    this.twin?.remove();
    this.find(current);
  }

  private find(wanted: number): void {
    const surface = this.query === '' ? undefined : findSurface(this.getContainer());
    const matches = surface ? findMatches(surface, this.query) : [];
    const current = Math.max(0, Math.min(wanted, matches.length - 1));
    if (surface !== this.surface || matches.length === 0) this.twin?.remove();
    this.surface = surface;
    this.searchedSource = surface && isSource(surface) ? surface.value : '';
    this.isOutdated = false;
    this.store.setState({ matches, current });

    clearSearchHighlights();
    if (!surface || isSource(surface)) return;
    paintHighlight(NOTE_SEARCH_HIGHLIGHT, matches);
    paintHighlight(NOTE_SEARCH_ACTIVE_HIGHLIGHT, matches.slice(current, current + 1));
  }

  private putCaret(): (() => void) | undefined {
    const { matches, current } = this.store.getState();
    const match = matches[current];
    const { node, endNode = node, end } = match ?? {};
    return endNode?.isConnected && end !== undefined ? putCaret(endNode, end) : undefined;
  }

  /** In the source a match is selected, and the next key would replace it. */
  private dropSelection(): void {
    const { matches, current } = this.store.getState();
    const { start, end } = matches[current] ?? {};
    if (!this.surface || !isSource(this.surface) || end === undefined) return;
    const { selectionStart, selectionEnd } = this.surface;
    if (selectionStart === start && selectionEnd === end) this.surface.setSelectionRange(end, end);
  }

  private reveal(): void {
    const { surface } = this;
    const { matches, current } = this.store.getState();
    const match = matches[current];
    if (!surface || !match) return;
    if (!isSource(surface)) {
      paintHighlight(NOTE_SEARCH_ACTIVE_HIGHLIGHT, [match]);
      scrollToMiddle(match, surface);
      // Who closes the panel writes on where they look.
      if (!surface.contains(document.activeElement)) this.putCaret();
    } else if (document.activeElement !== surface) {
      if (this.twin?.area !== surface) this.twin = new SourceTwin(surface);
      this.twin.show({ start: match.start, end: match.end });
    }
  }
}

/** The middle of a block that is higher than the view may be far from the match. */
function scrollToMiddle(match: Match, surface: Surface): void {
  const behavior = prefersReducedMotion() ? 'auto' : 'smooth';
  const block = match.node.parentElement;
  const scroller = surface.closest('[data-zezar-scroll-source]');
  if (!block || !scroller || block.getBoundingClientRect().height <= scroller.clientHeight) {
    block?.scrollIntoView({ behavior, block: 'center' });
    return;
  }
  const view = scroller.getBoundingClientRect();
  scroller.scrollBy({ behavior, top: measureStretch(match).top - view.top - view.height / 2 });
}
