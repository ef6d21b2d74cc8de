import { listener, request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { FocusAction, FocusOrder, FocusSession } from '../types/todos/focusSession';

/** The companion window of a focus session. The window that starts the session owns it. */
export const focusWindowMembers = {
  start: request('window:focus-session-start')<(session: FocusSession) => ResultEnvelope>(),
  update: request('window:focus-session-update')<(changes: Partial<FocusSession>) => ResultEnvelope>(),
  end: request('window:focus-session-end')<() => ResultEnvelope>(),
  action: request('window:focus-session-action')<(action: FocusAction) => ResultEnvelope>(),
  onUpdate: listener('focus-session:update')<FocusSession>(),
  onAction: listener('focus-session:action')<FocusOrder>(),
} as const;
