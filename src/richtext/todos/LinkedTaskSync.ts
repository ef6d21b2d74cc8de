import type { Editor, EditorEvents } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';
import { asOneLine, isInStep, toTodoContent } from '../../../common/markdown/taskNames';
import { updateTodo } from '../../api/todos';
import { isBeingRenamed } from '../../editor/todos/renameTodos';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { askForFreshTodos, findCachedTodo, followTodos } from '../../store/todos/cachedTodos';
import { refreshTodoCache } from '../../store/todos/todoCache';
import { notifyFailure } from '../../ui/notify/notify';
import { joinEndings } from '../../utils/joinEndings';
import { byReference, findLinkedItems, type LinkedItem } from './linkedItems';
import { RemovalNotice } from './RemovalNotice';

const PULL = 'linkedTaskSync';
const PUSH_DELAY_MS = 800;
/** Longer than another window lets typed text wait for its save. */
const OTHER_WINDOW_MS = 6000;

type Timer = ReturnType<typeof setTimeout>;

/** Keeps the texts of an editor's linked tasks and of their todos in step, in both directions. */
export class LinkedTaskSync {
  /** What each task said when it last agreed with its todo. One that says otherwise was renamed in the note. */
  private readonly seenText = new Map<string, string>();
  private readonly removals = new RemovalNotice((reference) => byReference(this.items).has(reference));
  private items: readonly LinkedItem[];
  private pushes = Promise.resolve();
  private pushTimer?: Timer;
  private reportTimer?: Timer;
  private stopWatching?: () => void;

  constructor(private readonly editor: Editor) {
    this.items = findLinkedItems(editor.state.doc);
    this.takeAsSeen();
    this.watch();
    editor.on('transaction', this.hearTransaction);
  }

  destroy(): void {
    this.editor.off('transaction', this.hearTransaction);
    this.removals.cancel();
    clearTimeout(this.reportTimer);
    this.stopWatching?.();
    void this.flush();
  }

  /** Most notes have no linked task, and cause no load of todos. */
  private watch(): void {
    if (this.stopWatching || this.items.length === 0) return;
    this.stopWatching = joinEndings(
      followTodos(() => this.pull()),
      registerEditorFlush(() => this.flush()),
    );
    askForFreshTodos();
  }

  private readonly hearTransaction = ({ transaction, appendedTransactions }: EditorEvents['transaction']) => {
    if (![transaction, ...appendedTransactions].some(({ docChanged }) => docChanged)) return;
    const before = this.items;
    this.items = findLinkedItems(this.editor.state.doc);
    if (before.length + this.items.length === 0 || transaction.getMeta(PULL)) return;
    this.watch();
    if (transaction.getMeta('preventUpdate') || replacesAll(transaction)) {
      clearTimeout(this.reportTimer);
      this.takeAsSeen();
    } else {
      this.hearEdit(before);
    }
  };

  private takeAsSeen(): void {
    for (const { reference, text } of this.items) this.seenText.set(reference, text);
  }

  private hearEdit(before: readonly LinkedItem[]): void {
    const now = byReference(this.items);
    for (const [reference, { text }] of now) {
      if (!this.seenText.has(reference)) this.seenText.set(reference, text);
    }
    this.removals.add(before.map(({ reference }) => reference).filter((reference) => !now.has(reference)));
    this.pushSoon();
  }

  private pushSoon(): void {
    clearTimeout(this.pushTimer);
    this.pushTimer = setTimeout(() => void this.flush(), PUSH_DELAY_MS);
  }

  /** Pushes the renames that wait. Never fails. */
  private flush(): Promise<void> {
    if (this.pushTimer === undefined) return this.pushes;
    clearTimeout(this.pushTimer);
    this.pushTimer = undefined;
    this.pushes = this.pushes.then(async () => {
      await Promise.all([...byReference(this.items).values()].map((item) => this.push(item)));
    });
    return this.pushes;
  }

