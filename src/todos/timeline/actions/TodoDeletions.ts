import { createStore } from 'zustand';
import { deleteTodo, restoreTodo } from '../../../api/todos';
import type { TodoItem } from '../model/timelineItem';
import { shortLabel } from './actionTexts';
import { attempt, offerUndo } from './outcomes';

export const UNDO_WINDOW_MS = 6500;

/** No screen shows deleted todos, so a todo is only hidden for as long as its notice offers the way back. */
export class TodoDeletions {
  readonly hiddenIds = createStore<ReadonlySet<number>>(() => new Set());
  /** For each todo that waits, what deletes it now. */
  private readonly pending = new Map<number, () => Promise<void>>();

  constructor(private readonly refresh: () => Promise<void>) {}

  begin(item: TodoItem): void {
    const id = item.rawId;
    let deletion: Promise<boolean | undefined> | undefined;
    const stopWaiting = () => {
      clearTimeout(timer);
      this.pending.delete(id);
    };
    const commit = async () => {
      stopWaiting();
      deletion = this.delete(id);
      await deletion;
    };
    const timer = setTimeout(commit, UNDO_WINDOW_MS);
    this.pending.set(id, commit);
    this.setHidden(id, true);

    offerUndo(`已删除「${shortLabel(item)}」`, async () => {
      stopWaiting();
      this.setHidden(id, false);
      // The notice outlasts the view, and stays for as long as the pointer is on it.
      if (!(await deletion)) return;
      await restoreTodo(id);
      await this.refresh();
    });
  }

  async commitAll(): Promise<void> {
    await Promise.all([...this.pending.values()].map((commit) => commit()));
  }

  private async delete(id: number): Promise<boolean | undefined> {
    const isDeleted = await attempt('删除失败', () => deleteTodo(id));
    if (isDeleted) await this.refresh();
    this.setHidden(id, false);
    return isDeleted;
  }

  private setHidden(id: number, isHidden: boolean): void {
    const ids = new Set(this.hiddenIds.getState());
    if (isHidden) ids.add(id);
    else ids.delete(id);
    this.hiddenIds.setState(ids, true);
  }
}
