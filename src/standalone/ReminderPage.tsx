/*
 * Shows the latest reminder that the bridge has pushed and sends the user's choice back over the
 * same bridge. The page keeps no state of its own: whatever follows an answer has to come in as
 * another update.
 */
import type { TodoReminder, TodoReminderAction } from '../../common/types/todoReminder';
import { texts } from '../i18n/texts';
import { useI18n } from '../i18n/translate';
import { isRecordWith, useLatest } from './useLatest';

const isReminder = (value: unknown): value is TodoReminder => isRecordWith('todo', value);
const answer = (action: TodoReminderAction) => {
  appBridge.todoReminder.action(action).catch(console.error);
};

/** A todo that is due. */
export function ReminderPage() {
  const { t } = useI18n();
  // There may be no reminder yet, hence the optional reads below: the date line then falls back on
  // a general text.
  const reminder = useLatest(isReminder, appBridge.todoReminder.onUpdate);
  return (
    <main className="card reminder-page">
      <span className="secondary">
        {reminder?.todo.due_date ?? texts.reminder}
        {reminder && reminder.remainingCount > 0 && ` · ${texts.moreReminders(reminder.remainingCount)}`}
      </span>
      <strong title={reminder?.todo.content}>{reminder?.todo.content}</strong>
      <div className="card-buttons">
        <button type="button" onClick={() => answer({ type: 'dismiss' })}>
          {texts.dismissReminder}
        </button>
        <button type="button" onClick={() => answer({ type: 'snooze', minutes: 10 })}>
          {texts.snoozeReminder}
        </button>
        <button type="button" onClick={() => answer({ type: 'open' })}>
          {t('common.open')}
        </button>
        <button type="button" className="primary" onClick={() => answer({ type: 'complete' })}>
          {texts.completeTodo}
        </button>
      </div>
    </main>
  );
}
