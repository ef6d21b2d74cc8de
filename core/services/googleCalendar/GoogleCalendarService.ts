import { errorMessage } from '../../../common/errorMessage';
import type {
  CalendarSyncResult,
  GoogleCalendarConfig,
  GoogleCalendarEntry,
  GoogleCalendarSettings,
  GoogleCalendarStatus,
} from '../../../common/types/todos/calendar';
import { withTimeout } from '../../../common/withTimeout';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { getShell } from '../../shell';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import { createBroadcast } from '../../utils/windows/broadcast';
import { CalendarRuns } from '../calendars/CalendarRuns';
import { createHandler } from '../calendars/createHandler';
import { DescriptionFormat } from '../calendars/DescriptionFormat';
import { SyncMappings } from '../calendars/SyncMappings';
import { SyncTimer, toIntervalMs } from '../calendars/SyncTimer';
import { downloads, readText, uploads } from '../calendars/storedSettings';
import { TodosAtStart } from '../calendars/TodosAtStart';
import { adoptEarlierEvents, eventIdOf } from './adopt';
import { hasStatus } from './askGoogle';
import { hasUnreadableToken, isComplete, readConfig, writeConfig } from './config';
import { listEvents, syncRemoteToLocal } from './download';
import { EventRecords, openStoredEvents, type StoredEvents } from './EventRecords';
import { GoogleAccount } from './GoogleAccount';
import type { GoogleRun } from './GoogleRun';
import { MESSAGES } from './messages';
import { GOOGLE } from './surroundings';
import { hasUnsent, syncDeletedTodos, syncLocalToRemote } from './upload';

const TAG = '[GoogleCalendar]';
const LAST_SYNC_KEY = 'google_calendar_last_sync';
/** After these every further run would fail alike. */
const LOST_AUTHORIZATION = /未授权|授权已过期|401|403/;

interface Calendars {
  readonly calendars: readonly GoogleCalendarEntry[];
}

/** Connects the user's Google account, and keeps the todos in step with the events of one of its calendars. */
export class GoogleCalendarService {
  private readonly account: GoogleAccount;
  private readonly syncMappings: SyncMappings;
  private readonly storedEvents: StoredEvents;
  /**
   * Kept here and not in the run, so that a later run can see inserts whose answer is still due.
   * It lives in memory only and starts empty with each service.
   */
  private readonly openInserts = new Map<number, string>();
  private readonly runs: CalendarRuns;
  /**
   * The callbacks read `this.runs` only when called. Field initializers run before the constructor
   * body assigns it, so passing its value here directly would give undefined.
   */
  private readonly syncTimer = new SyncTimer(
    TAG,
    () => this.runOnTimer(),
    () => this.runs.isCutOff,
  );

  /**
   * Building an instance registers the IPC channels, so a second instance registers them again.
   */
  constructor(
    private readonly todos = new TodoDAO(),
    private readonly settings = new SettingDAO(),
    webDavCarriesTodos = () => false,
    private readonly google = GOOGLE,
  ) {
    this.runs = new CalendarRuns(TAG, webDavCarriesTodos);
    this.account = new GoogleAccount(settings, google);
    this.syncMappings = new SyncMappings(settings, 'google_calendar_sync_mappings', TAG);
    this.storedEvents = openStoredEvents(settings);
    this.setupIpcHandlers();
  }

  /** Resumes the automatic runs. Never fails. */
  async initialize(): Promise<void> {
    try {
      this.ensureAutoSyncFromConfig();
    } catch (error) {
      console.error(`${TAG} 初始化失败:`, error);
    }
  }

  /** At the end of the program. */
  async finish(awaited: AbortSignal): Promise<void> {
    // The timer goes first, so that it starts no further run while the last one is awaited.
    this.stopAutoSync();
    const config = readConfig(this.settings);
    if (!isComplete(config) || !uploads(config.syncDirection)) return;
    await this.runs.finish(awaited, {
      // This run is prepared just to be looked at. If something is unsent, `syncNow` prepares its
      // own.
      hasUnsent: async () => hasUnsent(await this.prepareRun(config.calendarId)),
      sync: () => this.syncNow(),
    });
  }

