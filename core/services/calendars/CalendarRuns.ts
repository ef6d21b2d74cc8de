import { errorMessage } from '../../../common/errorMessage';
import type { CalendarSyncResult } from '../../../common/types/todos/calendar';
import { giveTime } from '../../utils/time/giveTime';
import { classifyError } from '../sync/service/classifyError';

const GOES_BY_WEBDAV = '待办正在通过 WebDAV 同步，日历同步已暂停。请在云同步的“待办”一行选择其中一种方式';

/** The runs of one calendar: never two at once, and none while the todos travel through WebDAV. */
export class CalendarRuns {
  private current?: Promise<CalendarSyncResult>;
  private lastFailure: string | null = null;

  constructor(
    private readonly logTag: string,
    private readonly webDavCarriesTodos: () => boolean,
  ) {}

  get syncInProgress(): boolean {
    return this.current !== undefined;
  }

  /** Whether the last one has found no network. */
  get isCutOff(): boolean {
    return classifyError(this.lastFailure) === 'network';
  }

  /** Why there are no runs now, or why the last one failed, wholly or in part. Null once one has gone well. */
  get lastError(): string | null {
    return this.webDavCarriesTodos() ? GOES_BY_WEBDAV : this.lastFailure;
  }

  async run(work: () => Promise<CalendarSyncResult>): Promise<CalendarSyncResult> {
    if (this.syncInProgress) throw new Error('同步正在进行中');
    // Each copy would come back through the other way as a new todo, without end.
    if (this.webDavCarriesTodos()) throw new Error(GOES_BY_WEBDAV);
    this.current = this.report(work);
    try {
      return await this.current;
    } finally {
      this.current = undefined;
    }
  }

  /**
   * At the end of the program: sends what the calendar doesn't have yet. What still runs when the time is over, or when somebody
   * waits for the end, is cut off, and the next run goes on from there.
   */
  async finish(
    awaited: AbortSignal,
    steps: { readonly hasUnsent: () => Promise<boolean>; readonly sync: () => Promise<unknown> },
  ): Promise<void> {
    if (!awaited.aborted && !this.webDavCarriesTodos())
      await giveTime(this.sendLast(awaited, steps), awaited);
  }

  private async sendLast(
    awaited: AbortSignal,
    { hasUnsent, sync }: Parameters<CalendarRuns['finish']>[1],
  ): Promise<void> {
    try {
      await Promise.allSettled([this.current]);
      if ((await hasUnsent()) && !awaited.aborted) await sync();
    } catch (error) {
      if (!awaited.aborted) console.error(`${this.logTag} 最后一次同步失败:`, errorMessage(error));
    }
  }

  private async report(work: () => Promise<CalendarSyncResult>): Promise<CalendarSyncResult> {
    console.log(`${this.logTag} 开始同步...`);
    try {
      const result = await work();
      console.log(`${this.logTag} 同步完成:`, result);
      this.lastFailure = result.errors[0] ?? null;
      return result;
    } catch (error) {
      console.error(`${this.logTag} 同步失败:`, error);
      this.lastFailure = errorMessage(error);
      throw error;
    }
  }
}
