import { parseTags } from '../../../common/parseTags';
import { textsOfTodo } from '../../../common/textsOfTodo';
import type { StoredTime } from '../../../common/types/stored';
import type { TodoColumns, TodoRecord, TodoTexts } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { RepeatUtils } from '../../utils/repeatUtils';
import { storedNow } from '../../utils/time/storedTime';
import { isOpen, isScheduled } from './completion';
import { keepOthersTexts, TEXT_NAMES } from './mergeTexts';
import { addKnown, addSent, ProgramMemory } from './ProgramMemory';

type KnownTexts = Partial<TodoTexts>;

/** From this a program knows whether a todo is done. */
interface SeenTodo {
  readonly todo: TodoRecord;
  readonly at: StoredTime;
}

/**
 * What widgets, plugins and MCP clients know of todos: what they were given, or have written since. The answer to a write
 * doesn't count. Many go on from their own copy, and the user may have changed the todo since.
 */
export class ReadTodos {
  private readonly fields = new ProgramMemory<TodoColumns>();
  private readonly seen = new ProgramMemory<SeenTodo>();

  constructor(private readonly todos: TodoDAO) {}

  remember(program: string, todos: readonly TodoRecord[]): void {
    for (const todo of todos) {
      this.fields.set(program, todo.id, { ...todo, ...textsOfTodo(todo) });
      this.see(program, todo);
    }
  }

  /** For who may read nothing else. */
  rememberOutline(program: string, todo: TodoRecord): void {
    const { id, content, focus_time_seconds } = todo;
    this.fields.set(program, id, addKnown(this.fields.get(program, id), { content, focus_time_seconds }));
    this.see(program, todo);
  }

  /** For a program that starts anew. */
  forget(program: string): void {
    this.fields.forget(program);
    this.seen.forget(program);
  }

  /** All of a new todo is the program's own. */
  noteCreated(program: string, todo: TodoRecord): void {
    this.todos.keepOwnTexts(todo.id, program, textsOfTodo(todo));
    this.remember(program, [todo]);
  }

  /** Who ticks a todo has been told whether that is done now. */
  see(program: string, todo: TodoRecord): void {
    this.seen.set(program, todo.id, { todo, at: storedNow() });
  }

  /**
   * Whether the program wants the todo done or open, if it means to change that. Without `isDone` it wants the other state than
   * it has seen. Nothing where the user was quicker, also when the todo has come again since.
   */
  findWish(program: string, todo: TodoRecord, isDone?: boolean): boolean | undefined {
    const seen = this.seen.get(program, todo.id);
    const wasOpen = isOpen(seen?.todo ?? todo);
    const wish = isDone ?? wasOpen;
    const isNew = isOpen(todo) === wish && wasOpen === wish;
    return isNew && !(seen && wish && this.wasDoneSince(seen, todo)) ? wish : undefined;
  }

  /**
   * Lets the program change a todo. `write` gets what it has really changed, with what others have written in the same texts,
   * and whether that makes the todo done or open.
   */
  join<Written extends TodoRecord | null>(
    program: string,
    todo: TodoRecord,
    changes: TodoColumns,
    write: (columns: TodoColumns, isDone?: boolean) => Written,
  ): Written {
    const { id } = todo;
    const { is_completed, ...fields } = changes;
    const isAlone = Object.values(fields).every((value) => value === undefined);
    // The record of a repeating todo says that it isn't done also after today's tick, and programs send whole records back.
    const isMeant = is_completed !== undefined && (is_completed || isAlone || !isScheduled(todo));
    const isDone = isMeant ? this.findWish(program, todo, Boolean(is_completed)) : undefined;

    const before = textsOfTodo(todo);
    const own = this.todos.findOwnTexts(id, program) ?? { ...before, description: '', tags: '' };
    const known = this.fields.get(program, id);
    const sent = pickTexts(fields);
    const joined = keepOthersTexts(
      sent,
      { ...guessBase(sent, before, own), ...pickTexts(known ?? {}) },
      todo,
    );
    const columns = {
      ...leaveOutKnown(fields, known),
      ...leaveOutReplaced(pickTexts(joined), sent, own),
      ...(isDone !== undefined && { is_completed }),
    };
    const written = this.todos.inTransaction(() => {
      const answer = write(columns, isDone);
      if (Object.keys(sent).length > 0) this.todos.keepOwnTexts(id, program, findOwn(sent, before, own));
      return answer;
    });
    this.fields.set(program, id, addSent(known, { ...fields, ...sent }, { written, joined: TEXT_NAMES }));
    if (written && (isDone !== undefined || (isMeant && isAlone))) this.see(program, written);
    return written;
  }

