/*
 * Builds the services in a fixed order and puts them into the table in `Core`, where later steps,
 * the handlers of the channels and `startUp` find them. `initializeServices` walks through
 * `STEPS`; a step takes what it needs from the core, which earlier steps have filled, and leaves
 * its own result there. Some steps return quietly when something they need is absent, so a step
 * moved too far up can leave a service out without an error. Steps that may fail catch the error
 * themselves; other errors are left to the caller.
 */
import path from 'node:path';
import { errorMessage } from '../../common/errorMessage';
import { getInstance as getDatabaseManager } from '../dao/DatabaseManager';
import { NoteDAO } from '../dao/NoteDAO';
import { SettingDAO } from '../dao/SettingDAO';
import { TodoDAO } from '../dao/TodoDAO';
import { registerWindowHandlers } from '../ipc/system/windowHandlers';
import { AIService } from '../services/aiService/AIService';
import { BackupService } from '../services/backup/BackupService';
import { CloudBackupService } from '../services/backup/CloudBackupService';
import { finishRestore } from '../services/backup/waitingFiles';
import { CalDAVSyncService } from '../services/caldav/CalDAVSyncService';
import { ConversationService } from '../services/conversations/ConversationService';
import { createDesktopWidgetGlass } from '../services/desktopCards/createDesktopWidgetGlass';
import { DesktopWidgets } from '../services/desktopCards/DesktopWidgets';
import { removeUnfinishedFiles } from '../services/exports/unfinishedFiles';
import { GoogleCalendarService } from '../services/googleCalendar/GoogleCalendarService';
import { ImageService } from '../services/images/ImageService';
import { MCPDownloader } from '../services/mcp/MCPDownloader';
import { getInstance as getNetworkService } from '../services/network/NetworkService';
import { ProxyService } from '../services/network/ProxyService';
import { EditorDraftService } from '../services/notes/EditorDraftService';
import { NoteService } from '../services/notes/NoteService';
import { TrashRetention } from '../services/notes/TrashRetention';
import { RecordingCopies } from '../services/recordings/RecordingCopies';
import { NotificationService } from '../services/reminders/NotificationService';
import { SettingsService } from '../services/settings/SettingsService';
import { migrateLegacySettingSecrets } from '../services/settings/secretMigration';
import { ShortcutService } from '../services/shortcuts/ShortcutService';
import { STTService } from '../services/stt/STTService';
import { getInstance as getOfflineSyncQueue } from '../services/sync/OfflineSyncQueue';
import { getInstance as getSyncService } from '../services/sync/V3SyncService';
import { TagService } from '../services/tags/TagService';
import { TodoService } from '../services/todos/TodoService';
import { DataImportService } from '../services/transfer/DataImportService';
import { UNSENT_FILES, UnsentWordsFile } from '../services/unsentWords/UnsentWordsFile';
import { WebSearchService } from '../services/websearch';
import { createWelcomeNotes } from '../services/welcomeNotes';
import { WindowManager } from '../services/windows/WindowManager';
import { getUserDataPath } from '../utils/files/userDataPath';
import { createBroadcast } from '../utils/windows/broadcast';
import { wireClipper, wireIngress } from './areas/clipper';
import { followLinkedTasks } from './areas/linkedTasks';
import { wireMemory } from './areas/memory';
import { followOtherProcesses } from './areas/otherProcesses';
import { wirePlugins } from './areas/plugins';
import { wireWidgets } from './areas/widgets';
import type { Core } from './Core';
import { removeEmptyNotes } from './desktop/emptyNotes';
import { restoreOpenableFileTypes } from './desktop/openableFileTypes';
import { handleReminderActions, keepRemindersTrue } from './desktop/reminderActions';
import { forwardNoteEvents, forwardSettingEvents, forwardTodoEvents, forwardVaultEvents } from './forwarding';

type Step = (core: Core) => void | Promise<void>;

