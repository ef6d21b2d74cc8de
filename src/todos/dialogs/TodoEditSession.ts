import { createStore, type StoreApi } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoChanges, TodoRecord } from '../../../common/types/todos/todo';
import { toggleTodoComplete, updateTodo } from '../../api/todos';
import { saveUntilStored } from '../../store/saving/saveUntilStored';
import { closeOrAsk } from '../../ui/notify/closeOrAsk';
import { notifyError, notifyInfo, reportFailure } from '../../ui/notify/notify';
import type { TodoFormHandle } from '../form/TodoFormFields';
import { changesToTodo, takeFields, todoToFormValues } from '../form/todoFormValues';
import { todoValidationSchema, validationErrorsToFields, withoutErrorsOf } from '../form/todoValidation';
import type { FormChangeListener } from '../form/useFormChanges';
import { removeTodos } from '../shared/removeTodos';
import { type EditState, isDoneToday, withNewerRecord, withSavedRecord } from './editState';
import { SubtaskEditing } from './SubtaskEditing';
import { forgetUnsavedEdit, keepUnsavedEdit, resumeEditState } from './unsavedEdits';

export interface TodoEditHost {
  readonly onClose: () => void;
  /** Without a record the todo was deleted. With `keepOpen` it has followed its subtasks, and the dialog stays. */
  readonly onUpdated?: (todo?: TodoRecord, options?: { readonly keepOpen: boolean }) => void;
}

interface TodoEditForm extends TodoEditHost {
  /** Its editor tells of its keys only after a while. */
  readonly handOver: () => void;
}

/** By todo: those whose dialog has gone before all was stored. */
const left = new Map<TodoRecord['id'], TodoEditSession>();

/** What the edit dialog does with its todo. */
export class TodoEditSession {
  readonly store: StoreApi<EditState>;
  readonly subtasks: SubtaskEditing;
  /** The user wants nothing of what stands in the dialog. */
  private isDropped = false;
  private isAsking = false;
  private isClosed = false;

  constructor(
    todo: TodoRecord,
    private readonly getHost: () => TodoEditForm,
  ) {
    this.store = createStore(() => resumeEditState(todo));
    this.store.subscribe((state) => {
      if (!this.isDropped) keepUnsavedEdit(state);
    });
    this.subtasks = new SubtaskEditing(this.store, (parent) => {
      this.takeIn(parent);
      this.getHost().onUpdated?.(parent, { keepOpen: true });
    });
  }

  /** For each record that the host hands in. */
  show(todo: TodoRecord): void {
    // What it had not stored stands in this dialog now, and would be stored twice.
    if (left.get(todo.id) !== this) left.get(todo.id)?.giveUp();
    this.takeIn(todo);
    void this.subtasks.load();
  }

  /** The form may not have been drawn yet with what the other fields hold now. */
  readonly changeValues: FormChangeListener = (changed, { fields }) => {
    this.store.setState(({ values, errors }) => ({
      values: takeFields(values, changed, fields),
      errors: withoutErrorsOf(fields, errors),
    }));
    // The notice that brings cleared tags back outlasts the dialog.
    if (this.isClosed) void saveUntilStored(() => this.keepTyped(null));
  };

  cancel(): void {
    this.drop();
    this.getHost().onClose();
  }

