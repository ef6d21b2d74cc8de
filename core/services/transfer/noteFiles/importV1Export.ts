import { setImmediate } from 'node:timers/promises';
import { errorMessage } from '../../../../common/errorMessage';
import type {
  ImportReport,
  V1ImportDetails,
  V1ImportReport,
} from '../../../../common/types/files/noteTransfer';
import { getInstance } from '../../../dao/DatabaseManager';
import type { NoteService } from '../../notes/NoteService';
import { MAX_REPORTED_ERRORS } from '../../notes/reportedErrors';
import type { SettingsService } from '../../settings/SettingsService';
import type { TodoService } from '../../todos/TodoService';
import type { V1Export, V1Todo } from './readV1Export';

interface Stores {
  readonly notes: NoteService;
  readonly todos: TodoService;
  readonly settings: SettingsService;
}

const NOTHING: ImportReport = { successCount: 0, errorCount: 0, errors: [] };

export async function importV1Export(file: V1Export, stores: Stores): Promise<V1ImportReport> {
  const notes = await importNotes(file.notes, stores.notes);
  const todos = await importTodos(file.todos, stores.todos);
  const settings = await importSettings(file.settings, stores.settings);
  const counts = `${notes.successCount}个笔记，${todos.successCount}个待办事项`;
  return {
    isV1Import: true,
    importInfo: file.importInfo,
    totalImported: notes.successCount + todos.successCount,
    totalErrors: notes.errorCount + todos.errorCount,
    details: { notes, todos, settings },
    message: `成功导入V1数据：${counts}${settings.success ? '，设置已更新' : ''}`,
  };
}

async function importNotes(notes: V1Export['notes'], service: NoteService): Promise<ImportReport> {
  if (notes.length === 0) return NOTHING;
  const answer = await service.importNotes({ notes });
  // A refusal of the whole call counts every note as failed but gives a single message: 20 notes
  // make errorCount 20 and one error.
  if (!answer.success) return { successCount: 0, errorCount: notes.length, errors: [answer.error] };
  return answer.data ?? NOTHING;
}

async function importTodos(todos: readonly V1Todo[], service: TodoService): Promise<ImportReport> {
  if (todos.length === 0) return NOTHING;
  const refused = [];
  for (const [index, { done, ...todo }] of todos.entries()) {
    try {
      await getInstance().whenWritable(() => {
        const { id } = service.createTodo(todo);
        if (done) service.completeTodo(id);
      });
    } catch (error) {
      refused.push({ index, error: errorMessage(error), data: todo });
    }
    await setImmediate(); // Thousands of todos must not hold up everything else.
  }
  const success = todos.length - refused.length;
  service.emit('todos-imported', { success, failure: refused.length, total: todos.length, errors: refused });
  return {
    successCount: success,
    errorCount: refused.length,
    errors: refused
      .slice(0, MAX_REPORTED_ERRORS)
      .map(({ error, data }) => `导入待办事项失败: ${error}（${data.content}）`),
  };
}

/** One that is refused doesn't hold up the others. */
async function importSettings(
  settings: V1Export['settings'],
  service: SettingsService,
): Promise<V1ImportDetails['settings']> {
  let error: string | null = null;
  for (const [key, value] of settings) {
    const answer = await service.setSetting(key, value);
    // The first error is kept and later ones are dropped, but the loop goes on: if the second of
    // three settings is refused, the third is still set.
    if (!answer.success) error ??= answer.error;
  }
  // With no settings this is success false and error null, so the message doesn't claim that
  // settings were updated.
  return { success: settings.length > 0 && error === null, error };
}
