import { EventEmitter } from 'node:events';
import { errorMessage } from '../../../common/errorMessage';
import {
  findOther,
  isNameless,
  readTasks,
  type TaskChange,
  type TaskState,
  writeTask,
} from '../../../common/markdown/taskLines';
import { asOneLine, isInStep, renameInLines, toTodoContent } from '../../../common/markdown/taskNames';
import { readLoneLinks } from '../../../common/markdown/tasks';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { type DatabaseManager, getInstance } from '../../dao/DatabaseManager';
import { NoteDAO } from '../../dao/NoteDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import type { TaskFollower, TaskOptions } from '../../dao/taskFollower';
import type { LinkingTodo } from '../../dao/todos/TodoLists';
import { takeTurns } from '../../utils/time/takeTurns';
import { isOpen, isScheduled, toggleCompletion } from './completion';
import { keepOthersTexts } from './mergeTexts';
import { settleCompletion, subtaskRenewer } from './subtaskTicks';

interface TaskEvents {
  'lines-written': [changes: readonly TaskChange[], noteIds: readonly number[]];
  'todo-changed': [todo: TodoRecord];
}

/**
 * A todo with a line in a note is one thing to its user. The todo is what counts, and the line is its copy in the text: each
 * write of the todo renews the copy, and who edits the copy has edited the todo. After each transaction both say the same.
 */
export class LinkedTasks extends EventEmitter<TaskEvents> implements TaskFollower {
  private readonly notes: NoteDAO;
  private readonly todos: TodoDAO;
  private refusals: string[] = [];

  constructor(private readonly manager: DatabaseManager = getInstance()) {
    super();
    this.notes = new NoteDAO(manager);
    this.todos = new TodoDAO(manager);
    manager.taskFollower = this;
  }

  /** Why ticks and names in a text were put back since the last call. */
  takeRefusals(): readonly string[] {
    const { refusals } = this;
    this.refusals = [];
    return refusals;
  }

  noteEdited(before: string, note: NoteRecord, { tasksOf = 'user' }: TaskOptions = {}): void {
    const { id, content } = note;
    const former = readTasks(before);
    for (const [reference, lines] of readTasks(content)) {
      const todo = this.find(reference);
      const line = todo && findOther(lines, this.stateOf(todo));
      if (!todo || !line) continue;
      const was =
        tasksOf !== 'another time' && (former.get(reference)?.at(-1) ?? this.findFormer(before, line, todo));
      const changes = was ? this.readEdit(todo, { was, line, tasksOf }) : {};
      const changed = Object.keys(changes).length > 0 ? this.todos.update(todo.id, changes) : null;
      if (changed) this.tell(() => this.emit('todo-changed', changed));
      // What the todo can't follow, or isn't to, is put back. A line without words may get others yet: the next day it has its own.
      const isWaiting = (was || tasksOf === 'user') && isNameless(line);
      const to = this.stateOf(changed ?? todo);
      const change = { reference, from: asTodo(line), to: isWaiting ? { ...to, name: line.name } : to };
      const isPutBack = to.isDone !== line.isDone || !isInStep(line.name, to.name);
      if (tasksOf === 'another time' && before !== '' && isPutBack)
        this.refusals.push(`任务「${to.name}」已按待办恢复：请先读取笔记，再修改其中的任务`);
      // Of an imported note, one from a lost draft or a line that has just come, no other text has them.
      if ((before === '' || (!was && tasksOf === 'user')) && losesWords(change)) this.notes.keepVersion(note);
      this.writeLines([change], [id]);
    }
  }

  todoChanged(before: TodoRecord, todo: TodoRecord): void {
    const [from, to] = [this.stateOf(before), this.stateOf(todo)];
    if (from.name === to.name && from.isDone === to.isDone) return;
    try {
      this.renewLines(todo, { reference: todo.sync_id, from, to });
    } catch (error) {
      // A note that is damaged keeps nobody from changing a todo. The next start settles its line.
      console.error('[LinkedTasks]', errorMessage(error));
    }
  }

