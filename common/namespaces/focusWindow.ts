import { ask, listener } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { FocusAction, FocusOrder, FocusSession } from '../types/todos/focusSession';

/** The companion window of a focus session. The window that starts the session owns it. */
export const focusWindowMembers = {
  start: ask('window:focus-session-start')<(session: FocusSession) => ResultEnvelope>(),
  update: ask('window:focus-session-update')<(changes: Partial<FocusSession>) => ResultEnvelope>(),
  end: ask('window:focus-session-end')<() => ResultEnvelope>(),
  action: ask('window:focus-session-action')<(action: FocusAction) => ResultEnvelope>(),
  onUpdate: listener('focus-session:update')<FocusSession>(),
  onAction: listener('focus-session:action')<FocusOrder>(),
} as const;
