import type { AgreedTodoTable } from '../../../dao/todos/AgreedTodoTable';
import type { ListedTodo } from '../records';
import { calculateHash, calculateTodosHash } from '../utils/hash';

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
 * A list that was sent counts only once it is known that others build on it: another device may have written its own over it.
 */
export class AgreedTodos {
  /** The fingerprint of the server's file, once this engine has read or written one. */
  private file?: string;
  /** The last list that came from another device, as long as this engine lives. */
  private fetched: readonly ListedTodo[] = [];
  /** What was forgotten, until another list was taken in or sent. */
  private former: Texts = new Map();

  constructor(private readonly table: AgreedTodoTable) {}

  /** Whether the server's file still holds the list that was agreed on. */
  isStored(file: string): boolean {
    return calculateHash(file) === this.file;
  }

  getAll(): Texts {
    return new Map(
      this.table.list().flatMap(({ sync_id, todo }) => (todo === null ? [] : [[sync_id, todo] as const])),
    );
  }

  isEmpty(): boolean {
    return this.table.isEmpty();
  }

  /** Call it before the list is sent. */
  announce(listed: readonly ListedTodo[]): void {
    this.file = undefined;
    this.former = new Map();
    this.table.forgetSent();
    const agreed = new Map(this.table.list().map(({ sync_id, todo }) => [sync_id, todo]));
    for (const todo of listed) {
      if (agreed.get(todo.id) !== textOf(todo)) this.table.setSent(todo.id, textOf(todo));
      agreed.delete(todo.id);
    }
    for (const id of agreed.keys()) this.table.delete(id);
  }

  /** Call it once the server has the list that was announced last. */
  noteStored(listed: readonly ListedTodo[]): void {
    this.file = toFile(listed);
  }

  /** Whether a list was announced that is not confirmed yet. */
  hasSent(): boolean {
    return this.table.list().some(({ sent }) => sent !== null);
  }

  /** Of the list that was announced last. */
  hashSent(): string {
    return calculateTodosHash(this.table.list().map(({ sent, todo }) => JSON.parse(sent ?? todo ?? '')));
  }

  /** Call it once others build on the list that was announced last. */
  confirmSent(): void {
    this.table.confirmSent();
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
    this.fetched = listed;
    this.former = new Map();
  }

  /** Where nobody knows what both sides had in common: the other one has at least seen its own list. */
  guess(): Texts {
    return new Map(this.fetched.map((todo) => [todo.id, textOf(todo)]));
  }

  /** For a server whose list was written by somebody who hadn't seen the one of this device. */
  doubt(): void {
    this.file = undefined;
    this.table.clear();
  }

  /** For another server, where only this device can have brought what it has done since. */
  getFormer(): Texts {
    return this.former;
  }

  /** For another server, or one that has lost its list. */
  forget(): void {
    this.file = undefined;
    this.fetched = [];
    const forgotten = this.table.clear();
    if (forgotten.length === 0) return; // It was called for this server before.
    this.former = new Map(forgotten.map(({ sync_id, todo, sent }) => [sync_id, sent ?? todo ?? '']));
  }
}

function toFile(listed: readonly ListedTodo[]): string {
  return calculateHash(`[${listed.map(textOf).join(',')}]`);
}