  /** A repeating todo, or a subtask of one, is open again by now. */
  private wasDoneSince({ todo: before, at }: SeenTodo, todo: TodoRecord): boolean {
    if (isScheduled(todo)) {
      const known = RepeatUtils.parseCompletions(before.completions);
      return RepeatUtils.parseCompletions(todo.completions).some((day) => !known.includes(day));
    }
    const stored = this.todos.findById(todo.id);
    return Boolean(stored?.is_completed && stored.completed_at && stored.completed_at >= at);
  }
}

const DATES: readonly string[] = ['due_date', 'end_date', 'next_due_date'] satisfies (keyof TodoColumns)[];

/** What comes back as it was read is no change. A date may come in another form. */
function leaveOutKnown(sent: TodoColumns, known: TodoColumns = {}): TodoColumns {
  const read = new Map<string, unknown>(Object.entries(known));
  const toMoment = (date: unknown) => typeof date === 'string' && RepeatUtils.toLocalNaive(date);
  const isKnown = (name: string, value: unknown) =>
    read.has(name) &&
    (value === read.get(name) ||
      (DATES.includes(name) && Boolean(value) && toMoment(value) === toMoment(read.get(name))));
  return Object.fromEntries(Object.entries(sent).filter(([name, value]) => !isKnown(name, value)));
}

function pickTexts({ content, description, tags }: TodoColumns): KnownTexts {
  return {
    ...(content !== undefined && { content }),
    ...(description !== undefined && { description: description ?? '' }),
    ...(tags !== undefined && { tags: tags ?? '' }),
  };
}

/** Without having read a todo, a program may replace what it has written there itself. To all else it can only add. */
function guessBase(sent: KnownTexts, before: TodoTexts, own: TodoTexts): TodoTexts {
  const isKnown: Test = (name, part) => has(own, name, part) || has(sent, name, part);
  return { content: own.content, ...filterParts(before, isKnown) };
}

/** Where both have written in one place, this holds both, and so the program's own former lines too. */
function leaveOutReplaced(joined: KnownTexts, sent: KnownTexts, own: TodoTexts): KnownTexts {
  if (joined.description === undefined) return joined;
  const isLeft = (line: string) =>
    line.trim() === '' || has(sent, 'description', line) || !has(own, 'description', line);
  return { ...joined, description: joined.description.split('\n').filter(isLeft).join('\n') };
}

/** Who sends back what it has read hasn't written the user's lines in it. */
function findOwn(sent: KnownTexts, before: TodoTexts, own: TodoTexts): TodoTexts {
  const isOwn: Test = (name, part) => has(own, name, part) || !has(before, name, part);
  return { content: sent.content ?? own.content, ...filterParts({ ...own, ...sent }, isOwn) };
}

type Test = (name: 'description' | 'tags', part: string) => boolean;

const has = ({ description = '', tags = '' }: KnownTexts, name: 'description' | 'tags', part: string) =>
  (name === 'tags' ? parseTags(tags) : description.split('\n')).includes(part);

function filterParts({ description, tags }: TodoTexts, test: Test): Pick<TodoTexts, 'description' | 'tags'> {
  return {
    description: description
      .split('\n')
      .filter((line) => test('description', line))
      .join('\n'),
    tags: parseTags(tags)
      .filter((tag) => test('tags', tag))
      .join(','),
  };
}
