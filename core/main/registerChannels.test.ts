import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { bridge } from '../../common/bridge';
import { pageOnlyRequests } from '../../common/namespaces/withoutMember';
import { SettingDAO } from '../dao/SettingDAO';
import { TodoDAO } from '../dao/TodoDAO';
import { useTestDatabase } from '../dao/testDatabase';
import { setupMCPHandlers } from '../ipc/mcpHandlers';
import { SyncIPCHandler } from '../ipc/SyncIPCHandler';
import { registerWindowHandlers } from '../ipc/windowHandlers';
import { CalDAVSyncService } from '../services/CalDAVSyncService';
import { ExternalFileService } from '../services/ExternalFileService';
import { GoogleCalendarService } from '../services/GoogleCalendarService';
import { SettingsService } from '../services/SettingsService';
import { TodoService } from '../services/TodoService';
import { WindowManager } from '../services/WindowManager';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { MainWindow } from './mainWindow';
import { registerOpenView } from './openView';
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
  const handle = vi.spyOn(channels, 'handle');
  const mainWindow = new MainWindow({
    shell,
    isDev: false,
    readCloseToTray: () => undefined,
    onBlur: () => {},
    onFocus: () => {},
  });
  registerChannels({
    shell,
    isDev: false,
    services: {},
    mainWindow,
    externalFileService: new ExternalFileService(folder),
  });
  new TodoService(new TodoDAO(manager));
  registerWindowHandlers(new WindowManager(new SettingsService(new SettingDAO(manager))));
  registerOpenView(mainWindow);
  setupMCPHandlers(undefined, mainWindow);
  void new SyncIPCHandler().initialize();
  new CalDAVSyncService(new TodoDAO(manager), new SettingDAO(manager));
  new GoogleCalendarService(new TodoDAO(manager), new SettingDAO(manager));

  const wanted = new Set(listRequests({ bridge, pageOnlyRequests }));
  expect(handle.mock.calls.map(([channel]) => channel).sort()).toEqual([...wanted].sort());
});

function listRequests(table: object): string[] {
  if ('kind' in table && 'channel' in table) return table.kind === 'request' ? [String(table.channel)] : [];
  return Object.values(table).flatMap(listRequests);
}