  /** Answers once the user has granted access in the browser. An authorization that is still waiting ends. */
  async startOAuthFlowWithLocalServer(): Promise<Calendars> {
    await this.account.authorizeInBrowser();
    return this.finishAuthorization();
  }

  async completeOAuthFlow(authCode: string): Promise<Calendars & { readonly connected: true }> {
    const { calendars } = await this.account.authorizeWithCode(authCode, () => this.finishAuthorization());
    return { connected: true, calendars };
  }

  async listCalendars(): Promise<GoogleCalendarEntry[]> {
    // Outside the `try`, so a missing authorization reaches the caller as it is and does not lead
    // to `disconnect`.
    const api = this.account.requireApi();
    try {
      return await withTimeout(api.listCalendars(), this.google.limits.listMs, MESSAGES.listTimeOut);
    } catch (error) {
      // Only 401 and 403 are taken as lost access. A timeout or server error is passed on and
      // leaves the account connected.
      if (!hasStatus(error, 401, 403)) throw error;
      await this.disconnect();
      throw new Error(MESSAGES.expired);
    }
  }

  async disconnect(): Promise<undefined> {
    this.account.forget();
    this.stopAutoSync();
  }

  async getConfig(): Promise<GoogleCalendarConfig> {
    return readConfig(this.settings);
  }

  async saveConfig(config: GoogleCalendarSettings): Promise<undefined> {
    writeConfig(this.settings, config);
    this.ensureAutoSyncFromConfig();
  }

  /**
   * The error of the last run takes precedence; an unreadable token is reported only when there is
   * none. An empty `lastSync` text becomes null.
   */
  async getSyncStatus(): Promise<GoogleCalendarStatus> {
    const { enabled, connected, calendarId } = readConfig(this.settings);
    return {
      enabled,
      connected,
      syncing: this.runs.syncInProgress,
      lastSync: readText(this.settings, LAST_SYNC_KEY) || null,
      error: this.runs.lastError ?? (hasUnreadableToken(this.settings) ? UNREADABLE_SECRET : null),
      mappingCount: this.syncMappings.size,
      calendarId,
    };
  }

  /** A todo or an event that fails is told in the result and skipped. */
  syncNow(): Promise<CalendarSyncResult> {
    return this.runs.run(async () => {
      const { calendarId, syncDirection } = readConfig(this.settings);
      const run = await this.prepareRun(calendarId);
      // Must precede the steps below, which could take events missing with the whole calendar for
      // deleted ones.
      await this.expectCalendar(run);
      const timestamp = new Date().toISOString();
      if (run.mappings.size === 0 && run.withoutEvent.size > 0)
        adoptEarlierEvents(run, await listEvents(run));
      const localToRemote = uploads(syncDirection) ? await syncLocalToRemote(run) : 0;
      const deleted = uploads(syncDirection) ? await syncDeletedTodos(run) : 0;
      const remoteToLocal = downloads(syncDirection) ? await syncRemoteToLocal(run) : 0;

      const { errors } = run;
      // A run with errors keeps the former time, but mappings and records are saved regardless, so
      // that what did succeed is known to the next run. An exception skips all three.
      if (errors.length === 0) this.settings.set(LAST_SYNC_KEY, new Date().toISOString());
      this.syncMappings.save();
      run.records.save();
      return { timestamp, localToRemote, remoteToLocal, deleted, conflicts: 0, errors };
    });
  }

  startAutoSync(intervalMs: number): void {
    this.syncTimer.start(intervalMs);
    this.syncTimer.catchUp();
  }

  stopAutoSync(): void {
    this.syncTimer.stop();
  }