  private renewLines(todo: TodoRecord, change: TaskChange): void {
    const { to } = change;
    const holders = this.notes.findWithTask(todo.sync_id);
    this.writeLines([change], holders);
    // A long line has words for which the todo had no room. Now there is room for more of them, or for less.
    for (const id of holders) {
      const line = findOther(this.readText(id).get(todo.sync_id) ?? [], to);
      if (line?.name.startsWith(to.name) && !isInStep(line.name, to.name))
        return void this.todos.update(todo.id, { content: toTodoContent(line.name) });
    }
  }

  /** For who has sent a text, and goes on writing in it: others had renamed its tasks, too. */
  tellJoined(id: number, sent = '', stored = ''): void {
    const tasks = readTasks(sent === stored ? '' : stored);
    const changes = [...readTasks(sent)].flatMap(([reference, lines]) => {
      const [from, to] = [lines.at(-1), tasks.get(reference)?.at(-1)];
      return from && to && from.name !== to.name ? { reference, from, to } : [];
    });
    if (changes.length > 0) this.tell(() => this.emit('lines-written', changes, [id]));
  }

  /** For a note that has got another title. The lines of a todo say what it says. */
  renameLinks(toRenamed: (todo: LinkingTodo) => LinkingTodo): void {
    for (const todo of this.todos.findLinking()) {
      const { id, content, description } = toRenamed(todo);
      if (content === todo.content && description === todo.description) continue;
      const changed = this.todos.update(id, { content, description });
      if (changed) this.tell(() => this.emit('todo-changed', changed));
    }
  }

  /** For a todo that another process has written, and with it its lines. */
  tellOf(todo: TodoRecord): void {
    const noteIds = this.notes.findWithTask(todo.sync_id);
    const to = this.stateOf(todo);
    // What it said before, nobody here knows. A line that is being written must keep its words.
    const change = { reference: todo.sync_id, from: { ...to, isDone: !to.isDone }, to };
    if (noteIds.length > 0) this.emit('lines-written', [change], noteIds);
  }

  /** While it lay in the trash, only its line could get another name. */
  todoRestored(todo: TodoRecord): void {
    const was = this.stateOf(todo);
    for (const id of this.notes.findWithTask(todo.sync_id)) {
      const line = findOther(this.readText(id).get(todo.sync_id) ?? [], was);
      const changes =
        line && this.readEdit(todo, { was, line: { ...line, isDone: was.isDone }, tasksOf: 'user' });
      if (changes?.content) return void this.todos.update(todo.id, changes);
    }
  }

  /**
   * For what no write has told of: todos and texts that came from another device, texts of earlier editions, and a new day, on
   * which repeating todos are open again. Words that only a line has stay as a version of its note.
   */
  async settle({ isNewDay }: { readonly isNewDay: boolean }): Promise<void> {
    const letOthersIn = takeTurns();
    for (const id of this.notes.findWithTasks()) {
      await letOthersIn();
      if (!this.manager.getInfo()) return;
      if (this.findDrift(id, isNewDay).length > 0)
        await this.manager.whenWritable(() => this.notes.inTransaction(() => this.settleNote(id, isNewDay)));
    }
  }

  private settleNote(id: number, isNewDay: boolean): void {
    for (const { reference, from, to } of this.findDrift(id, isNewDay))
      if (from?.isDone && !to.isDone) this.tickUntouched(reference);
    const changes = this.findDrift(id, isNewDay);
    const note = this.notes.findByIdIncludeDeleted(id);
    if (note && changes.some(losesWords)) this.notes.keepVersion(note);
    this.writeLines(changes, [id]);
  }

  /** Nobody has changed the todo since it was made: its line was ticked by something that didn't tell it. */
  private tickUntouched(reference: string): void {
    const todo = this.find(reference);
    if (!todo || isScheduled(todo) || todo.updated_at !== todo.created_at) return;
    const changed = this.todos.update(todo.id, this.tick(todo, 'user'));
    if (changed) this.tell(() => this.emit('todo-changed', changed));
  }

