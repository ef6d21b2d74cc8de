import type { FocusSession } from '../../common/types/todos/focusSession';

type CountedSession = Pick<FocusSession, 'elapsedSeconds' | 'syncedAt' | 'isFocusing' | 'isPaused'>;

/** What the clock of a focus session shows: it counts on from what its window has counted last. */
export function countFocusSeconds(
  { elapsedSeconds, syncedAt, isFocusing, isPaused }: CountedSession,
  now: number,
): number {
  const counted = Number(elapsedSeconds) || 0;
  if (!isFocusing || isPaused) return counted;
  return counted + Math.max(0, Math.floor((now - (syncedAt || now)) / 1000));
}
