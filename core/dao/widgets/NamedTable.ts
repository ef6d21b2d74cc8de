import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';

/** What a widget and an instance both have. */
type Named = Omit<WidgetInstance, 'widgetId'>;

/** An item as its row or another device describes it. */
export type Described<Item> = Pick<Named, 'id'> & Partial<Item>;

/** Members that are left out stay as they are. `updatedAt` is for callers that know the time of the change better. */
export type Patch<Item> = Partial<Omit<Item, 'id' | 'createdAt'>>;

const MEMBERS = ['id', 'name', 'createdAt', 'updatedAt', 'isDeleted', 'deletedAt'] as const;

/** The widgets, or their instances. Each member has a column of its name, in snake case. */
export class NamedTable<Item extends Named> {
  private readonly members: readonly string[];
  private readonly selected: string;
  private readonly insertion: string;

  constructor(
    private readonly table: string,
    ownMembers: readonly Exclude<keyof Item & string, keyof Named>[],
    private readonly complete: (given: Described<Item>) => Item,
  ) {
    this.members = [...MEMBERS, ...ownMembers];
    this.selected = this.members.map((member) => `${columnOf(member)} AS ${member}`).join();
    this.insertion = `INSERT INTO ${table} (${this.members.map(columnOf).join()})
      VALUES (${this.members.map((member) => `@${member}`).join()})`;
  }

  /** Oldest first. */
  list(db: Database, condition: string, ...values: unknown[]): Item[] {
    const sql = `SELECT ${this.selected} FROM ${this.table} WHERE ${condition} ORDER BY created_at, rowid`;
    const rows = prepareOnce<Described<Item>>(db, sql).all(...values);
    return rows.map((row) => this.complete(row));
  }

  listAll(db: Database, includeDeleted: boolean): Item[] {
    return this.list(db, 'is_deleted = 0 OR ?', Number(includeDeleted));
  }

  get(db: Database, id: string, includeDeleted: boolean): Item | null {
    return this.list(db, 'id = ? AND (is_deleted = 0 OR ?)', id, Number(includeDeleted))[0] ?? null;
  }

  insert(db: Database, given: Partial<Item>): Item {
    const now = Date.now();
    const item = this.complete({ createdAt: now, updatedAt: now, ...given, id: given.id || randomUUID() });
    prepareOnce(db, this.insertion).run(toValues(item));
    return item;
  }

  /** The time of a local change is later than that of the state it replaces, even when the clock went back. */
  update(db: Database, id: string, { updatedAt, ...patch }: Patch<Item>): Item | null {
    const values = toValues(patch);
    const assignments = Object.keys(values).map((member) => `${columnOf(member)} = @${member}, `);
    const row = prepareOnce<Described<Item>>(
      db,
      `UPDATE ${this.table}
       SET ${assignments.join('')} updated_at = coalesce(@updatedAt, max(@now, updated_at + 1))
       WHERE id = @id RETURNING ${this.selected}`,
    ).get({ ...values, id, updatedAt: updatedAt ?? null, now: Date.now() });
    return row ? this.complete(row) : null;
  }

  /** Writes what another device says, times included: synchronisation has decided that it is right. */
  upsert(db: Database, given: Described<Item>): void {
    const replaced = this.members.filter((member) => member !== 'id' && member !== 'createdAt').map(columnOf);
    const assignments = replaced.map((column) => `${column} = excluded.${column}`);
    const sql = `${this.insertion} ON CONFLICT (id) DO UPDATE SET ${assignments.join()}`;
    prepareOnce(db, sql).run(toValues(this.complete(given)));
  }
}

export function completeNamed(given: Described<Named>): Named {
  const updatedAt = given.updatedAt ?? Date.now();
  return {
    id: given.id,
    name: given.name ?? '',
    createdAt: given.createdAt ?? updatedAt,
    updatedAt,
    isDeleted: Boolean(given.isDeleted),
    deletedAt: given.deletedAt ?? null,
  };
}

function columnOf(member: string): string {
  return member.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
}

/** What is given, with 1 or 0 for a yes or no. */
function toValues(item: object): Record<string, unknown> {
  const given = Object.entries(item).filter(([, value]) => value !== undefined);
  return Object.fromEntries(
    given.map(([member, value]) => [member, typeof value === 'boolean' ? Number(value) : value]),
  );
}
