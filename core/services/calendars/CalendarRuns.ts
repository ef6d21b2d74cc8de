import { errorMessage } from '../../../common/errorMessage';
import type { CalendarSyncResult } from '../../../common/types/todos/calendar';

const GOES_BY_WEBDAV = '待办正在通过 WebDAV 同步，日历同步已暂停。请在云同步的“待办”一行选择其中一种方式';

/** The runs of one calendar: never two at once, and none while the todos travel through WebDAV. */
export class CalendarRuns {
  syncInProgress = false;
  private lastFailure: string | null = null;

  constructor(
    private readonly logTag: string,
    private readonly webDavCarriesTodos: () => boolean,
  ) {}

  /** Why there are no runs now, or why the last one failed, wholly or in part. Null once one has gone well. */
  get lastError(): string | null {
    return this.webDavCarriesTodos() ? GOES_BY_WEBDAV : this.lastFailure;
  }

  async run(work: () => Promise<CalendarSyncResult>): Promise<CalendarSyncResult> {
    if (this.syncInProgress) throw new Error('同步正在进行中');
    // Each copy would come back through the other way as a new todo, without end.
    if (this.webDavCarriesTodos()) throw new Error(GOES_BY_WEBDAV);
    this.syncInProgress = true;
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
    } finally {
      this.syncInProgress = false;
    }
  }
}
