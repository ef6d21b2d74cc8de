import { trimTexts } from '../../../common/trimTexts';
import type {
  CalDAVAccount,
  CalDAVCalendar,
  CalDAVConfig,
  CalDAVStatus,
  CalendarSyncResult,
} from '../../../common/types/todos/calendar';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { getShell } from '../../shell';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import { createBroadcast } from '../../utils/windows/broadcast';
import { CalendarRuns } from '../calendars/CalendarRuns';
import { createHandler } from '../calendars/createHandler';
import { SyncMappings } from '../calendars/SyncMappings';
import { SyncTimer, toIntervalMs } from '../calendars/SyncTimer';
import { downloads, uploads } from '../calendars/storedSettings';
import { TodosAtStart } from '../calendars/TodosAtStart';
import { adoptAddresses } from './adopt';
import { CalDAVClient } from './CalDAVClient';
import type { CalDAVRun } from './CalDAVRun';
import { CalendarStates } from './CalendarStates';
import { hasForeignServer, hasUnreadablePassword, isSavedHere, readConfig, writeConfig } from './config';
import { syncRemoteToLocal } from './download';
import { explainFailure } from './explainFailure';
import { ItemFormat } from './ItemFormat';
import { ItemRecords } from './ItemRecords';
import { TodosWithoutItem } from './TodosWithoutItem';
import { hasUnsent, reopenItems, syncLocalToRemote } from './upload';

const TAG = '[CalDAV]';
/** Whoever has switched the calendar on waits for the answer, and so does a window that closes. */
const TEST_LIMIT_MS = 15_000;
const NOT_SET_UP = 'CalDAV 未配置或未启用';
const OTHER_SERVER =
  '另一台电脑更改了 CalDAV 服务器的地址，这里的日历同步已停止。要继续，请核对地址，重新输入密码并启用';

/** Keeps the todos in step with the to-do items of one calendar on a CalDAV server. */
export class CalDAVSyncService {
  private readonly syncMappings: SyncMappings;
  private readonly records: ItemRecords;
  private readonly states: CalendarStates;
  private readonly runs: CalendarRuns;
  /**
   * Field initialisers run before the constructor body, so this.runs is still unset here; the
   * arrow functions read it only when called. The result of an automatic run is dropped and its
   * failure logged, so no rejection reaches the timer.
   */
  private readonly syncTimer = new SyncTimer(
    TAG,
    () =>
      this.syncNow().then(
        () => {},
        (error) => console.error(`${TAG} 自动同步失败:`, error),
      ),
    () => this.runs.isCutOff,
  );
  private davClient?: Promise<CalDAVClient>;
  private lastSyncTime: Date | null = null;

  constructor(
    private readonly todos = new TodoDAO(),
    private readonly settings = new SettingDAO(),
    webDavCarriesTodos = () => false,
  ) {
    // The records must exist before the states, which are given the same instance that each run
    // carries.
    this.runs = new CalendarRuns(TAG, webDavCarriesTodos);
    this.syncMappings = new SyncMappings(settings, 'caldav_sync_mappings', TAG);
    this.records = new ItemRecords(settings);
    this.states = new CalendarStates(settings, this.records);
    this.setupIpcHandlers();
  }

  /** Resumes the automatic runs. Asks no server, and never fails. */
  async initialize(): Promise<void> {
    try {
      const { enabled, serverUrl, calendarUrl, syncInterval } = await this.getConfig();
      // All three values are needed: with a server but no chosen calendar, no timer starts here.
      if (enabled && serverUrl && calendarUrl) this.startAutoSync(toIntervalMs(Number(syncInterval)));
    } catch (error) {
      console.error(`${TAG} 初始化失败:`, error);
    }
  }

  /** At a start: what was done elsewhere since the last run would stand open here, and remind. */
  catchUp(): void {
    this.syncTimer.catchUp();
  }

  /** At the end of the program. */
  async finish(awaited: AbortSignal): Promise<void> {
    // Stopping the timer comes first, so that no new automatic run is started while the last one
    // is being finished.
    this.stopAutoSync();
    const { enabled, calendarUrl, syncDirection } = readConfig(this.settings);
    // The final run exists to send local changes, so a setup that only downloads ends here.
    if (!enabled || !calendarUrl || !uploads(syncDirection)) return;
    const { todos, syncMappings: mappings, records } = this;
    await this.runs.finish(awaited, {
      hasUnsent: async () => hasUnsent({ todos, mappings, records }),
      sync: () => this.syncNow(),
    });
  }

  async testConnection({
    password,
    ...entered
  }: CalDAVAccount): Promise<{ connected: true; calendars: CalDAVCalendar[] }> {
    // The password is kept out of the trimming, since a space at its start or end may belong to
    // it.
    const account = { ...trimTexts(entered), password };
    console.log(`${TAG} 测试连接:`, account.serverUrl);
    try {
      const client = await CalDAVClient.connect(account, AbortSignal.timeout(TEST_LIMIT_MS));
      return { connected: true, calendars: await client.listCalendars() };
    } catch (error) {
      throw new Error(explainFailure(error));
    }
  }

  async getConfig(): Promise<CalDAVConfig> {
    return readConfig(this.settings);
  }

  async saveConfig(config: CalDAVConfig): Promise<undefined> {
    writeConfig(this.settings, config);
    // The held client was built from the earlier settings; without this, the next run would still
    // use the old server or password.
    this.davClient = undefined;
    if (config.enabled) this.startAutoSync(toIntervalMs(Number(config.syncInterval)));
    else this.stopAutoSync();
  }

