import type { AgreedTodoTable } from '../../../dao/todos/AgreedTodoTable';
import type { ListedTodo } from '../records';
import { calculateHash } from '../utils/hash';
import { parseTimestamp } from './times';

/** Todos in the very texts in which the server's list holds them, by their ids. */
type Texts = ReadonlyMap<string, string>;

/** A pass looks several times at lists of thousands. */
const texts = new WeakMap<ListedTodo, string>();

export function textOf(todo: ListedTodo): string {
  const known = texts.get(todo);
  if (known !== undefined) return known;
  const text = JSON.stringify(todo);
  texts.set(todo, text);
  return text;
}

/**
 * What this device and the server last had in common. Beside it shows which fields of a todo each side has changed since.
 * Whoever wrote a later list had seen this one, or had it from somebody who had.
 */
export class AgreedTodos {
  /** The fingerprint of the server's file, once this engine has read or written one. */
  private file?: string;

  constructor(private readonly table: AgreedTodoTable) {}

  /** Whether the server's file still holds the list that was agreed on. */
  isStored(file: string): boolean {
    return calculateHash(file) === this.file;
  }

  /** Of a list that was just read from the server. One that was sent by a pass that broke off may have arrived. */
  findBases(listed: readonly ListedTodo[]): Texts {
    const rows = this.table.list();
    const sent = rows.flatMap(({ sync_id, sent: text }) => (text === null ? [] : [[sync_id, text] as const]));
    const agreed = rows.flatMap(({ sync_id, todo }) => (todo === null ? [] : [[sync_id, todo] as const]));
    return new Map(hasArrived(new Map(sent), listed) ? [...agreed, ...sent] : agreed);
  }

  isEmpty(): boolean {
    return this.table.isEmpty();
  }

  /** Call it before the list is sent. Answers which todos the server's list loses by that. */
  announce(listed: readonly ListedTodo[]): readonly string[] {
    this.file = undefined;
    this.table.forgetSent();
    const agreed = new Map(this.table.list().map(({ sync_id, todo }) => [sync_id, todo]));
    for (const todo of listed) {
      if (agreed.get(todo.id) !== textOf(todo)) this.table.setSent(todo.id, textOf(todo));
      agreed.delete(todo.id);
    }
    return [...agreed.keys()];
  }

  /** Call it once the server has the list that was announced last. */
  confirm(listed: readonly ListedTodo[], lost: readonly string[]): void {
    this.table.confirmSent();
    for (const id of lost) this.table.delete(id);
    this.file = toFile(listed);
  }

  /** Call it once this device has all that the server's list says. */
  settle(listed: readonly ListedTodo[]): void {
    const rows = this.table.list();
    const known = new Map(rows.map(({ sync_id, todo, sent }) => [sync_id, sent === null ? todo : null]));
    for (const todo of listed) {
      if (known.get(todo.id) !== textOf(todo)) this.table.set(todo.id, textOf(todo));
      known.delete(todo.id);
    }
    for (const id of known.keys()) this.table.delete(id);
    this.file = toFile(listed);
  }

  /** For another server, or one that has lost its list. */
  forget(): void {
    this.file = undefined;
    this.table.clear();
  }
}

function toFile(listed: readonly ListedTodo[]): string {
  return calculateHash(`[${listed.map(textOf).join(',')}]`);
}

/** Others may have changed some of them since, and whoever did has given it a later time. */
function hasArrived(sent: Texts, listed: readonly ListedTodo[]): boolean {
  const found = listed.filter(({ id }) => sent.has(id));
  const isAsSent = (todo: ListedTodo) => sent.get(todo.id) === textOf(todo);
  const isLater = (todo: ListedTodo) =>
    parseTimestamp(todo.updated_at) > parseTimestamp(JSON.parse(sent.get(todo.id) ?? '').updated_at);
  return (
    found.length === sent.size &&
    found.some(isAsSent) &&
    found.every((todo) => isAsSent(todo) || isLater(todo))
  );
}
