import { StoredItem } from './StoredItem';

/**
 * The things of one kind that were cut last, and whether each has a place in a text again. All windows share them, as they do the
 * clipboard, which outlives a window, too.
 */
export class CutThings {
  private readonly item: StoredItem;

  constructor(name: string) {
    this.item = new StoredItem({ name });
  }

  /** For each edit of the user: what has a place in the text before and after it. */
  readonly follow = (before: Iterable<string>, after: Iterable<string>, isCut = false): void => {
    const [former, present] = [new Set(before), new Set(after)];
    const gone = [...former].filter((reference) => !present.has(reference));
    const come = [...present].filter((reference) => !former.has(reference));
    if (gone.length + come.length === 0) return;
    const isNew = isCut && gone.length > 0;
    const cut = isNew ? Object.fromEntries(gone.map((name) => [name, false])) : this.item.read();
    if (!cut) return;
    const places = new Map(Object.entries(cut));
    for (const reference of gone) if (places.has(reference)) places.set(reference, false);
    for (const reference of come) if (places.has(reference)) places.set(reference, true);
    this.item.store(Object.fromEntries(places));
  };

  /** Whether it was cut and stands in a text again: what is pasted of it now is a copy. */
  readonly hasPlaceAgain = (reference: string): boolean => this.item.read()?.[reference] === true;

  /** Whether it stands nowhere until it is pasted. */
  readonly isOnItsWay = (reference: string): boolean => this.item.read()?.[reference] === false;

  /** For something new that is about to get its first place. */
  readonly expect = (reference: string): void => {
    const waiting = Object.entries(this.item.read() ?? {}).filter(([, hasPlace]) => hasPlace === false);
    this.item.store({ ...Object.fromEntries(waiting), [reference]: false });
  };
}
