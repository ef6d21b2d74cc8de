import { DAY_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { TrashPolicy, TrashRetentionDays } from '../../../common/types/notes/trash';
import type { StoredTime } from '../../../common/types/stored';
import { findExpiredNotes } from '../../dao/notes/findExpiredNotes';
import { SettingDAO } from '../../dao/SettingDAO';
import { formatStoredTime, markStoredTime, storedNow } from '../../utils/time/storedTime';
import { NoteService } from './NoteService';

const INTERVAL = 6 * 60 * 60 * 1000;
const LOOK_MS = 60_000;
const USUAL_DAYS = 30;
const SINCE = 'trash_retention_since';
const IN_FORCE = 'trash_retention_in_force';
/** Between two runs. Whoever was away for longer finds the trash as it was. */
const LONGEST_PAUSE = 90 * DAY_MS;

interface PurgeResult {
  readonly policy: TrashPolicy;
  readonly purged: number;
  /** Absent when there were none. */
  readonly ids?: readonly number[];
}

/** Deletes trashed notes for good once the retention period that the user chose is over. */
export class TrashRetention {
  static readonly ALLOWED_DAYS: readonly TrashRetentionDays[] = [0, 7, 14, 30, 60, 90];

  private timer: NodeJS.Timeout | undefined;
  private clockTimer: NodeJS.Timeout | undefined;
  /** What the clock has shown since the last run. */
  private latest = 0;
  private wasSetBack = false;

  constructor(
    private readonly settings = new SettingDAO(),
    private readonly notes = new NoteService(),
  ) {}

  getPolicy(): TrashPolicy {
    const days = findAllowedDays(this.settings.get('trash_retention_days')?.value) ?? USUAL_DAYS;
    const since = this.settings.get(SINCE)?.value;
    return { days, since: since ? String(since) : this.countFrom(storedNow()) };
  }

  /** The row's own time tells of the last run. */
  private countFrom(since: StoredTime): StoredTime {
    this.settings.set(SINCE, since, 'string', '回收站自动清理的起算时间');
    return since;
  }

  /**
   * The clock can stand wrong for a while, as after an empty battery. What was deleted then looks years old afterwards, and
   * under a clock that is ahead everything does. So after each leap the time in the trash begins anew.
   */
  private settleStart(): void {
    const now = Date.now();
    const { value, created_at } = this.settings.get(SINCE) ?? {};
    const [since, lastRun] = [readTime(value), readTime(created_at)];
    const pause = now - lastRun;
    const isPutRight = lastRun < since - DAY_MS && since <= now;
    this.watchClock();
    const hasLeapt = this.wasSetBack || isPutRight || pause < -DAY_MS || pause > LONGEST_PAUSE;
    const beginsAnew = this.takePeriod() === 'shortened' || hasLeapt;
    [this.latest, this.wasSetBack] = [now, false];
    this.countFrom(beginsAnew ? findNewStart(now, [since, lastRun]) : this.getPolicy().since);
  }

  /** A shorter one that has come from another computer must not empty the trash at once: nobody was asked here. */
  private takePeriod(): 'shortened' | 'same or longer' {
    const { days } = this.getPolicy();
    const former = findAllowedDays(this.settings.get(IN_FORCE)?.value) ?? days;
    this.putInForce(days);
    return days !== 0 && (former === 0 || days < former) ? 'shortened' : 'same or longer';
  }

  private putInForce(days: TrashRetentionDays): void {
    this.settings.set(IN_FORCE, days, 'number', '这台电脑上生效的回收站保留天数');
  }

  /** Set back and put right again between two runs, it would leave no trace but in what was deleted meanwhile. */
  private watchClock(): void {
    const now = Date.now();
    this.wasSetBack ||= now < this.latest - DAY_MS;
    this.latest = Math.max(this.latest, now);
  }

  async setDays(value: number | string): Promise<PurgeResult> {
    const days = findAllowedDays(value);
    if (days === undefined) throw new Error('不支持的保留天数');
    this.settings.set('trash_retention_days', days, 'number', '回收站保留天数（0 为不自动清理）');
    this.putInForce(days);
    return this.purgeExpired();
  }

  /** How many notes such a period would delete at once. */
  countExpired(value: number): number {
    return this.findExpired(findAllowedDays(value) ?? 0).length;
  }

  private findExpired(days: TrashRetentionDays): number[] {
    const { since } = this.getPolicy();
    return days === 0 ? [] : findExpiredNotes(this.notes.noteDAO.getDB(), days, since);
  }

  async purgeExpired(): Promise<PurgeResult> {
    this.settleStart();
    const policy = this.getPolicy();
    const ids = this.findExpired(policy.days);
    if (ids.length === 0) return { policy, purged: 0 };

    // Nothing may run between selection and deletion: a note restored meanwhile must not be caught.
    const answer = await this.notes.batchPermanentDeleteNotes(ids);
    if (!answer.success) throw new Error(answer.error || '清理回收站失败');
    console.log(`[TrashRetention] 已永久删除 ${ids.length} 篇超过 ${policy.days} 天的回收站笔记`);
    return { policy, purged: ids.length, ids };
  }

  /** Purges now and every six hours. */
  start(): void {
    this.stop();
    const purge = async () => {
      try {
        await this.notes.dbManager.whenWritable(() => this.purgeExpired());
      } catch (error) {
        console.warn('[TrashRetention] 清理失败:', errorMessage(error));
      }
    };
    this.timer = setInterval(purge, INTERVAL).unref();
    this.clockTimer = setInterval(() => this.watchClock(), LOOK_MS).unref();
    void purge();
  }

  stop(): void {
    clearInterval(this.timer);
    clearInterval(this.clockTimer);
  }
}

function readTime(stored: unknown): number {
  return Date.parse(String(markStoredTime(stored)));
}

/**
 * Put right after less than the longest pause, a clock that was behind would look like one. So nothing counts from before the
 * latest time that was seen, unless that was far ahead.
 */
function findNewStart(now: number, seen: readonly number[]): StoredTime {
  const credible = seen.filter((time) => time < now + LONGEST_PAUSE);
  return formatStoredTime(new Date(Math.max(now, ...credible)));
}

function findAllowedDays(value: unknown): TrashRetentionDays | undefined {
  return TrashRetention.ALLOWED_DAYS.find((days) => String(days) === String(value).trim());
}
