import { getInstance } from '../../dao/DatabaseManager';
import type { ServiceTable } from '../../services/serviceTable';
import type { WindowManager } from '../../services/windows/WindowManager';
import { onBroadcast } from '../../utils/windows/broadcast';

const SNOOZE_MINUTES = 10;

/** Does what the user answers to a reminder. */
export function handleReminderActions(windows: WindowManager, services: ServiceTable): void {
  windows.on('todo-reminder-action', async (action) => {
    const { todoService, notificationService } = services;
    try {
      if (action.type === 'complete') {
        const todo = await getInstance().whenWritable(() => todoService?.completeRemindedTodo(action.todo));
        if (todo) todoService?.emit('todo-updated', todo);
      } else if (action.type === 'snooze') {
        notificationService?.snoozeTodo(action.todo.id, action.minutes ?? SNOOZE_MINUTES);
      } else if (action.type === 'open') {
        notificationService?.emit('notification-clicked', action.todo);
      }
    } catch (error) {
      console.error('处理待办提醒操作失败:', error);
      // A subtask may be open. The todo's dialog shows it.
      if (action.type === 'complete') notificationService?.emit('notification-clicked', action.todo);
    }
  });
}

/** A reminder ends with its reason, whoever has changed the todo. What another process writes shows at the next check. */
export function keepRemindersTrue(windows: WindowManager, services: ServiceTable): void {
  const { todoService, notificationService } = services;
  if (!todoService) return;
  const reread = () => windows.rereadTodoReminders((id) => todoService.findRemindedTodo(id));
  onBroadcast('todo:changed', reread);
  notificationService?.on('check-due-todos', reread);
}