  private async finishAuthorization(): Promise<Calendars> {
    // Listing comes first: if it fails, the timer is not started for an account that can't be
    // used.
    const calendars = await this.listCalendars();
    this.ensureAutoSyncFromConfig();
    return { calendars };
  }

  private async prepareRun(calendarId: string): Promise<GoogleRun> {
    const api = this.account.requireApi();
    if (!calendarId) throw new Error('未选择日历');
    const descriptions = await DescriptionFormat.load();
    // One reading serves both `atStart` and `withoutEvent`, so they describe the same moment.
    // Later edits can be told apart from it.
    const all = this.todos.findAll();
    const withoutEvent = all.filter(({ id }) => this.syncMappings.itemOf(id) === undefined);
    return {
      api,
      calendarId,
      limits: this.google.limits,
      descriptions,
      todos: this.todos,
      atStart: new TodosAtStart(all),
      mappings: this.syncMappings,
      withoutEvent: new Map(withoutEvent.map((todo) => [eventIdOf(todo), todo])),
      records: new EventRecords(this.storedEvents, calendarId),
      openInserts: this.openInserts,
      errors: [],
      onTodosChanged: () => createBroadcast(getShell())('todo:changed', undefined),
    };
  }

  /** After a change of the account every event would look as if the user had deleted it. */
  private async expectCalendar({ api, calendarId, limits }: GoogleRun): Promise<void> {
    try {
      await withTimeout(api.findCalendar(calendarId), limits.listMs, MESSAGES.listTimeOut);
    } catch (error) {
      // Only a 404 means that the calendar is gone. Other failures, timeouts included, keep their
      // own message.
      throw hasStatus(error, 404) ? new Error(MESSAGES.noCalendar) : error;
    }
  }

  private ensureAutoSyncFromConfig(): void {
    const config = readConfig(this.settings);
    // `parseInt` gives NaN for text such as "soon", and `toIntervalMs` has to turn that into a
    // usable interval.
    if (isComplete(config)) this.startAutoSync(toIntervalMs(Number.parseInt(config.syncInterval, 10)));
    else this.stopAutoSync();
  }

  private async runOnTimer(): Promise<void> {
    try {
      if (isComplete(readConfig(this.settings))) await this.syncNow();
      else this.stopAutoSync();
    } catch (error) {
      console.error(`${TAG} 自动同步失败:`, error);
      // Decided by the message text: "授权已过期" matches and ends the timer, while "offline" is just
      // logged and the next interval tries again.
      if (LOST_AUTHORIZATION.test(errorMessage(error))) this.stopAutoSync();
    }
  }

  private setupIpcHandlers(): void {
    const { channels } = getShell();
    const startAuth = () => this.startOAuthFlowWithLocalServer();
    const completeAuth = (code: string) => this.completeOAuthFlow(code);
    // Wraps the list in an object, so that this channel answers in the same shape as the
    // authorization channels.
    const list = async () => ({ calendars: await this.listCalendars() });
    const saveConfig = (config: GoogleCalendarSettings) => this.saveConfig(config);
    const getConfig = () => this.getConfig();
    const getStatus = () => this.getSyncStatus();
    const sync = () => this.syncNow();
    const disconnect = () => this.disconnect();
    channels.handle('google-calendar:start-auth', createHandler(`${TAG} 启动授权`, startAuth));
    channels.handle('google-calendar:complete-auth', createHandler(`${TAG} 完成授权`, completeAuth));
    channels.handle('google-calendar:list-calendars', createHandler(`${TAG} 获取日历列表`, list));
    channels.handle('google-calendar:save-config', createHandler(`${TAG} 保存配置`, saveConfig));
    channels.handle('google-calendar:get-config', createHandler(`${TAG} 获取配置`, getConfig));
    channels.handle('google-calendar:get-status', createHandler(`${TAG} 获取状态`, getStatus));
    channels.handle('google-calendar:sync', createHandler(`${TAG} 同步`, sync));
    channels.handle('google-calendar:disconnect', createHandler(`${TAG} 断开连接`, disconnect));
  }
}
