import { attr, descendants, type XmlDocument, type XmlElement } from '../../../../utils/xml';
import { type CountedItem, type Level, LevelCounter } from '../numbering/LevelCounter';

interface Place {
  /** Lists of one kind are counted together, until one is told to start anew. */
  readonly kind: string;
  readonly list: string;
  readonly depth: number;
}

export interface ItemNumber extends Place, CountedItem {
  /** One without a number or a dot is a paragraph, and a further one of the item before it where it stands as far in. */
  readonly sign: 'shown' | 'none' | 'none, but indented';
}

/** Counts the numbered paragraphs of a Word file, which holds no numbers, only what belongs to which list. */
export class ListNumbers {
  private readonly lists = new Map<string, XmlElement>();
  private readonly places = new Map<string, Place>();
  /** By kind. */
  private readonly counters = new Map<string, LevelCounter>();
  private readonly unmarked = new Map<string, ReadonlyMap<number, ItemNumber['sign']>>();
  private readonly begun = new Set<string>();

  constructor(numbering: XmlDocument | null, styles: XmlDocument | null) {
    const kinds = new Map(
      descendants(numbering, 'abstractNum').map((kind) => [attr(kind, 'abstractNumId') ?? '', kind]),
    );
    for (const [id, kind] of kinds) {
      this.counters.set(id, new LevelCounter(readLevels(kind)));
      this.unmarked.set(id, findUnmarked(kind));
    }
    for (const list of descendants(numbering, 'num')) {
      const id = attr(list, 'numId') ?? '';
      const kind = valueIn(list, 'abstractNumId') ?? '';
      this.lists.set(id, list);
      for (const level of descendants(kinds.get(kind), 'lvl')) {
        const style = valueIn(level, 'pStyle');
        if (style) this.places.set(style, { kind, list: id, depth: readDepth(attr(level, 'ilvl')) });
      }
    }
    const styleOf = new Map(
      descendants(styles, 'style').map((style) => [attr(style, 'styleId') ?? '', style]),
    );
    for (const id of styleOf.keys()) {
      const place = this.findPlaceOfStyle(id, styleOf);
      if (place) this.places.set(id, place);
    }
  }

  /** Some writers name the list in the style only. A style has that of the one that it is based on. */
  private findPlaceOfStyle(first: string, styleOf: ReadonlyMap<string, XmlElement>): Place | undefined {
    const seen = new Set<string>();
    for (let id: string | undefined = first; id && !seen.has(id); id = valueIn(styleOf.get(id), 'basedOn')) {
      seen.add(id);
      const known = this.places.get(id);
      if (known) return known;
      const [membership] = descendants(styleOf.get(id), 'numPr');
      const list = valueIn(membership, 'numId');
      if (list !== undefined) return this.placeIn(list, valueIn(membership, 'ilvl'));
    }
    return undefined;
  }

  /** Takes a paragraph's properties as they stand in the file. Undefined for one that belongs to no list. */
  next(properties: string): ItemNumber | undefined {
    const place = this.findPlace(properties);
    if (!place) return undefined;
    const { kind, list, depth } = place;
    const counter = this.counters.get(kind) ?? new LevelCounter(new Map());
    this.counters.set(kind, counter);
    if (!this.begun.has(list)) this.begin(list, counter);
    return { ...place, ...counter.next(depth), sign: this.unmarked.get(kind)?.get(depth) ?? 'shown' };
  }

  private findPlace(properties: string): Place | undefined {
    const read = (name: string) => new RegExp(`<w:${name}\\s[^>]*?w:val="([^"]*)"`).exec(properties)?.[1];
    const list = read('numId');
    if (list === undefined) return this.places.get(read('pStyle') ?? '');
    return this.placeIn(list, read('ilvl'));
  }

  private placeIn(list: string, level: string | undefined): Place | undefined {
    const kind = valueIn(this.lists.get(list), 'abstractNumId');
    return kind === undefined ? undefined : { kind, list, depth: readDepth(level) };
  }

  private begin(list: string, counter: LevelCounter): void {
    this.begun.add(list);
    for (const override of descendants(this.lists.get(list), 'lvlOverride')) {
      const start = valueIn(override, 'startOverride');
      if (start !== undefined) counter.startAt(readDepth(attr(override, 'ilvl')), Number(start));
    }
  }
}

function readLevels(kind: XmlElement): ReadonlyMap<number, Level> {
  const levels = descendants(kind, 'lvl').map((level) => {
    const text = valueIn(level, 'lvlText') ?? '';
    const format = valueIn(level, 'numFmt') ?? 'decimal';
    return {
      depth: readDepth(attr(level, 'ilvl')),
      start: Number(valueIn(level, 'start') ?? 1),
      // Without a number, the sign can be a word: "Note:".
      format: format === 'none' && text && !text.includes('%') ? 'decimal' : format,
      text,
      isLegal: descendants(level, 'isLgl').length > 0,
    };
  });
  return new Map(levels.map((level) => [level.depth, level]));
}

function findUnmarked(kind: XmlElement): ReadonlyMap<number, ItemNumber['sign']> {
  const levels = descendants(kind, 'lvl').filter(
    (level) => valueIn(level, 'lvlText')?.trim() === '' && valueIn(level, 'lvlPicBulletId') === undefined,
  );
  return new Map(
    levels.map((level) => {
      const isIndented = Number(attr(descendants(level, 'ind')[0], 'left')) > 0;
      return [readDepth(attr(level, 'ilvl')), isIndented ? 'none, but indented' : 'none'];
    }),
  );
}

/** Word has nine levels. Counting billions of them would take minutes. */
function readDepth(level: string | null | undefined): number {
  return /^[0-8]$/.test(level ?? '') ? Number(level) : 0;
}

function valueIn(parent: XmlElement | undefined, name: string): string | undefined {
  return attr(descendants(parent, name)[0], 'val') ?? undefined;
}