  async getSyncStatus(): Promise<CalDAVStatus> {
    const { enabled, calendarUrl } = await this.getConfig();
    // A foreign server counts as switched on in the status even where the saved setting says off,
    // so that the stop shows up together with its reason.
    const isStopped = hasForeignServer(this.settings);
    return {
      enabled: enabled || isStopped,
      syncing: this.runs.syncInProgress,
      lastSync: this.lastSyncTime?.toISOString() ?? null,
      error: this.runs.lastError ?? this.findObstacle(),
      mappingCount: this.syncMappings.size,
      calendarUrl,
    };
  }

  async initClient(): Promise<CalDAVClient> {
    const obstacle = this.findObstacle();
    // These checks come before the held client is returned, so a client built earlier is no longer
    // handed out once an obstacle appears.
    if (obstacle || !isSavedHere(this.settings)) throw new Error(obstacle ?? NOT_SET_UP);
    // Callers that arrive while a connection is being built get the same promise, so one
    // connection serves them both.
    if (this.davClient) return this.davClient;
    const config = readConfig(this.settings);
    if (!config.enabled || !config.serverUrl) throw new Error(NOT_SET_UP);
    // The promise is held, so that saving also drops a client that is still being built.
    this.davClient = CalDAVClient.connect(config).catch((error: unknown) => {
      // A rejected promise left here would fail every later call too; clearing it lets the next
      // call connect again, while the present callers still get the error.
      this.davClient = undefined;
      throw error;
    });
    return this.davClient;
  }

  /** A todo that fails is told in the result and skipped. Of a field that has changed on both sides, ours wins. */
  syncNow(): Promise<CalendarSyncResult> {
    return this.runs.run(async () => {
      const { calendarUrl, syncDirection } = readConfig(this.settings);
      const timestamp = new Date().toISOString();
      try {
        const run = await this.prepareRun(calendarUrl);
        const localToRemote = uploads(syncDirection) ? await this.upload(run) : 0;
        const remoteToLocal = downloads(syncDirection) ? await syncRemoteToLocal(run) : 0;
        if (uploads(syncDirection)) await reopenItems(run);
        const { errors } = run;
        if (errors.length === 0) this.recordSuccess(new Date());
        return { timestamp, localToRemote, remoteToLocal, conflicts: 0, errors };
      } catch (error) {
        throw new Error(explainFailure(error));
      }
    });
  }

  startAutoSync(intervalMs: number): void {
    this.syncTimer.start(intervalMs);
  }

  stopAutoSync(): void {
    this.syncTimer.stop();
  }

  /** What has stopped the runs, where the user didn't. */
  private findObstacle(): string | null {
    // The foreign server is checked first, so its message wins when the password is unreadable as
    // well.
    if (hasForeignServer(this.settings)) return OTHER_SERVER;
    return hasUnreadablePassword(this.settings) ? UNREADABLE_SECRET : null;
  }

  private async upload(run: CalDAVRun): Promise<number> {
    const { client, calendarUrl } = run;
    // Addresses are adopted before anything is sent, so that the upload works with the outcome.
    adoptAddresses(run, await this.states.follow(client, calendarUrl));
    const count = await syncLocalToRemote(run);
    // Our own uploads change the calendar on the server, so its state is followed once more. With
    // a count of 0 nothing was sent and the second request is spared.
    if (count > 0) await this.states.follow(client, calendarUrl);
    return count;
  }

  private recordSuccess(end: Date): void {
    // Storing comes first: if it throws, the time in memory stays unchanged and syncNow reports
    // the run as failed.
    this.settings.set('caldav_last_sync', end.toISOString());
    this.lastSyncTime = end;
  }

  private async prepareRun(calendarUrl: string): Promise<CalDAVRun> {
    // Asking for the client first means that a missing setup is reported before a missing
    // calendar.
    const client = await this.initClient();
    if (!calendarUrl) throw new Error('未选择日历');
    const all = this.todos.findAll({ includeCompleted: true });
    return {
      client,
      calendarUrl,
      format: await ItemFormat.load(),
      todos: this.todos,
      atStart: new TodosAtStart(all),
      withoutItem: new TodosWithoutItem(all.filter(({ id }) => this.syncMappings.itemOf(id) === undefined)),
      mappings: this.syncMappings,
      records: this.records,
      tickedElsewhere: [],
      errors: [],
      onTodosChanged: () => createBroadcast(getShell())('todo:changed', undefined),
    };
  }

  private setupIpcHandlers(): void {
    const { channels } = getShell();
    // Each method is bound, because the handler calls it detached from the service and it would
    // otherwise lose its this.
    channels.handle(
      'caldav:test-connection',
      createHandler(`${TAG} 连接测试`, this.testConnection.bind(this)),
    );
    channels.handle('caldav:save-config', createHandler(`${TAG} 保存配置`, this.saveConfig.bind(this)));
    channels.handle('caldav:get-config', createHandler(`${TAG} 获取配置`, this.getConfig.bind(this)));
    channels.handle('caldav:sync', createHandler(`${TAG} 同步`, this.syncNow.bind(this)));
    channels.handle('caldav:get-status', createHandler(`${TAG} 获取状态`, this.getSyncStatus.bind(this)));
  }
}
