import {
  attr,
  descendants,
  elementChildren,
  localName,
  type XmlDocument,
  type XmlElement,
} from '../../../../utils/xml';
import { type CountedItem, isInWords, type Level, LevelCounter } from '../numbering/LevelCounter';

/** By how the format's first number is written. */
const FORMATS: ReadonlyMap<string, string> = new Map([
  ['1', 'decimal'],
  ['0', 'decimalZero'],
  ['a', 'lowerLetter'],
  ['A', 'upperLetter'],
  ['i', 'lowerRoman'],
  ['I', 'upperRoman'],
  ['一', 'chineseCounting'],
  ['壹', 'chineseLegalSimplified'],
  ['甲', 'ideographTraditional'],
  ['①', 'decimalEnclosedCircle'],
]);

/** The highest level of a list. */
const LEVELS = 10;

interface OpenList {
  readonly counter: LevelCounter;
  readonly depth: number;
  readonly style: string | null;
}

interface Place {
  readonly list?: OpenList;
  /** In a table or a text box that belongs to a paragraph, there are no lists. */
  readonly isText?: boolean;
}

const TEXTS = new Set(['table-cell', 'p']);

/** Counts the items of an OpenDocument text's lists, and its headings: the file holds only how that is done. */
export class ItemNumbers {
  private readonly styles = new Map<string, ReadonlyMap<number, Level>>();
  private readonly headings: LevelCounter;
  /** By their list's name and by its style: another list may go on with them. */
  private readonly counters = new Map<string, LevelCounter>();
  private readonly numbers = new Map<XmlElement, number>();
  private readonly signs = new Map<XmlElement, string>();
  /** While no other text has followed it. */
  private lastItem: XmlElement | undefined;

  constructor(documents: readonly (XmlDocument | null)[]) {
    const find = (name: string) => documents.flatMap((document) => descendants(document, name));
    for (const style of find('list-style')) this.styles.set(attr(style, 'name') ?? '', readLevels(style));
    this.headings = new LevelCounter(readLevels(find('outline-style')[0]));
  }

  /** Undefined for an item with a dot. */
  of(item: XmlElement): number | undefined {
    return this.numbers.get(item);
  }

  /** Behind the number: a note takes two lists in a row for one, and counts on unless they differ by it. */
  signOf(item: XmlElement): string {
    return this.signs.get(item) ?? '.';
  }

  /** Writes out the numbers that a list of Markdown can't show, and makes paragraphs of their items. */
  count(parent: XmlElement, place: Place = {}): void {
    for (const child of elementChildren(parent)) {
      const name = localName(child);
      if (name !== 'list' && (child.textContent?.trim() || descendants(child, 'image').length > 0))
        this.lastItem = undefined;
      if (name === 'list') this.countList(child, place);
      else if (name === 'h' && !place.list) this.countHeading(child);
      else this.count(child, TEXTS.has(name) ? { isText: true } : place);
    }
  }

  private countHeading(heading: XmlElement): void {
    if (attr(heading, 'is-list-header') === 'true') return;
    const { label } = this.headings.next((readNumber(heading, 'outline-level') ?? 1) - 1);
    if (heading.textContent?.trim()) writeLabel(heading, label);
  }

  private countList(list: XmlElement, { list: outer, isText: isInText = false }: Place): void {
    const opened = this.open(list, outer);
    const before = this.lastItem;
    const labels = new Map<XmlElement, string>();
    let isText = isInText;
    for (const item of elementChildren(list)) {
      const [first] = elementChildren(item);
      // Without a text of its own, an item only holds a deeper list.
      if (first && localName(item) === 'list-item' && localName(first) !== 'list') {
        const { number, label } = countItem(item, opened);
        labels.set(first, label);
        if (label) this.numbers.set(item, number);
        isText ||= localName(first) === 'h' || isInWords(label);
      }
      this.count(item, { list: opened, isText: isInText });
      // The deeper list has become text.
      isText ||= elementChildren(item)[0] !== first;
    }
    if (!isText) {
      this.findSigns(list, before);
      return;
    }
    for (const [paragraph, label] of labels) writeLabel(paragraph, label);
    for (const paragraph of elementChildren(list).flatMap(elementChildren))
      list.parentNode?.insertBefore(paragraph, list);
    list.parentNode?.removeChild(list);
  }

  private findSigns(list: XmlElement, itemBefore: XmlElement | undefined): void {
    const numbered = elementChildren(list).filter((item) => this.numbers.has(item));
    // Dots part two lists, too.
    let before = numbered.length > 0 ? itemBefore : undefined;
    for (const item of numbered) {
      if (before) {
        const sign = this.signOf(before);
        const goesOn = this.of(item) === (this.of(before) ?? 0) + 1;
        this.signs.set(item, goesOn ? sign : sign === '.' ? ')' : '.');
      }
      before = item;
    }
    this.lastItem = before;
  }

  private open(list: XmlElement, outer: OpenList | undefined): OpenList {
    const style = attr(list, 'style-name') ?? outer?.style ?? '';
    const depth = outer ? outer.depth + 1 : 0;
    if (outer?.style === style) return { ...outer, depth };
    const goesOn = attr(list, 'continue-numbering') === 'true';
    const former = this.counters.get(attr(list, 'continue-list') ?? (goesOn ? style : ''));
    const counter = former ?? new LevelCounter(this.styles.get(style) ?? new Map());
    for (const name of [attr(list, 'id'), style]) if (name) this.counters.set(name, counter);
    return { counter, depth, style };
  }
}

function countItem(item: XmlElement, { counter, depth }: OpenList): CountedItem {
  const start = readNumber(item, 'start-value');
  if (start !== undefined) counter.startAt(depth, start);
  return counter.next(depth);
}

function writeLabel(paragraph: XmlElement, label: string): void {
  const text = label && paragraph.ownerDocument?.createTextNode(`${label} `);
  if (text) paragraph.insertBefore(text, paragraph.firstChild);
}

function readLevels(style: XmlElement | undefined): ReadonlyMap<number, Level> {
  return new Map(
    elementChildren(style).map((level) => {
      const depth = (readNumber(level, 'level') ?? 1) - 1;
      const [first] = attr(level, 'num-format') ?? '';
      const format = first === undefined ? 'none' : (FORMATS.get(first) ?? 'decimal');
      return [depth, { start: readNumber(level, 'start-value') ?? 1, format, text: readText(level, depth) }];
    }),
  );
}

/** Newer files say how the numbers of several levels stand together. */
function readText(level: XmlElement, depth: number): string {
  const text = attr(level, 'num-list-format');
  if (text !== null) return text.replace(/(%\d+)%/g, '$1');
  const count = Math.min(readNumber(level, 'display-levels') ?? 1, depth + 1, LEVELS);
  const numbers = Array.from({ length: count }, (_, index) => `%${depth + 2 - count + index}`);
  return (attr(level, 'num-prefix') ?? '') + numbers.join('.') + (attr(level, 'num-suffix') ?? '');
}

function readNumber(element: XmlElement, name: string): number | undefined {
  const value = attr(element, name);
  return value !== null && /^\d{1,9}$/.test(value) ? Number(value) : undefined;
}
