import { createStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { saveUntilStored } from '../../store/saving/saveUntilStored';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';

const TICK_MS = 1000;
/** No more than this is lost when the program is killed. */
const CHECKPOINT_MS = 60_000;
/** The clock ticks every second, so the computer has slept. A shorter sleep may be work on paper. */
const LONG_SLEEP_MS = 3_600_000;
const SAVE_FAILED = '保存专注时长失败';

export interface FocusMessage {
  readonly severity: 'success' | 'error';
  readonly text: string;
}

export interface TimerEffects {
  readonly onLogFocusTime: (id: number, seconds: number) => Promise<TodoRecord | null | undefined>;
  readonly onTodoUpdated: (record: TodoRecord) => void;
  readonly onMessage: (message: FocusMessage | null) => void;
}

export interface SessionView {
  readonly todoId: number;
  /** When the running stretch began; null while paused. */
  readonly startedAt: number | null;
  readonly elapsed: number;
  /** The part of `elapsed` that the todo's own figure doesn't hold yet. */
  readonly unstored: number;
}

interface Session {
  readonly todoId: number;
  startedAt: number | null;
  /** When the running stretch was last measured. */
  measuredAt: number;
  /** The seconds of the stretches before the running one. */
  accumulated: number;
  /** Counts from the moment of the request, so that no second is sent twice. */
  logged: number;
  /** Counts from the answer. */
  stored: number;
  /** The checkpoint that is under way; it answers whether it succeeded. */
  logging: Promise<boolean> | null;
}

/** Counts the seconds spent on one todo, and adds each of them to it once: every minute, at a pause and at the end. */
export class FocusTimer {
  readonly state = createStore<{ readonly session: SessionView | null; readonly isSaving: boolean }>(() => ({
    session: null,
    isSaving: false,
  }));
  private session: Session | null = null;
  private intervals: readonly ReturnType<typeof setInterval>[] = [];

  constructor(private readonly effects: () => TimerEffects) {}

  start(todoId: number): void {
    if (this.session) return;
    const nothing = { startedAt: null, measuredAt: 0, accumulated: 0, logged: 0, stored: 0, logging: null };
    this.session = { todoId, ...nothing };
    this.effects().onMessage(null);
    this.resume();
  }

  resume(): void {
    const { session } = this;
    if (!session || session.startedAt !== null) return;
    session.startedAt = Date.now();
    session.measuredAt = session.startedAt;
    this.intervals = [
      setInterval(() => this.publish(), TICK_MS),
      setInterval(() => !session.logging && this.checkpoint(session), CHECKPOINT_MS),
    ];
    this.publish();
  }

  async pause(): Promise<void> {
    const { session } = this;
    if (!session || session.startedAt === null) return;
    this.halt(session);
    this.publish();
    const text = `已暂停，本次 ${TodoTimeUtils.formatSeconds(session.accumulated)} 已保存`;
    const isSaved = await this.save();
    if (this.session !== session) return;
    this.effects().onMessage(
      isSaved ? { severity: 'success', text } : { severity: 'error', text: SAVE_FAILED },
    );
  }

  /** Adds what has been counted so far, after a checkpoint that is under way. Answers whether it could. */
  async save(): Promise<boolean> {
    const { session } = this;
    while (session?.logging) await session.logging;
    return session && session === this.session ? this.checkpoint(session) : true;
  }

  /** The time stays with the todo that it was spent on. */
  endUnlessOn(todoId: number | undefined): void {
    if (this.session?.todoId !== todoId) void this.end();
  }

  /** Never fails. A session counts for at least one second. */
  async end(): Promise<void> {
    const { session } = this;
    if (!session) return;
    this.halt(session);
    this.session = null;
    this.state.setState({ session: null, isSaving: true });
    try {
      // A checkpoint that fails now gives its seconds back.
      if (session.logging) await session.logging;
      const seconds = Math.max(1, session.accumulated) - session.logged;
      if (seconds > 0) await saveUntilStored(() => this.log(session, seconds));
    } finally {
      this.state.setState({ isSaving: false });
    }
  }

  private async checkpoint(session: Session): Promise<boolean> {
    const seconds = measure(session) - session.logged;
    if (seconds < 1) return true;
    session.logged += seconds;
    session.logging = this.log(session, seconds)
      .then(
        () => true,
        (error) => {
          console.error(`${SAVE_FAILED}:`, error);
          session.logged -= seconds; // they go with the next request
          return false;
        },
      )
      .finally(() => {
        session.logging = null;
      });
    return session.logging;
  }

  private async log(session: Session, seconds: number): Promise<void> {
    const record = await this.effects().onLogFocusTime(session.todoId, seconds);
    session.stored += seconds;
    if (record) this.effects().onTodoUpdated(record);
    this.publish();
  }

  private halt(session: Session): void {
    for (const interval of this.intervals) clearInterval(interval);
    session.accumulated = measure(session);
    session.startedAt = null;
  }

  private publish(): void {
    if (!this.session) return;
    const elapsed = measure(this.session);
    const { todoId, startedAt, stored } = this.session;
    this.state.setState({ session: { todoId, startedAt, elapsed, unstored: Math.max(0, elapsed - stored) } });
  }
}

/** The seconds of the session so far. A clock that is put back takes nothing away from earlier stretches. */
function measure(session: Session): number {
  if (session.startedAt === null) return session.accumulated;
  const now = Date.now();
  if (now - session.measuredAt > LONG_SLEEP_MS) session.startedAt += now - session.measuredAt;
  session.measuredAt = now;
  return session.accumulated + Math.max(0, Math.round((now - session.startedAt) / 1000));
}
