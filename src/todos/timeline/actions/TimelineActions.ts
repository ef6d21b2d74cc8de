import { Errands } from '../../../../common/Errands';
import type { TodoChanges } from '../../../../common/types/todos/todo';
import { createTodo, updateTodo } from '../../../api/todos';
import { openNote } from '../../../markdown/links/openNote';
import { TextBase } from '../../../store/saving/TextBase';
import { tickTodo } from '../../../store/todos/ticks';
import { useStore } from '../../../store/useStore';
import { notifyInfo, reportResult } from '../../../ui/notify/notify';
import { isRepeatNotStarted } from '../../../utils/todos/todoDates';
import { removeTodos } from '../../shared/removeTodos';
import type { CaptureEntry } from '../composer/captureEntry';
import { type NoteItem, TIMELINE_TAG, type TimelineItem, type TodoItem } from '../model/timelineItem';
import { convertToTodo, deleteNoteItem } from './noteChanges';
import { attempt, ensureOk } from './outcomes';

/** What can be done to the records of the timeline. Only `capture` can fail; the others show their failures. */
export class TimelineActions {
  private readonly tagSaves = new Errands();

  /** `refresh` reloads the todos and tells the other views. */
  constructor(readonly refresh: () => Promise<void>) {}

  /** Answers which item it becomes. */
  async capture({ kind, content }: CaptureEntry): Promise<TimelineItem['id']> {
    if (kind === 'todo') {
      const todo = await createTodo({ content, tags: TIMELINE_TAG });
      await this.refresh();
      return `todo-${todo.id}`;
    }
    const fields = { title: '', content, tags: [TIMELINE_TAG], selectAfterCreate: false };
    const { data } = ensureOk(await useStore.getState().createNote(fields), '保存失败');
    return `note-${data.id}`;
  }

  open(item: TimelineItem): void {
    if (item.type === 'todo') useStore.getState().setCurrentView('todo');
    else void attempt('打开失败', () => openNote(item.raw.sync_id));
  }

  async toggleComplete({ rawId, raw, done }: TodoItem): Promise<void> {
    // The core would take today's tick back, which shows on another day.
    if (!done && isRepeatNotStarted(raw)) return notifyInfo('下一周期未到，暂不可完成');
    await this.changeTodo(() => tickTodo(rawId));
  }

  setFlag({ rawId }: TodoItem, flag: Pick<TodoChanges, 'is_important' | 'is_urgent'>): Promise<void> {
    return this.changeTodo(() => updateTodo(rawId, flag));
  }

  async togglePin({ rawId }: NoteItem): Promise<void> {
    reportResult(await useStore.getState().togglePinNote(rawId), '置顶');
  }

  async deleteItem(item: TimelineItem): Promise<void> {
    if (item.type !== 'todo') return deleteNoteItem(item);
    await attempt('删除失败', () => removeTodos([item.raw], this.refresh).then(this.refresh));
  }

  convertToTodo(item: TimelineItem): Promise<void> {
    return convertToTodo(item, this.refresh);
  }

  /** One after the other, so that of quick changes the last one stays. `known` are those that the user has changed. */
  async saveTags({ type, rawId }: TimelineItem, tags: string, known: string): Promise<void> {
    const save = async () => {
      if (type === 'todo') return updateTodo(rawId, { tags, base: { tags: known } }).then(this.refresh);
      const base = new TextBase('');
      base.noteFiling({ tags: known });
      await base.save(useStore.getState(), rawId, { tags }, '保存标签失败');
    };
    await this.tagSaves.run(() => attempt('保存标签失败', save));
  }

  private async changeTodo(request: () => Promise<unknown>): Promise<void> {
    await attempt('更新待办失败', () => request().then(this.refresh));
  }
}
