/** A running focus session, as the page that owns it tells the companion window. */
export interface FocusSession {
  readonly todoId: number;
  readonly title: string;
  /** Milliseconds since the epoch; null while paused. */
  readonly startedAt: number | null;
  /** As counted at `syncedAt`; the companion counts on from there. */
  readonly elapsedSeconds: number;
  /** Milliseconds since the epoch. */
  readonly syncedAt: number;
  /** What the todo had before this session. */
  readonly baseFocusSeconds: number;
  readonly isFocusing: boolean;
  readonly isPaused: boolean;
  /** For display, like the two below; "" without a due date. */
  readonly dueLabel: string;
  readonly priorityLabel: string;
  readonly priorityColor: string;
  readonly tags: readonly string[];
}

/** Goes to the page that owns the session. */
export interface FocusOrder {
  readonly type: 'pause' | 'resume' | 'stop';
}

/** What the companion window can ask: the core handles its own place and the way back to the program. */
export type FocusAction = FocusOrder | { readonly type: 'reveal-overlay' | 'conceal-overlay' | 'show-main' };
