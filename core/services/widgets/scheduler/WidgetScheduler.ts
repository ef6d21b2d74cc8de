/*
 * Looks through the stored reminders of all instances every 20 seconds and hands those that are
 * due to `fire`. No reminder is held in memory: `list`, `set`, `remove` and each tick read the
 * store anew, so a change counts from the next tick on. The path of a due reminder is `tick`,
 * `settle`, `moveOn`, store, and only then `fire`.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { getInstance } from '../../../dao/DatabaseManager';
import { WidgetError } from '../WidgetError';
import { findTimes, nextOccurrence } from './nextOccurrence';
import type { ScheduleStore, StoredSchedule } from './ScheduleStore';
import { readScheduleItem, type ScheduleItem } from './scheduleItem';

export const MAX_REMINDERS = 50;
const TICK_MS = 20_000;
/** A reminder that was last due longer ago than this is no longer worth showing. */
const CATCH_UP_MS = 12 * 60 * 60 * 1000;

export type FireReminder = (widgetId: string, instanceId: string, item: ScheduleItem) => void;

/** The timed reminders of widgets. They come whether their widget is shown or not. */
export class WidgetScheduler {
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly store: ScheduleStore,
    private readonly fire: FireReminder,
  ) {}

  start(): void {
    if (this.timer) return;
    // `unref` keeps this timer alone from holding the process open.
    this.timer = setInterval(() => void this.tick(), TICK_MS).unref();
    // The interval first fires after 20 seconds; this check catches up at once.
    void this.tick();
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  /** Earliest first. */
  list(widgetId: string, instanceId: string): ScheduleItem[] {
    return this.store.read(widgetId, instanceId).sort((a, b) => a.at - b.at);
  }

  /** Takes the place of a reminder with the same id. */
  set(widgetId: string, instanceId: string, input: Readonly<Record<string, unknown>>): ScheduleItem {
    const item = readScheduleItem(input, Date.now());
    const others = this.store.read(widgetId, instanceId).filter(({ id }) => id !== item.id);
    // The reminder being replaced is not among the others, so with 50 stored it can still be
    // changed.
    if (others.length >= MAX_REMINDERS)
      throw new WidgetError('TOO_MANY', `每个实例最多 ${MAX_REMINDERS} 个提醒`);
    this.store.write(widgetId, instanceId, [...others, item]);
    return item;
  }

  remove(widgetId: string, instanceId: string, id: string): boolean {
    const items = this.store.read(widgetId, instanceId);
    const others = items.filter((item) => item.id !== id);
    if (others.length === items.length) return false;
    this.store.write(widgetId, instanceId, others);
    return true;
  }

  /**
   * Its callers drop the promise, so a failure has to be caught here. The next tick tries again.
   */
  private async tick(): Promise<void> {
    try {
      await getInstance().whenWritable(() => {
        const now = Date.now();
        for (const schedule of this.store.loadAll()) this.settle(schedule, now);
      });
    } catch (error) {
      console.error('[WidgetScheduler] 检查提醒失败', errorMessage(error));
    }
  }

  private settle({ widgetId, instanceId, items }: StoredSchedule, now: number): void {
    const due = items.filter(({ at }) => at <= now);
    if (due.length === 0) return;
    // Written first: on a full disk the same reminder would come again at every tick.
    this.store.write(
      widgetId,
      instanceId,
      items.flatMap((item) => moveOn(item, now)),
    );
    // `due` still holds the old times. A daily reminder left at nine o'clock three days ago was
    // last due an hour ago if it is ten now, so it fires once, not four times.
    for (const item of due.filter((item) => now - latestTime(item, now) <= CATCH_UP_MS)) {
      try {
        this.fire(widgetId, instanceId, item);
      } catch (error) {
        // One failure does not hold up the rest. The reminder has already moved on, so it is not
        // sent again.
        console.error('[WidgetScheduler] 提醒发送失败', errorMessage(error));
      }
    }
  }
}

function latestTime({ at, repeat, day }: ScheduleItem, now: number): number {
  return repeat ? findTimes(at, repeat, now, day).latest : at;
}

/**
 * A one-off that is due gives an empty list, by which `flatMap` removes it. `day` is passed along
 * so that a monthly reminder of the 31st returns from 28 February to 31 March.
 */
function moveOn(item: ScheduleItem, now: number): ScheduleItem[] {
  if (item.at > now) return [item];
  return item.repeat ? [{ ...item, at: nextOccurrence(item.at, item.repeat, now, item.day) }] : [];
}
