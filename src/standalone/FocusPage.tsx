/*
 * Shows the latest focus session as a plain card with a button for each action. Session data comes
 * in through onUpdate, and actions go out through the same bridge, with no local change in
 * between.
 */
import type { FocusAction, FocusSession } from '../../common/types/focusSession';
import { texts } from '../i18n/texts';
import { isRecordWith, useLatest } from './useLatest';

const { focusActions } = texts;

const isSession = (value: unknown): value is FocusSession => isRecordWith('todoId', value);
/**
 * Does not wait for an answer; a rejected action is only logged.
 */
const send = (type: FocusAction['type']) => {
  appBridge.focusWindow.action({ type }).catch(console.error);
};

/** The companion of a focus session. */
export function FocusPage() {
  const session = useLatest(isSession, appBridge.focusWindow.onUpdate);
  // The first entry follows the session: paused offers 'resume', anything else, even no session
  // yet, offers 'pause'. The const assertion keeps the literal types that send requires.
  const actions = [
    session?.isPaused ? 'resume' : 'pause',
    'stop',
    'conceal-overlay',
    'reveal-overlay',
    'show-main',
  ] as const;
  return (
    <main className="card focus-page">
      <strong title={session?.title}>{session?.title}</strong>
      <span className="secondary">
        {session?.isPaused ? texts.focusPaused : texts.focusRunning}
        {session?.dueLabel && ` · ${session.dueLabel}`}
      </span>
      <div className="card-buttons">
        {actions.map((type) => (
          <button key={type} type="button" onClick={() => send(type)}>
            {focusActions[type]}
          </button>
        ))}
      </div>
    </main>
  );
}
