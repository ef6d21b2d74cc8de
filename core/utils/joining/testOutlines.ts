/*
 * Makes random notes and random edits to test the joining of two copies. A base comes from
 * `create`, each side from `copy`, and `change` edits a side while noting what it did to which id.
 * `findFaults` then counts every id in the joined text and compares that with the notes of the
 * copies. For this the base has to stay as it was when it was copied.
 */
import type { Random } from '../testRandom';

/** An item or a cell. Its words hold its id, by which it is found in any text. */
interface Piece {
  readonly id: string;
  words: string;
}

interface Item extends Piece {
  isDone: boolean;
  readonly kind: 'numbers' | 'tasks' | 'bullets';
  readonly items: Item[];
}

const WORDS = '买牛奶 写周报 修自行车 给妈妈打电话 整理书架 订机票 看牙医 buy-bread 学习微积分 浇花'.split(
  ' ',
);

/** A note with a list and a table, which one computer changes after the other has taken its copy. */
export class Outline {
  /** What was deleted here, what went with a column, and what was reworded, moved or ticked. */
  readonly removed = new Set<string>();
  readonly cutOff = new Set<string>();
  readonly touched = new Set<string>();
  /**
   * Starts at 0 again in each copy. The name within the id keeps the new pieces of both apart:
   * 〔a1〕, 〔b1〕 and 〔1〕 are three different ones.
   */
  private created = 0;

  private constructor(
    private readonly random: Random,
    private readonly name: '' | 'a' | 'b',
    private readonly items: Item[] = [],
    private readonly rows: Piece[][] = [],
  ) {}

  static create(random: Random): Outline {
    const outline = new Outline(random, '');
    outline.items.push(...outline.createItems(0));
    for (let row = 0; row < 4; row++) outline.rows.push(outline.createRow());
    return outline;
  }

  /**
   * Lists and rows are cloned, so that an edit on one side never shows on the other. The records
   * of changes start empty, and the source of random choices is shared.
   */
  copy(name: 'a' | 'b'): Outline {
    return new Outline(this.random, name, structuredClone(this.items), structuredClone(this.rows));
  }

  /** As the editor writes it. */
  write(): string {
    // The first row serves as the headings, which is why the table changes below keep it in its
    // place.
    const [headings = [], ...rows] = this.rows.map((cells) => cells.map(({ words }) => words));
    const table = [headings, headings.map(() => '---'), ...rows].map((cells) => `| ${cells.join(' | ')} |`);
    return ['清单', writeItems(this.items), table.join('\n')].join('\n\n');
  }

  change(): void {
    if (this.random.below(3) === 0) this.changeTable();
    else this.changeList();
  }

  private changeList(): void {
    const { below, pick } = this.random;
    const list = pick(listAll(this.items));
    const index = below(list.length);
    const [above, item] = [list[index - 1], list[index]];
    if (!item) return;
    switch (pick(['insert', 'delete', 'reword', 'reword', 'move', 'indent', 'tick'] as const)) {
      // A new item takes the kind of its list, because a list of mixed kinds would be written as
      // several.
      case 'insert':
        list.splice(index, 0, this.createItem(item.kind));
        break;
      case 'delete':
        // The last item stays, so no list is emptied and there is something to pick next time.
        if (list.length > 1) this.remove(list.splice(index, 1));
        break;
      case 'reword':
        this.reword(item);
        break;
      case 'move':
        list.splice(index, 1);
        list.splice(below(list.length + 1), 0, item);
        // Everything nested moves along, so it counts as touched too.
        this.touch([item, ...listAll(item.items).flat()]);
        break;
      case 'indent':
        // The first item has none above to go under, and a list of another kind that is already
        // there must not be mixed.
        if (!above || (above.items[0] && above.items[0].kind !== item.kind)) break;
        above.items.push(...list.splice(index, 1));
        this.touch([item]);
        break;
      case 'tick':
        item.isDone = !item.isDone;
        this.touch([item]);
    }
  }

