/*
 * Registers the program's channels on a recording shell and compares them with the requests that
 * the bridge declares. `registerChannels` runs first, with an empty service table; the classes and
 * functions that register channels of their own follow, so that the recorded calls of `handle` can
 * be set against the whole list. A request without a handler, a handler without a request and a
 * double registration would each break the one expectation.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { bridge } from '../../common/bridge';
import { requestsOf } from '../../common/bridgeMembers';
import { pageOnlyRequests } from '../../common/namespaces/withoutMember';
import { SettingDAO } from '../dao/SettingDAO';
import { TodoDAO } from '../dao/TodoDAO';
import { useTestDatabase } from '../dao/testDatabase';
import { setupMCPHandlers } from '../ipc/ai/mcpHandlers';
import { SyncIPCHandler } from '../ipc/sync/SyncIPCHandler';
import { registerWindowHandlers } from '../ipc/system/windowHandlers';
import { CalDAVSyncService } from '../services/caldav/CalDAVSyncService';
import { ExternalFileService } from '../services/externalFiles/ExternalFileService';
import { GoogleCalendarService } from '../services/googleCalendar/GoogleCalendarService';
import { LongWork } from '../services/longWork/LongWork';
import { SettingsService } from '../services/settings/SettingsService';
import { TodoService } from '../services/todos/TodoService';
import { WindowManager } from '../services/windows/WindowManager';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { MainWindow } from './desktop/mainWindow';
import { registerOpenView } from './desktop/openView';
import { registerChannels } from './registerChannels';

const manager = useTestDatabase();
const folder = mkdtempSync(path.join(tmpdir(), 'zezar-channels-'));
afterAll(() => {
  installShell();
  rmSync(folder, { recursive: true });
});

it('answers every request that a page can make, each once', () => {
  const { shell, channels } = createRecordingShell(folder);
  installShell(shell);
  // The spy must stand before the first registration, since earlier calls would be missing from
  // its list. It still passes them on to the real `handle`.
  const handle = vi.spyOn(channels, 'handle');
  const mainWindow = new MainWindow({
    shell,
    isDev: false,
    readCloseToTray: () => undefined,
    hasTrayIcon: async () => false,
    onBlur: () => {},
    onFocus: () => {},
  });
  registerChannels({
    shell,
    isDev: false,
    services: {},
    mainWindow,
    externalFileService: new ExternalFileService(folder),
    longWork: new LongWork({ shell, mainWindow }),
  });
  new TodoService(new TodoDAO(manager));
  registerWindowHandlers(new WindowManager(new SettingsService(new SettingDAO(manager))));
  registerOpenView(mainWindow);
  setupMCPHandlers(undefined, mainWindow);
  // The test doesn't wait for this promise, so the expectation counts just the channels that are
  // registered before `initialize` first suspends.
  void new SyncIPCHandler().initialize();
  new CalDAVSyncService(new TodoDAO(manager), new SettingDAO(manager));
  new GoogleCalendarService(new TodoDAO(manager), new SettingDAO(manager));

  const wanted = new Set(requestsOf({ bridge, pageOnlyRequests }).map(({ channel }) => channel));
  // The calls stay a list while the wanted channels are a set: a channel handled twice gives ['a',
  // 'a'] against ['a'] and fails. Sorting takes the order of registration out of the comparison.
  expect(handle.mock.calls.map(([channel]) => channel).sort()).toEqual([...wanted].sort());
});
