/*
 * Describes one object that the start and the request handlers share: the start assigns its
 * fields, and the handlers read them. Because both sides hold the same object, a handler
 * registered early still sees a service that is added later, whereas one that copied the field at
 * registration would keep undefined. The imports are types alone and leave nothing at run time, so
 * a module can use the table without loading the services, and the table itself can't close an
 * import cycle.
 */
import type { DatabaseManager } from '../dao/DatabaseManager';
import type { NoteDAO } from '../dao/NoteDAO';
import type { SettingDAO } from '../dao/SettingDAO';
import type { TodoDAO } from '../dao/TodoDAO';
import type { AIChatService } from './aichat';
import type { AutomationScheduler } from './aichat/automation/AutomationScheduler';
import type { ConversationSessions } from './aichat/sessions/ConversationSessions';
import type { AIService } from './aiService/AIService';
import type { BackupService } from './backup/BackupService';
import type { CloudBackupService } from './backup/CloudBackupService';
import type { CalDAVSyncService } from './caldav/CalDAVSyncService';
import type { BrowserExtension } from './clipper/browserExtension/BrowserExtension';
import type { ClipService } from './clipper/ClipService';
import type { IngressService } from './clipper/ingress/IngressService';
import type { ConversationService } from './conversations/ConversationService';
import type { DesktopWidgets } from './desktopCards/DesktopWidgets';
import type { GoogleCalendarService } from './googleCalendar/GoogleCalendarService';
import type { ImageService } from './images/ImageService';
import type { MCPDownloader } from './mcp/MCPDownloader';
import type { HistoricalDataMigrationService } from './memory/HistoricalDataMigrationService';
import type { Mem0Service } from './memory/Mem0Service';
import type { NetworkService } from './network/NetworkService';
import type { ProxyService } from './network/ProxyService';
import type { EditorDraftService } from './notes/EditorDraftService';
import type { NoteService } from './notes/NoteService';
import type { TrashRetention } from './notes/TrashRetention';
import type { PluginManager } from './plugins/PluginManager';
import type { RecordingCopies } from './recordings/RecordingCopies';
import type { NotificationService } from './reminders/NotificationService';
import type { SettingsService } from './settings/SettingsService';
import type { ShortcutService } from './shortcuts/ShortcutService';
import type { STTService } from './stt/STTService';
import type { OfflineSyncQueue } from './sync/OfflineSyncQueue';
import type { V3SyncService } from './sync/V3SyncService';
import type { TagService } from './tags/TagService';
import type { TodoService } from './todos/TodoService';
import type { DataImportService } from './transfer/DataImportService';
import type { WebSearchService } from './websearch';
import type { WidgetService } from './widgets/WidgetService';

/**
 * Where the handlers of requests find the services. It is empty while the handlers are registered and fills during the
 * start, so a handler looks its service up at each request.
 */
export interface ServiceTable {
  /**
   * Optional like the other fields: a request that comes before the service is there reads
   * undefined, and its handler has to cope with that.
   */
  dbManager?: DatabaseManager;
  editorDraftService?: EditorDraftService;
  /**
   * Its recover moves away whatever copies it finds, so it has to run before the first write of
   * this start. A recording still in progress would be taken for one that a crash has left.
   */
  recordingCopies?: RecordingCopies;
  noteService?: NoteService;
  settingsService?: SettingsService;
  todoService?: TodoService;
  tagService?: TagService;
  conversationService?: ConversationService;
  imageService?: ImageService;
  dataImportService?: DataImportService;
  backupService?: BackupService;
  cloudBackupService?: CloudBackupService;
  noteDAO?: NoteDAO;
  todoDAO?: TodoDAO;
  /** The setting store that the clipper's channels read. */
  clipSettingDAO?: SettingDAO;
  trashRetention?: TrashRetention;
  aiService?: AIService;
  sttService?: STTService;
  webSearchService?: WebSearchService;
  widgetService?: WidgetService;
  desktopWidgets?: DesktopWidgets;
  pluginManager?: PluginManager;
  clipService?: ClipService;
  ingressService?: IngressService;
  browserExtension?: BrowserExtension;
  mcpDownloader?: MCPDownloader;
  /** These three are there once the engines have started. */
  aiChatService?: AIChatService;
  conversationSessions?: ConversationSessions;
  automationScheduler?: AutomationScheduler;
  mem0Service?: Mem0Service;
  migrationService?: HistoricalDataMigrationService;
  notificationService?: NotificationService;
  syncService?: V3SyncService;
  calDAVSyncService?: CalDAVSyncService;
  googleCalendarService?: GoogleCalendarService;
  proxyService?: ProxyService;
  networkService?: NetworkService;
  offlineSyncQueue?: OfflineSyncQueue;
  shortcutService?: ShortcutService;
}