  private changeTable(): void {
    const { below, pick } = this.random;
    const width = this.rows[0]?.length ?? 0;
    // Places start at 1: row 0 holds the headings and is neither reworded, deleted nor pushed
    // down.
    const [place, column, target] = [1 + below(this.rows.length - 1), below(width), below(width)];
    const row = this.rows[place] ?? [];
    switch (
      pick(['reword', 'add row', 'delete row', 'add column', 'delete column', 'move column'] as const)
    ) {
      case 'reword':
        this.reword(row[column]);
        // What is written in a row keeps all of it.
        this.touch(row);
        break;
      case 'add row':
        this.rows.splice(place, 0, this.createRow(width));
        break;
      case 'delete row':
        if (this.rows.length > 3) this.remove(this.rows.splice(place, 1).flat());
        break;
      case 'add column':
        // Each row gets its cell at the same column, or the table would no longer be rectangular.
        for (const cells of this.rows) cells.splice(column, 0, this.createPiece());
        this.touch(this.rows.flat());
        break;
      case 'delete column':
        if (width < 3) break;
        // Kept apart from `removed`: the other side may have written in such a row or column, so
        // `findFaults` accepts these cells once or not at all.
        for (const cells of this.rows) for (const { id } of cells.splice(column, 1)) this.cutOff.add(id);
        break;
      case 'move column':
        // The inner splice runs first, so the target counts in the shortened row: moving column 0
        // to 2 turns A B C into B C A.
        for (const cells of this.rows) cells.splice(target, 0, ...cells.splice(column, 1));
    }
  }

  private reword(piece: Piece | undefined): void {
    // What both have reworded would rightly stand twice.
    const isOwn = piece && Number(/\d+/.exec(piece.id)) % 2 === (this.name === 'a' ? 0 : 1);
    if (!isOwn) return;
    // Words are only added around the old ones, so the id within them stays whole. By the parity
    // above, 〔4〕 is reworded by a alone and 〔5〕 by b alone.
    piece.words = this.random.pick([`${piece.words}和别的`, `先${piece.words}`]);
    this.touched.add(piece.id);
  }

  private touch(pieces: readonly Piece[]): void {
    for (const piece of pieces) this.touched.add(piece.id);
  }

  private remove(items: readonly (Piece | Item)[]): void {
    for (const item of items) {
      this.removed.add(item.id);
      // Nested items vanish with the one that holds them and have to be recorded as well. Cells
      // have no `items`.
      if ('items' in item) this.remove(item.items);
    }
  }

  private createItems(depth: number): Item[] {
    const { below, pick } = this.random;
    const kind = pick(['numbers', 'numbers', 'tasks', 'bullets'] as const);
    // Items at depth 0 and 1 can hold a list, those at depth 2 cannot, which ends the recursion
    // after three levels.
    return Array.from({ length: 2 + below(depth === 0 ? 10 : 3) }, () =>
      this.createItem(kind, depth < 2 && below(4) === 0 ? this.createItems(depth + 1) : []),
    );
  }

  private createItem(kind: Item['kind'], items: Item[] = []): Item {
    return { ...this.createPiece(), kind, items, isDone: false };
  }

  private createRow(width = 3): Piece[] {
    return Array.from({ length: width }, () => this.createPiece());
  }

  private createPiece(): Piece {
    this.created += 1;
    const id = `〔${this.name}${this.created}〕`;
    return { id, words: `${this.random.pick(WORDS)}${id}` };
  }
}

/**
 * Gives the lists themselves, not copies: a splice on one of them changes the outline. Empty ones
 * are left out, as there is no item in them to change.
 */
function listAll(items: Item[]): Item[][] {
  return [items, ...items.flatMap((item) => (item.items.length > 0 ? listAll(item.items) : []))];
}

function writeItems(items: readonly Item[]): string {
  return items
    .map(({ kind, words, isDone, items: inner }, index) => {
      const marker = kind === 'numbers' ? `${index + 1}. ` : '- ';
      const box = kind === 'tasks' ? `[${isDone ? 'x' : ' '}] ` : '';
      // Each level indents all that is below it by the width of its own marker, so deeper lines
      // add up: under "10. " it is four blanks, and two more under a "- " within that.
      const below =
        inner.length > 0 ? `\n${writeItems(inner)}`.replaceAll('\n', `\n${' '.repeat(marker.length)}`) : '';
      return `${marker}${box}${words}${below}`;
    })
    .join('\n');
}

/** What a joined text has too often, or lacks. */
export function findFaults(joined: string, base: Outline, copies: readonly Outline[]): string[] {
  const ids = new Set([base, ...copies].flatMap((outline) => outline.write().match(/〔.*?〕/g) ?? []));
  return [...ids].filter((id) => {
    const count = joined.split(id).length - 1;
    // A copy that never had the id counts as an owner too. So what one side has added has two
    // owners and must appear once.
    const owners = copies.filter(({ removed }) => !removed.has(id));
    // Half of a deleted row or column can have been written anew.
    const isDoubtful =
      copies.some(({ cutOff }) => cutOff.has(id)) || (owners.length === 1 && owners[0]?.touched.has(id));
    // Deleted by one and untouched by the other means 0 times; deleted by one and touched by the
    // other, 0 or 1; deleted by neither, exactly 1.
    return isDoubtful ? count > 1 : count !== (owners.length === copies.length ? 1 : 0);
  });
}
