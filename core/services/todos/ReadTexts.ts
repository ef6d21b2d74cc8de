import { parseTags } from '../../../common/parseTags';
import { textsOfTodo } from '../../../common/textsOfTodo';
import type { TodoColumns, TodoRecord, TodoTexts } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { keepOthersTexts } from './mergeTexts';
import { ProgramMemory } from './ProgramMemory';

type KnownTexts = Partial<TodoTexts>;

/**
 * What widgets, plugins and MCP clients know of the texts of todos: what they were given, or have written since. The answer to
 * a write doesn't count. Many go on from their own text, which the user may have added to.
 */
export class ReadTexts {
  private readonly texts = new ProgramMemory<KnownTexts>();

  constructor(private readonly todos: TodoDAO) {}

  remember(program: string, todos: readonly TodoRecord[]): void {
    for (const todo of todos) this.texts.set(program, todo.id, textsOfTodo(todo));
  }

  /** For who may read nothing else. */
  rememberName(program: string, { id, content }: TodoRecord): void {
    this.texts.set(program, id, { ...this.texts.get(program, id), content });
  }

  /** For a program that starts anew. */
  forget(program: string): void {
    this.texts.forget(program);
  }

  /** All of a new todo is the program's own. */
  noteCreated(program: string, todo: TodoRecord): void {
    this.todos.keepOwnTexts(todo.id, program, textsOfTodo(todo));
    this.remember(program, [todo]);
  }

  /** Lets the program change a todo. `write` gets the new texts, with what others have written in them. */
  join<Written>(
    program: string,
    todo: TodoRecord,
    changes: TodoColumns,
    write: (texts: KnownTexts) => Written,
  ): Written {
    const { id } = todo;
    const before = textsOfTodo(todo);
    const own = this.todos.findOwnTexts(id, program) ?? { ...before, description: '', tags: '' };
    const known = this.texts.get(program, id);
    const sent = pickTexts(changes);
    const joined = keepOthersTexts(sent, { ...guessBase(sent, before, own), ...known }, todo);
    const written = this.todos.inTransaction(() => {
      const answer = write(leaveOutReplaced(pickTexts(joined), sent, own));
      if (Object.keys(sent).length > 0) this.todos.keepOwnTexts(id, program, findOwn(sent, before, own));
      return answer;
    });
    this.texts.set(program, id, { ...known, ...sent });
    return written;
  }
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
