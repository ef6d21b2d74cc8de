import { isToday } from 'date-fns';
import { createStore } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { goOnTicking, tickTodo } from '../../store/todos/ticks';
import { notifyInfo, reportFailure } from '../../ui/notify/notify';
import { pause } from '../../utils/time/pause';
import { isRepeatNotStarted, isTodoCompleted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { isTickOfOtherDay } from './isTickOfOtherDay';

const ARMED_MS = 3000;
/** The sweep is seen before the row may leave its list. */
const SWEEP_MS = 150;
const AFTERGLOW_MS = 1000;

export interface CompletionEffects {
  /** At the second click, before the request. */
  readonly onConfirmed?: () => void;
  /** The core has stored it: reload, and tell the host. */
  readonly onToggled: (change: 'completed' | 'reopened') => unknown;
}

export interface CompletionMarks {
  /** These wait for their second click. */
  readonly armedIds: ReadonlySet<number>;
  readonly celebratingIds: ReadonlySet<number>;
}

/** Completing a todo takes two clicks, so that none vanishes by accident; reopening takes one. */
export class TwoClickCompletion {
  readonly marks = createStore<CompletionMarks>(() => ({ armedIds: new Set(), celebratingIds: new Set() }));
  private readonly disarmTimers = new Map<number, ReturnType<typeof setTimeout>>();
  /** The request is a toggle: a second one before the row shows the first would undo it. */
  private readonly underWay = new Set<number>();

  constructor(private readonly effects: () => CompletionEffects) {}

  /** A tick that is shown on another day counts for that one. */
  readonly toggle = async (todo: TodoRecord, day = new Date()): Promise<void> => {
    const { id } = todo;
    if (isTickOfOtherDay(todo, day)) return;
    // A repeating todo has moved on to its next day by then.
    const isDoneToday = isToday(day) && isTodoDoneOnDay(todo, day);
    if (!isDoneToday && isRepeatNotStarted(todo)) return notifyInfo('下一周期未到，暂不可完成');
    // What was completed a moment ago is still in its place, and a third click is meant for that.
    if (this.underWay.has(id) || this.marks.getState().celebratingIds.has(id)) return;
    if (isDoneToday || isTodoCompleted(todo)) return this.send(id, 'reopened');
    if (!this.disarmTimers.has(id)) return this.arm(id);

    this.disarm(id);
    this.effects().onConfirmed?.();
    await this.celebrate(id, () => this.send(id, 'completed'));
  };

  /** Shows the sweep on a todo while the work lasts and a moment longer, however it ends. */
  readonly celebrate = async <Result>(id: number, work: () => Promise<Result>): Promise<Result> => {
    this.mark('celebratingIds', id, true);
    try {
      return await work();
    } finally {
      setTimeout(() => this.mark('celebratingIds', id, false), AFTERGLOW_MS);
    }
  };

  private async send(id: number, change: 'completed' | 'reopened'): Promise<void> {
    this.underWay.add(id);
    try {
      if (change === 'completed') await pause(SWEEP_MS);
      await tickTodo(id);
      await this.effects().onToggled(change);
    } catch (error) {
      this.mark('celebratingIds', id, false);
      reportFailure(error, '更新待办事项');
    } finally {
      this.underWay.delete(id);
    }
  }

  private arm(id: number): void {
    goOnTicking();
    this.disarmTimers.set(
      id,
      setTimeout(() => this.disarm(id), ARMED_MS),
    );
    this.mark('armedIds', id, true);
  }

  private disarm(id: number): void {
    clearTimeout(this.disarmTimers.get(id));
    this.disarmTimers.delete(id);
    this.mark('armedIds', id, false);
  }

  private mark(name: keyof CompletionMarks, id: number, isOn: boolean): void {
    const ids = new Set(this.marks.getState()[name]);
    if (isOn) ids.add(id);
    else ids.delete(id);
    this.marks.setState({ [name]: ids });
  }
}
