/*
 * Sends notifications and manages reminders for widgets, all under the notify permission. The
 * schedule calls go straight to the scheduler with the widget's id and scope, while an immediate
 * notification passes the quota and a title check first.
 */
import { textOf } from '../../../utils/givenValues';
import { readNotice } from '../scheduler/scheduleItem';
import { WidgetError } from '../WidgetError';
import type { CallServices, Params, RuntimeContext, WidgetCalls } from './types';

export const reminderCalls: WidgetCalls = {
  notify: { permission: 'notify', run: notify },
  'schedule.set': {
    permission: 'notify',
    run: (params, { widgetId, scopeId }, { scheduler }) => scheduler.set(widgetId, scopeId, params),
  },
  'schedule.remove': {
    permission: 'notify',
    run: ({ id }, { widgetId, scopeId }, { scheduler }) => scheduler.remove(widgetId, scopeId, textOf(id)),
  },
  'schedule.list': {
    asks: 'data',
    permission: 'notify',
    run: (_params, { widgetId, scopeId }, { scheduler }) => scheduler.list(widgetId, scopeId),
  },
};

function notify(params: Params, { widgetId, scopeId }: RuntimeContext, services: CallServices): true {
  services.notifyQuota.check(widgetId);
  const { title, body } = readNotice(params);
  if (!title) throw new WidgetError('INVALID_PARAMS', '通知需要 title');
  // Counted only after the title has passed, so a call refused for want of one uses up nothing;
  // the notification is shown after that.
  services.notifyQuota.count(widgetId);
  services.showNotification({ title, body, widgetId, instanceId: scopeId });
  return true;
}
