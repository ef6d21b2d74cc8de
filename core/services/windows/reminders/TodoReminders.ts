import { isDeepStrictEqual } from 'node:util';
import type { ResultEnvelope, ResultWith } from '../../../../common/types/result';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import type { TodoReminder, TodoReminderAction } from '../../../../common/types/todos/todoReminder';
import type { Shell } from '../../../shell';
import type { WindowRegistry } from '../WindowRegistry';
import { ReminderToast } from './ReminderToast';

/** The user's answer and the todo that it is about. */
export type AnsweredReminder = TodoReminderAction & { readonly todo: TodoRecord };

/** Reminds of one todo after the other; each stays until the user has answered. */
export class TodoReminders {
  private current?: TodoRecord;
  private queue: TodoRecord[] = [];
  private toast?: ReminderToast;

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Pick<Shell, 'screen' | 'notifications'>,
    private readonly answered: (answer: AnsweredReminder) => void,
  ) {}

  /** `queued` is false for a todo that is shown or waits already. */
  async show(todo: TodoRecord): Promise<ResultWith<{ readonly queued: boolean }>> {
    if (todo?.id == null) return { success: false, error: 'invalid todo' };
    const queued = !this.isKnown(todo);
    const wasIdle = !this.current;
    if (wasIdle) this.current = todo;
    else if (queued) this.queue.push(todo);

    // There is none although a todo is current when its page could not be loaded.
    const opening = this.toast ? undefined : this.openToast();
    if (queued) void this.toast?.announce(todo);
    if (opening) await opening;
    else if (wasIdle) this.toast?.comeBack();
    this.tellToast();
    return { success: true, queued };
  }

  answer(action: TodoReminderAction): ResultEnvelope {
    const { current: todo } = this;
    if (!action?.type || !todo) return { success: false, error: 'no active todo reminder' };
    // First, because what the answer does to the todo has the others read anew.
    this.current = this.queue.shift();
    this.answered({ ...action, todo });
    if (this.current) this.tellToast();
    else this.toast?.leave();
    return { success: true };
  }

  /** Shows the todos as they are now. Those that `read` no longer finds need no reminder. */
  reread(read: (id: number) => TodoRecord | undefined): void {
    const before = this.describe();
    if (!before) return;
    const [current, ...queue] = [before.todo, ...this.queue].flatMap(({ id }) => read(id) ?? []);
    this.current = current;
    this.queue = queue;
    if (!current) this.toast?.leave();
    else if (!isDeepStrictEqual(before, this.describe())) this.tellToast();
  }

  private isKnown({ id }: TodoRecord): boolean {
    return [this.current, ...this.queue].some((known) => known && String(known.id) === String(id));
  }

  private async openToast(): Promise<void> {
    const reminder = this.describe();
    if (!reminder) return;
    const toast = new ReminderToast(this.registry, this.shell, reminder);
    const { window } = toast;
    this.toast = toast;
    window.on('closed', () => {
      if (this.toast === toast) this.toast = undefined;
    });

    // A page that dies before it has loaded fails the loading.
    let hasLoaded = false;
    window.on('page-crashed', () => {
      window.destroy();
      if (hasLoaded) this.openToast().catch((error) => console.error('无法重新显示待办提醒:', error));
    });
    try {
      await window.loaded;
      hasLoaded = true;
    } catch (error) {
      window.destroy();
      throw error;
    }
  }

  private tellToast(): void {
    const reminder = this.describe();
    if (reminder) this.toast?.tell(reminder);
  }

  private describe(): TodoReminder | undefined {
    if (!this.current) return undefined;
    const remainingCount = this.queue.length;
    return { todo: this.current, remainingCount, totalCount: remainingCount + 1 };
  }
}
