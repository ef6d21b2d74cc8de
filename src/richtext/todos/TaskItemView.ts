import type { Editor, NodeViewRendererProps } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import type { NodeView, ViewMutationRecord } from '@tiptap/pm/view';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { makeElement } from '../../markdown/preview/makeElement';
import { askForFreshTodos, findCachedTodo, followTodos } from '../../store/todos/cachedTodos';
import { toggleLinkedTodo } from '../../store/todos/toggleLinkedTodo';
import { notifyError } from '../../ui/notify/notify';
import { isText } from '../../utils/dom/leftText';
import type { LinkedItem } from '../../utils/links/itemLinks';
import { isRepeatNotStarted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { textAttribute } from '../schema/attributes';
import { isLinkable, promoteTaskItemToTodo } from './promoteTasks';
import { makeBadge, makeMissingBadge, makePromoteButton } from './taskMeta';

export interface LinkingOptions {
  /** Without it a linked task still shows and ticks its todo, but nothing is linked or renamed. */
  readonly linking: boolean;
  readonly getSourceNote: () => Promise<LinkedItem | null>;
}

export interface LinkedTaskMenuRequest {
  readonly pos: number | null;
  readonly reference: string;
  readonly todo: TodoRecord | null;
  readonly x: number;
  readonly y: number;
}

declare module '@tiptap/core' {
  interface EditorEvents {
    'linked-task-menu': LinkedTaskMenuRequest;
  }
}

/** Adds to the plain view of a task the state of its todo, or the offer to make one. */
export class TaskItemView implements NodeView {
  readonly dom: HTMLElement;
  readonly contentDOM: NodeView['contentDOM'];
  private readonly editor: Editor;
  private readonly getPos: () => number | undefined;
  private readonly meta = makeElement('span', { className: 'zezar-task-meta', contentEditable: 'false' });
  private readonly box: HTMLInputElement | null;
  private node: Node;
  private isBusy = false;
  /** A todo that was made a moment ago is in no list that was loaded before. */
  private mayBeMissing = false;
  private stopFollowing?: () => void;

  constructor(
    private readonly plain: NodeView,
    { editor, node, getPos }: NodeViewRendererProps,
    private readonly options: LinkingOptions,
  ) {
    this.dom = plain.dom;
    this.contentDOM = plain.contentDOM;
    this.editor = editor;
    this.getPos = getPos;
    this.node = node;
    this.box = this.dom.querySelector('input');
    this.meta.addEventListener('mousedown', (event) => event.preventDefault());
    this.meta.addEventListener('click', this.answerClick);
    this.dom.append(this.meta);
    this.dom.addEventListener('change', this.answerTick, true);
    this.follow();
    this.draw();
  }

  update(...change: Parameters<NonNullable<NodeView['update']>>): boolean {
    if (!this.plain.update?.(...change)) return false;
    const before = this.reference;
    [this.node] = change;
    if (this.reference !== before) this.follow();
    this.draw();
    return true;
  }

  ignoreMutation({ type, target }: ViewMutationRecord): boolean {
    return type !== 'selection' && !this.contentDOM?.contains(target);
  }

  stopEvent({ target }: Event): boolean {
    return target instanceof Element && this.meta.contains(target);
  }

  destroy(): void {
    this.stopFollowing?.();
    this.plain.destroy?.();
  }

  private get reference(): string {
    return textAttribute(this.node, 'todoRef');
  }

  private get todo(): TodoRecord | undefined {
    return this.reference ? findCachedTodo(this.reference) : undefined;
  }

  private follow(): void {
    const stopOld = this.stopFollowing;
    this.mayBeMissing = false;
    this.stopFollowing = this.reference ? followTodos(this.hearTodos) : undefined;
    stopOld?.();
    if (this.reference && !this.todo) askForFreshTodos();
  }

  private readonly hearTodos = (): void => {
    this.mayBeMissing = true;
    this.draw();
  };

  private draw(): void {
    const { dom, box, todo, meta } = this;
    const isMissing = this.mayBeMissing && !todo;
    dom.classList.toggle('is-linked', this.reference !== '');
    dom.classList.toggle('is-missing', isMissing);
    if (box && !this.isBusy) {
      const isDoneToday = isTodoDoneOnDay(todo, new Date());
      box.checked = this.node.attrs.checked ?? isDoneToday;
      // The tick of today can be taken back.
      const isLocked = !this.editor.options.editable || (!isDoneToday && todo && isRepeatNotStarted(todo));
      box.disabled = todo !== undefined && Boolean(isLocked);
      dom.dataset.checked = String(box.checked);
    }
    const button = todo ? makeBadge(todo) : isMissing ? makeMissingBadge() : this.makeOffer();
    // A button that is replaced between press and release loses the click.
    if (!button) meta.replaceChildren();
    else if (!button.isEqualNode(meta.firstChild)) meta.replaceChildren(button);
  }

  private makeOffer(): HTMLElement | undefined {
    const isOffered = this.options.linking && this.editor.options.editable && isLinkable(this.node);
    return isOffered ? makePromoteButton() : undefined;
  }

  private readonly answerClick = (event: MouseEvent): void => {
    event.stopPropagation();
    const { reference, todo = null } = this;
    if (!reference) return void this.promote();
    const { left, bottom } = (this.meta.firstElementChild ?? this.meta).getBoundingClientRect();
    this.editor.emit('linked-task-menu', {
      pos: this.getPos() ?? null,
      reference,
      todo,
      x: left,
      y: bottom + 4,
    });
  };

  private async promote(): Promise<void> {
    if (this.isBusy) return;
    await this.whileBusy(
      async () => {
        const sourceNote = await this.options.getSourceNote();
        const position = this.getPos();
        if (position !== undefined) await promoteTaskItemToTodo(this.editor, position, sourceNote);
      },
      (reason) => `加入待办失败：${reason || '未知原因'}`,
    );
  }

  /** Heard before the plain view, which would only change the note. */
  private readonly answerTick = (event: Event): void => {
    const { box, todo, reference } = this;
    if (!box || event.target !== box || !(reference || this.isBusy)) return;
    event.stopPropagation();
    const isDone = box.checked;
    if (!todo || this.isBusy || !this.editor.isEditable) {
      box.checked = !isDone;
      return;
    }
    // Undo is to reach the tick. Who writes elsewhere writes on there, and who ticks by keys goes on to the next box.
    const { activeElement } = document;
    if (activeElement !== box && !isText(activeElement))
      this.editor.commands.focus(null, { scrollIntoView: false });
    void this.whileBusy(
      async () => {
        // An undo that isn't saved yet has changed the box alone.
        if (isTodoDoneOnDay(todo, new Date()) !== isDone) await toggleLinkedTodo(todo, isDone);
        if (this.editor.isDestroyed || this.reference !== reference) return;
        // Somebody else was faster, and the text has followed them already.
        if (isTodoDoneOnDay(this.todo, new Date()) !== isDone) return;
        // The todo may have changed since the text was written, and undo is to lead back to what was shown.
        if (this.node.attrs.checked === isDone) this.setChecked(!isDone, false);
        this.setChecked(isDone, true);
      },
      (reason) => reason || '操作失败',
    );
  };

  private setChecked(isDone: boolean, isStep: boolean): void {
    const { editor } = this;
    const position = this.getPos();
    if (position === undefined) return;
    const tr = editor.state.tr.setNodeAttribute(position, 'checked', isDone);
    editor.view.dispatch(tr.setMeta('addToHistory', isStep));
  }

  private async whileBusy(work: () => Promise<void>, describe: (reason: string) => string): Promise<void> {
    this.isBusy = true;
    try {
      await work();
    } catch (error) {
      notifyError(describe(errorMessage(error)));
    }
    this.isBusy = false;
    this.draw();
  }
}
