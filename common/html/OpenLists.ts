import { type HtmlElement, isElement, type Maker } from './dom';

export type ListTag = 'ol' | 'ul';

/** What a program writes line by line. */
export interface ListLine {
  /** Where it stands in the page. */
  readonly place: HtmlElement;
  readonly item: HtmlElement;
  readonly tag: ListTag;
  readonly level: number;
  readonly number?: number | undefined;
}

interface OpenList {
  readonly level: number;
  readonly tag: ListTag;
  readonly list: HtmlElement;
  item: HtmlElement;
  /** The number of the next item. */
  next: number;
}

/** Puts items that come one by one into lists and their inner lists. */
export class OpenLists {
  private open: OpenList[] = [];

  constructor(private readonly maker: Maker) {}

  add({ place, item, tag, level, number }: ListLine): void {
    this.closeBefore(place);
    this.open = this.open.filter(
      (list) =>
        list.level < level ||
        (list.level === level && list.tag === tag && (number === undefined || number === list.next)),
    );
    const last = this.open.at(-1);
    if (last?.level === level) {
      last.list.append(item);
      last.item = item;
      last.next++;
      return;
    }
    const list = this.maker.createElement(tag);
    if (tag === 'ol' && number !== undefined) list.setAttribute('start', `${number}`);
    list.append(item);
    if (last) last.item.append(list);
    else place.before(list);
    this.open.push({ level, tag, list, item, next: (number ?? 1) + 1 });
  }

  /** A line whose number is a word, such as "(a)", belongs to the item above it. */
  addWords(place: HtmlElement, level: number): void {
    this.closeBefore(place);
    this.open = this.open.filter((list) => list.level < level);
    this.open.at(-1)?.item.append(place);
  }

  private closeBefore(place: HtmlElement): void {
    if (findBefore(place) !== this.open[0]?.list) this.open = [];
  }
}

/** What stands just above. Nothing where that is loose text. */
export function findBefore(place: HtmlElement): HtmlElement | undefined {
  let before = place.previousSibling;
  while (before && !isElement(before) && (before.nodeName === '#comment' || !before.textContent?.trim())) {
    before = before.previousSibling;
  }
  return before && isElement(before) ? before : undefined;
}