  private findDrift(id: number, isNewDay: boolean): TaskChange[] {
    return [...this.readText(id)].flatMap(([reference, lines]) => {
      const todo = this.find(reference);
      const state = todo && this.stateOf(todo);
      const from = state && findOther(lines, state);
      if (!from) return [];
      // Where it is yesterday still, another computer may have this one ticked. Both would go on correcting each other.
      const isOver = !isNewDay && (isScheduled(todo) || Boolean(todo.is_completed));
      const to = {
        name: isNameless(from) && !isNewDay ? from.name : state.name,
        isDone: state.isDone || (from.isDone && isOver),
      };
      return to.isDone === from.isDone && isInStep(from.name, to.name)
        ? []
        : { reference, from: asTodo(from), to };
    });
  }

  private readText(id: number): ReturnType<typeof readTasks> {
    return readTasks(this.notes.findByIdIncludeDeleted(id)?.content ?? '');
  }

  private find(reference: string): TodoRecord | null {
    return this.todos.findBySyncId(reference);
  }

  private stateOf(todo: TodoRecord): TaskState {
    return { name: asOneLine(todo.content), isDone: !isOpen(subtaskRenewer(this.todos)(todo)) };
  }

  /** Of a line that was no task with a todo before. */
  private findFormer(before: string, line: TaskState, todo: TodoRecord): TaskState | undefined {
    const link = readLoneLinks(before).get(todo.sync_id);
    if (link !== undefined) return { name: link, isDone: line.isDone };
    // One that became a todo a moment ago may have been written on before its line was stored.
    const { name } = this.stateOf(todo);
    return line.name.startsWith(name) ? { name, isDone: line.isDone } : undefined;
  }

  /** What the edit of a line has changed. */
  private readEdit(
    todo: TodoRecord,
    { was, line, tasksOf }: { readonly was: TaskState; readonly line: TaskState } & TaskOptions,
  ): TodoColumns {
    const isRenamed = !isNameless(line) && line.name !== was.name && !isInStep(line.name, todo.content);
    const isTicked = line.isDone !== was.isDone && line.isDone !== this.stateOf(todo).isDone;
    if (tasksOf === 'reader' && isTicked) throw new Error(NO_RIGHT);
    if (tasksOf === 'reader') return {};
    const isKnown = isNameless(was) || isInStep(was.name, todo.content);
    const content = isKnown ? todo.content : toTodoContent(was.name);
    return {
      ...(isRenamed &&
        keepOthersTexts({ content: renameInLines(todo.content, was.name, line.name) }, { content }, todo)),
      ...(isTicked && this.tick(todo, tasksOf)),
    };
  }

  private tick(stored: TodoRecord, tasksOf: TaskOptions['tasksOf']): TodoColumns {
    const todo = subtaskRenewer(this.todos)(stored);
    try {
      const columns = toggleCompletion(todo);
      if (!columns) throw new Error(`“${todo.content}”下一周期未到，暂不可完成`);
      return isOpen(todo) ? settleCompletion(this.todos, todo, columns) : columns;
    } catch (error) {
      if (tasksOf === 'program') throw error;
      this.refusals.push(errorMessage(error));
      return {};
    }
  }

  private writeLines(changes: readonly TaskChange[], ids: readonly number[]): void {
    const written = ids.filter((id) => {
      const content = this.notes.findByIdIncludeDeleted(id)?.content ?? '';
      const followed = changes.reduce(writeTask, content);
      if (followed !== content) this.notes.updateQuietly(id, followed);
      return followed !== content;
    });
    if (written.length === 0) return;
    this.tell(() => {
      const tasks = this.readText(written[0] ?? 0);
      // The transaction may have been rolled back.
      const isStored = ({ reference, to }: TaskChange) =>
        tasks.get(reference)?.some(({ name, isDone }) => isDone === to.isDone && isInStep(name, to.name));
      this.emit('lines-written', changes.filter(isStored), written);
    });
  }

  /** Once the transaction is over. */
  private tell(tell: () => void): void {
    queueMicrotask(() => {
      try {
        tell();
      } catch (error) {
        console.error('[LinkedTasks]', errorMessage(error));
      }
    });
  }
}

const NO_RIGHT = '没有修改待办的权限，不能勾选连着待办的任务';

/** What the todo had room for. */
function asTodo(line: TaskState): TaskState {
  return { ...line, name: toTodoContent(line.name) };
}

function losesWords({ from, to }: TaskChange): boolean {
  return from !== undefined && !isNameless(from) && !to.name.includes(from.name);
}
