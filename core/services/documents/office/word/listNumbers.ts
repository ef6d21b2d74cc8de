import { attr, descendants, type XmlDocument, type XmlElement } from '../../../../utils/xml';
import { formatNumber } from './numberFormats';

interface Place {
  /** Lists of one kind are counted together, until one is told to start anew. */
  readonly kind: string;
  readonly list: string;
  readonly depth: number;
}

interface Level {
  readonly start: number;
  readonly format: string;
  /** With "%1" for the number of the first level, and so on. */
  readonly text: string;
  /** "1.1" below "第一章": all of its numbers are digits. */
  readonly isLegal: boolean;
}

export interface ItemNumber extends Place {
  readonly number: number;
  /** As the reader sees it, such as "第一条"; empty for a dot. */
  readonly label: string;
}

/** Counts the numbered paragraphs of a Word file, which holds no numbers, only what belongs to which list. */
export class ListNumbers {
  /** By kind and depth. */
  private readonly levels = new Map<string, Level>();
  private readonly lists = new Map<string, XmlElement>();
  private readonly places = new Map<string, Place>();
  private readonly counts = new Map<string, number[]>();
  private readonly begun = new Set<string>();

  constructor(numbering: XmlDocument | null, styles: XmlDocument | null) {
    const kinds = new Map(
      descendants(numbering, 'abstractNum').map((kind) => [attr(kind, 'abstractNumId'), kind]),
    );
    for (const list of descendants(numbering, 'num')) {
      const id = attr(list, 'numId') ?? '';
      const kind = valueIn(list, 'abstractNumId') ?? '';
      this.lists.set(id, list);
      for (const level of descendants(kinds.get(kind), 'lvl')) {
        const place = { kind, list: id, depth: readDepth(attr(level, 'ilvl')) };
        this.levels.set(`${kind} ${place.depth}`, {
          start: Number(valueIn(level, 'start') ?? 1),
          format: valueIn(level, 'numFmt') ?? 'decimal',
          text: valueIn(level, 'lvlText') ?? '',
          isLegal: descendants(level, 'isLgl').length > 0,
        });
        const style = valueIn(level, 'pStyle');
        if (style) this.places.set(style, place);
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
    const counts = this.counts.get(kind) ?? [];
    this.counts.set(kind, counts);
    if (!this.begun.has(list)) this.begin(list, counts);
    const number = (counts[depth] ?? this.startOf(kind, depth) - 1) + 1;
    // The levels below start anew.
    counts.splice(depth + 1);
    counts[depth] = number;
    return { ...place, number, label: this.labelOf(kind, depth, counts) };
  }

  private startOf(kind: string, depth: number): number {
    return this.levels.get(`${kind} ${depth}`)?.start ?? 1;
  }

  private labelOf(kind: string, depth: number, counts: readonly (number | undefined)[]): string {
    const level = this.levels.get(`${kind} ${depth}`);
    if (!level || ['bullet', 'none'].includes(level.format)) return '';
    return level.text.replace(/%([1-9])/g, (_place, digit: string) => {
      const above = Number(digit) - 1;
      const format = (!level.isLegal && this.levels.get(`${kind} ${above}`)?.format) || 'decimal';
      return formatNumber(counts[above] ?? this.startOf(kind, above), format);
    });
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

  private begin(list: string, counts: number[]): void {
    this.begun.add(list);
    for (const override of descendants(this.lists.get(list), 'lvlOverride')) {
      const start = valueIn(override, 'startOverride');
      if (start !== undefined) counts[readDepth(attr(override, 'ilvl'))] = Number(start) - 1;
    }
  }
}

/** Word has nine levels. Counting billions of them would take minutes. */
function readDepth(level: string | null | undefined): number {
  return /^[0-8]$/.test(level ?? '') ? Number(level) : 0;
}

function valueIn(parent: XmlElement | undefined, name: string): string | undefined {
  return attr(descendants(parent, name)[0], 'val') ?? undefined;
}
