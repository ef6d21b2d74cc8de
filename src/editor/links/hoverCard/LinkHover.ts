import type { PageNote } from '../../../../common/types/notes/note';
import { findLinkedNote } from '../../../markdown/links/findWikiTarget';
import { readLinkText } from '../../../markdown/links/readLinkText';
import { readAllNotes } from '../../../store/main/notes/AllNotes';
import { useStore } from '../../../store/useStore';
import type { LinkPlace } from './placeHoverCard';

export const HOVER_CARD_OPEN_DELAY_MS = 280;
export const HOVER_CARD_CLOSE_DELAY_MS = 180;

const LINK = 'a[data-wiki-target]';
const CARD = '[data-wiki-hover-card]';
const IN_THE_WAY = '[data-editor-context-menu], [data-wiki-suggestion-popup]';

export interface HoveredLink {
  readonly anchor: LinkPlace;
  readonly target: string;
  readonly section: string;
  readonly isTrashed: boolean;
  /** Missing when no note has the title. */
  readonly note?: PageNote;
}

/** Follows the pointer over the wiki links of the page, and tells on which one it rests. */
export class LinkHover {
  private shownLink: Element | null = null;
  private timer?: ReturnType<typeof setTimeout>;
  /** Counts the changes of mind: the notes may arrive after the pointer has gone on. */
  private turn = 0;

  constructor(private readonly show: (hovered: HoveredLink | null) => void) {}

  /** Answers how to end it. */
  start(): () => void {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener('mouseover', (event) => this.enter(event), options);
    document.addEventListener('mouseout', (event) => this.leave(event), options);
    document.addEventListener('contextmenu', this.close, options);
    // The link goes away with its note, and then never tells that the pointer has left.
    document.addEventListener('mousedown', ({ target }) => closest(target, LINK) && this.close(), options);
    return () => {
      listening.abort();
      this.cancel();
    };
  }

  readonly cancel = (): void => {
    this.turn += 1;
    clearTimeout(this.timer);
  };

  readonly closeSoon = (): void => {
    this.cancel();
    this.timer = setTimeout(this.close, HOVER_CARD_CLOSE_DELAY_MS);
  };

  readonly close = (): void => {
    this.cancel();
    this.shownLink = null;
    this.show(null);
  };

  private enter({ target }: MouseEvent): void {
    if (this.shownLink?.isConnected === false && !closest(target, CARD)) this.close();
    const link = closest(target, LINK);
    if (!link || document.querySelector(IN_THE_WAY)) return;
    // A link to a section of its own note has no card; that of another link goes on closing.
    if (!link.getAttribute('data-wiki-target')) return;
    this.cancel();
    if (link !== this.shownLink) this.timer = setTimeout(() => this.open(link), HOVER_CARD_OPEN_DELAY_MS);
  }

  private leave({ target, relatedTarget }: MouseEvent): void {
    if (closest(target, LINK) && !closest(relatedTarget, CARD)) this.closeSoon();
  }

  private async open(element: HTMLElement): Promise<void> {
    const { turn } = this;
    try {
      const link = readLinkText(element);
      const found = findLinkedNote(await readAllNotes(), link);
      const isTrashed =
        !found.note && findLinkedNote(await useStore.getState().loadTrash(), link).note !== undefined;
      if (turn !== this.turn || !element.isConnected) return;
      this.shownLink = element;
      this.show({ anchor: element.getBoundingClientRect(), isTrashed, ...found });
    } catch (error) {
      console.warn('[WikiLinkHoverCard] 读取笔记失败:', error);
    }
  }
}

function closest(target: EventTarget | null, selector: string): HTMLElement | null {
  return target instanceof Element ? target.closest<HTMLElement>(selector) : null;
}