/** Everything that lives as long as the program, in the order in which one needs the other. */
const STEPS: Readonly<Record<string, Step>> = {
  database: async ({ services }) => {
    const manager = getDatabaseManager();
    await manager.initialize();
    // Set after `initialize` has succeeded, so a step that finds `dbManager` in the table finds an
    // initialized database.
    services.dbManager = manager;
  },
  interruptedBackups: async ({ services }) => {
    try {
      // Comes before the services for notes and settings are built. If it throws,
      // `removeUnfinishedFiles` is skipped as well, since both share one `try`, and the start goes
      // on with a warning.
      if (services.dbManager) await finishRestore(services.dbManager);
      await removeUnfinishedFiles();
    } catch (error) {
      console.warn('[Main] 清理中断的备份或恢复失败:', errorMessage(error));
    }
  },
  // The system's keyring has answered by then: secrets can be read from here on.
  desktop: ({ shell }) => shell.program.whenReady(),
  editorDrafts: ({ services, shell }) => {
    const aside = new UnsentWordsFile(path.join(getUserDataPath(), UNSENT_FILES.drafts));
    const drafts = new EditorDraftService(services.dbManager, aside);
    services.editorDraftService = drafts;
    const recover = () => {
      const count = drafts.recover();
      if (count > 0) console.log(`[Drafts] 已恢复 ${count} 篇草稿副本`);
    };
    // Once now, for what an earlier run left behind, and again from the listener below when pages
    // die while the program runs.
    recover();
    // All pages have died then, and those that come back have yet to read the notes.
    shell.windows.on('interrupted', recover);
  },
  recordings: ({ services, shell }) => {
    const copies = new RecordingCopies();
    services.recordingCopies = copies;
    copies.recover();
    shell.windows.on('interrupted', () => copies.recover());
  },
  notes: ({ services }) => {
    services.noteService = new NoteService();
  },
  settings: ({ services }) => {
    services.settingsService = new SettingsService();
  },
  todos: ({ services, shell }) => {
    services.todoService = new TodoService();
    forwardTodoEvents(services.todoService, createBroadcast(shell));
  },
  tags: ({ services }) => {
    services.tagService = new TagService();
  },
  conversations: ({ services }) => {
    services.conversationService = new ConversationService();
  },
  images: ({ services }) => {
    services.imageService = new ImageService();
  },
  dataImport: ({ services, shell }) => {
    const { noteService, settingsService, imageService, todoService } = services;
    // Needs the steps above that build these four services. With one missing there is no
    // `dataImportService`, and no error either.
    if (!noteService || !settingsService || !imageService || !todoService) return;
    const transfer = new DataImportService(noteService, settingsService, imageService, todoService);
    services.dataImportService = transfer;
    forwardVaultEvents(transfer, createBroadcast(shell));
  },
  backups: ({ services }) => {
    const backups = new BackupService();
    services.backupService = backups;
    services.cloudBackupService = new CloudBackupService(backups);
  },
  // Despite its name, `clipSettingDAO` serves far more than the clipper: the assistant, speech,
  // trash, calendars, proxy and desktop cards get this same object. Their steps have to stay below
  // this one, or they find undefined in the table.
  dataAccess: ({ services }) => {
    services.noteDAO = new NoteDAO();
    services.todoDAO = new TodoDAO();
    services.clipSettingDAO = new SettingDAO();
  },
  secretMigration: ({ services }) => {
    try {
      if (services.dbManager) migrateLegacySettingSecrets(services.dbManager.getDatabase());
    } catch (error) {
      console.warn('[Main] 迁移本机机密失败:', errorMessage(error));
    }
  },
  openableFileTypes: ({ services }) => restoreOpenableFileTypes(services.clipSettingDAO),
  trashRetention: ({ services }) => {
    services.trashRetention = new TrashRetention(services.clipSettingDAO, services.noteService);
    services.trashRetention.start();
  },
  // Its conversations and tasks follow when the engines have started: see `startAssistant`.
  assistant: ({ services }) => {
    services.aiService = new AIService(services.clipSettingDAO);
  },
  speech: ({ services }) => {
    services.sttService = new STTService(services.clipSettingDAO);
  },
  webSearch: ({ services }) => {
    // The web search is built around the AI service, so it exists just when the `assistant` step
    // has run before.
    if (services.aiService) services.webSearchService = new WebSearchService(services.aiService);
  },
  widgets: wireWidgets,
  clipper: wireClipper,
  ingress: wireIngress,
  memory: wireMemory,
  reminders: ({ services }) => {
    services.notificationService = new NotificationService();
  },
  sync: ({ services }) => {
    services.syncService = getSyncService();
  },
  caldav: async ({ services }) => {
    services.calDAVSyncService = new CalDAVSyncService(services.todoDAO, services.clipSettingDAO, () =>
      getSyncService().carries('todos'),
    );
    // Awaited without a `catch` of its own: a rejection makes this step fail, unlike the steps
    // that log a warning and go on.
    await services.calDAVSyncService.initialize();
    console.log('[Main] CalDAV sync service initialized');
  },
  googleCalendar: async ({ services }) => {
    services.googleCalendarService = new GoogleCalendarService(
      services.todoDAO,
      services.clipSettingDAO,
      () => getSyncService().carries('todos'),
    );
    await services.googleCalendarService.initialize();
    console.log('[Main] Google Calendar service initialized');
  },
  proxy: ({ services }) => {
    // Just built here. `startUp` applies the configuration when the steps are done, before it
    // starts the assistant and the sync.
    services.proxyService = new ProxyService({ settings: services.clipSettingDAO });
  },
  network: ({ services }) => {
    services.networkService = getNetworkService();
    services.networkService.start();
    services.offlineSyncQueue = getOfflineSyncQueue();
    services.offlineSyncQueue.startAutoFlush();
  },
  mcpInstall: ({ services }) => {
    services.mcpDownloader = new MCPDownloader();
    console.log('[Main] MCP Downloader initialized');
  },
  reminderClicks: ({ services, mainWindow }) => {
    services.todoService?.setNotificationService(services.notificationService ?? null);
    services.notificationService?.on('notification-clicked', (todo) => {
      if (mainWindow.bringForward()) mainWindow.send('todo:focus', todo.id);
    });
  },
  windows: async (core) => {
    const { services, shell, externalFileService } = core;
    if (!services.settingsService) return;
    const manager = new WindowManager(services.settingsService, { glass: createDesktopWidgetGlass() });
    await manager.initializeContentProtection();
    // Attached after `initializeContentProtection` has been awaited, so a window that is created
    // from now on meets a manager that is already initialized.
    shell.windows.on('created', (window) => manager.applyContentProtection(window));
    services.notificationService?.setWindowManager(manager);
    // The steps below take `windowManager` from the core when they run. Without this line
    // `desktopCards` would return at once, and the setting events would be forwarded without a
    // manager.
    core.windowManager = manager;
    externalFileService.setReady();
    registerWindowHandlers(manager);
    handleReminderActions(manager, services);
    core.finishEmptyNotes = removeEmptyNotes(manager, services);
    keepRemindersTrue(manager, services);
  },
  desktopCards: ({ services, windowManager }) => {
    const { clipSettingDAO: settings, widgetService: widgets } = services;
    // After an early return `desktopWidgets` stays undefined, and `restoreDesktopCards` in the
    // start then restores nothing, without a word.
    if (!settings || !widgets || !windowManager) return;
    services.desktopWidgets = new DesktopWidgets({ settings, widgets, windowManager });
  },
  // Only now, so that the first reminder has its window.
  reminderChecks: ({ services }) => services.notificationService?.start(),
  shortcuts: ({ services }) => {
    // Built without a window: `startUp` hands it the main window and the window manager before it
    // registers the shortcuts.
    services.shortcutService = new ShortcutService(services.settingsService, services.noteService);
  },
  forwarding: ({ services, shell, windowManager }) => {
    const broadcast = createBroadcast(shell);
    if (services.noteService) forwardNoteEvents(services.noteService, broadcast);
    if (services.settingsService) forwardSettingEvents(services.settingsService, broadcast, windowManager);
  },
  linkedTasks: followLinkedTasks,
  otherProcesses: ({ services }) => followOtherProcesses(services),
  plugins: wirePlugins,
  welcomeNotes: async ({ services }) => {
    // The sample notes are no condition for the start: an error is logged and the step still ends
    // normally.
    try {
      // A new database beside an account gets its notes from there, these two among them.
      if (!services.noteService || getSyncService().carries('notes')) return;
      if (await createWelcomeNotes(services.noteService)) console.log('示例笔记创建成功');
    } catch (error) {
      console.error('创建示例笔记失败:', error);
    }
  },
};

/** Builds all services. When one that the others need cannot be built, this fails and the program with it. */
export async function initializeServices(core: Core): Promise<void> {
  // Fetched before the `database` step has run, so that step too goes through `whenWritable`, on a
  // manager that isn't initialized yet.
  const manager = getDatabaseManager();
  // `Object.values` gives string keys in the order in which they are written, so the order of
  // `STEPS` is the order of the start. A key that looks like a whole number, such as '10', would
  // jump ahead of the rest. The loop awaits `whenWritable` for one step before it hands over the
  // next.
  for (const step of Object.values(STEPS)) await manager.whenWritable(() => step(core), { isWatched: true });
  console.log('所有服务初始化完成');
}