  /** A text counts as seen only once the todo has it. Until then no pull replaces it, and the next edit tries again. */
  private async push({ reference, text }: LinkedItem): Promise<void> {
    const seen = this.seenText.get(reference);
    const todo = findCachedTodo(reference);
    if (!todo || text === '' || text === seen) return;
    try {
      const isRenamed = !isInStep(text, todo.content);
      if (isRenamed) await updateTodo(todo.id, { content: toTodoContent(text) });
      if (this.seenText.get(reference) === seen) this.seenText.set(reference, text);
      if (isRenamed) await refreshTodoCache();
    } catch (error) {
      notifyFailure(error, '待办改名没成功');
    }
  }

  private pull(): void {
    const { editor } = this;
    if (editor.isDestroyed || !editor.isEditable) return;
    const { tr, schema } = editor.state;
    const pulled = new Map<string, string>();
    for (const item of this.items.toReversed()) {
      const name = asOneLine(findCachedTodo(item.reference)?.content ?? '');
      if (!name || isInStep(item.text, name) || this.isBeingWritten(item)) continue;
      const content = withHiddenEnd(name, item.text);
      replaceLetters(tr, item, schema.text(content));
      // What else there is in the note goes to the todo, as far as it has room.
      if (isInStep(content, name)) pulled.set(item.reference, content);
      else this.pushSoon();
    }
    if (!tr.docChanged) return;
    for (const [reference, content] of pulled) this.seenText.set(reference, content);
    this.applyPull(tr.setMeta(PULL, true).setMeta('addToHistory', false));
  }

  private isBeingWritten({ reference, text, position, node }: LinkedItem): boolean {
    const { isFocused, state } = this.editor;
    const { from } = state.selection;
    const hasCaret = isFocused && from > position && from < position + node.nodeSize;
    return hasCaret || text !== this.seenText.get(reference) || isBeingRenamed(reference);
  }

  /**
   * Behind other windows the rename may come from this very note, being written in one of them. Saving at once would put
   * this older text over that one, so the edit is told only when no newer text has come instead.
   */
  private applyPull(transaction: Transaction): void {
    const { editor } = this;
    const isInFront = document.hasFocus();
    editor.view.dispatch(transaction.setMeta('preventUpdate', !isInFront));
    clearTimeout(this.reportTimer);
    if (isInFront) return;
    const report = () => editor.emit('update', { editor, transaction, appendedTransactions: [] });
    this.reportTimer = setTimeout(report, OTHER_WINDOW_MS);
  }
}

/** What stays is not touched, or undo could no longer take back what the user has typed there. */
function replaceLetters(tr: Transaction, { position, node }: LinkedItem, text: Node): void {
  const line = node.child(0).content;
  const next = Fragment.from(text);
  const from = line.findDiffStart(next);
  const ends = line.findDiffEnd(next);
  if (from === null || !ends) return;
  // Where letters repeat, the search from the end runs past the one from the start.
  const overlap = Math.max(0, from - Math.min(ends.a, ends.b));
  const start = position + 2;
  tr.replaceWith(start + from, start + ends.a + overlap, next.cut(from, ends.b + overlap));
}

/** Each Chinese letter counts as one. */
const LAST_WORD = /(?:(?!\p{Script=Han})\S)+$|\S$/u;

/** Who renamed the todo of a long task saw only its beginning. The rest of the line stays. */
function withHiddenEnd(name: string, text: string): string {
  const seen = toTodoContent(text);
  const hidden = asOneLine(text).slice(seen.length);
  const [lastWord = ''] = LAST_WORD.exec(seen) ?? [];
  const isJoined = /^\s|^$/.test(hidden) || name.endsWith(lastWord);
  return `${name}${isJoined ? '' : ' '}${hidden}`;
}

function replacesAll({ steps, before }: Transaction): boolean {
  return steps.some(
    (step) => step instanceof ReplaceStep && step.from === 0 && step.to >= before.content.size,
  );
}