  /** For Escape and a click beside the dialog. */
  async dismiss(form: TodoFormHandle | null): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    // It tells of the last keys. A picture that could not be stored is one more thing that would be lost.
    const isStored = await form?.getValue().then(
      () => true,
      () => false,
    );
    const { newSubtask, unsavedSubtasks } = this.store.getState();
    const isTyping = newSubtask.trim() !== '' || unsavedSubtasks.length > 0;
    const hasTyped = isStored === false || isTyping || this.readChanges() !== undefined;
    await closeOrAsk({ hasTyped, close: () => this.cancel() });
    this.isAsking = false;
  }

  /** For a dialog that goes without a word of the user's: with its window or its view, or for another todo. */
  async keepTyped(form: TodoFormHandle | null): Promise<void> {
    await form?.getValue();
    if (this.isDropped) return;
    const { todo, values } = this.store.getState();
    left.set(todo.id, this);
    const wrong = todoValidationSchema.validate(values).map(({ field }) => field);
    this.store.setState({ values: takeFields(values, todoToFormValues(todo), wrong) });
    await this.storeTyped();
    left.delete(todo.id);
  }

  /** Answers whether it is saved, and the dialog closed. */
  save(form: TodoFormHandle | null): Promise<boolean> {
    return this.runAlone('saving', async () => {
      try {
        return await this.storeValues(form);
      } catch (error) {
        notifyError(errorMessage(error) || '更新待办失败');
        return false;
      }
    });
  }

  toggleCompletion(): Promise<boolean> {
    const wasDone = isDoneToday(this.store.getState().todo);
    return this.runAlone('completing', async () => {
      const { todo } = this.store.getState();
      try {
        // Its subtasks may have got there first.
        return this.finish(isDoneToday(todo) === wasDone ? await toggleTodoComplete(todo.id) : todo);
      } catch (error) {
        return reportFailure(error, wasDone ? '取消完成' : '完成待办');
      }
    });
  }

  delete(): Promise<boolean> {
    return this.runAlone('deleting', async () => {
      try {
        await removeTodos([this.store.getState().todo]);
        this.drop();
        return this.finish();
      } catch (error) {
        return reportFailure(error, '删除待办');
      }
    });
  }

  /** A field in which a key waits would count as left alone, and the next save would undo what others have written there. */
  private takeIn(newer: TodoRecord): void {
    this.getHost().handOver();
    this.store.setState((state) => withNewerRecord(state, newer));
  }

  private drop(): void {
    this.giveUp();
    forgetUnsavedEdit(this.store.getState().todo.id);
  }

  private giveUp(): void {
    this.isDropped = true;
    left.delete(this.store.getState().todo.id);
    this.store.setState({ unsavedSubtasks: [] }); // or they would be sent again
  }

  private async storeValues(form: TodoFormHandle | null): Promise<boolean> {
    await form?.getValue(); // It tells of the last keys, and of pictures that are still being stored.
    const failures = todoValidationSchema.validate(this.store.getState().values);
    this.store.setState({ errors: validationErrorsToFields(failures) });
    if (failures.length > 0) return false;

    await this.storeTyped();
    return this.finish(this.store.getState().todo);
  }

  private async storeTyped(): Promise<void> {
    const changes = this.readChanges();
    if (changes) {
      const { todo, values } = this.store.getState();
      const saved = await updateTodo(todo.id, changes);
      this.getHost().handOver();
      this.store.setState((state) => withSavedRecord(state, saved, values));
      const isJoined = (['content', 'description'] as const).some(
        (name) => changes[name] !== undefined && saved[name] !== changes[name],
      );
      if (isJoined) notifyInfo('这条待办在别处也有修改，两边的文字都已保留');
    }
    // A subtask that was typed without Enter would go with the dialog.
    if (!(await this.subtasks.addTyped())) throw new Error(this.subtasks.refusal);
  }

  /** Somebody else may have written the other fields since they were read, or something else into these. */
  private readChanges(): TodoChanges | undefined {
    const { todo, values, base } = this.store.getState();
    const changes = changesToTodo(values, todoToFormValues(todo));
    return changes && { ...changes, base };
  }

  private finish(...record: [TodoRecord] | []): true {
    const { onUpdated, onClose } = this.getHost();
    this.isClosed = true;
    onUpdated?.(...record);
    onClose();
    return true;
  }

  /** One thing at a time, and only once the todo has followed its subtasks. */
  private async runAlone(activity: EditState['activity'], run: () => Promise<boolean>): Promise<boolean> {
    if (this.store.getState().activity) return false;
    this.store.setState({ activity });
    try {
      await this.subtasks.settled();
      return await run();
    } finally {
      this.store.setState({ activity: null });
    }
  }
}
