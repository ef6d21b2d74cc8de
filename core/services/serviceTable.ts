import type { DatabaseManager } from '../dao/DatabaseManager';
import type { NoteDAO } from '../dao/NoteDAO';
import type { SettingDAO } from '../dao/SettingDAO';
import type { TodoDAO } from '../dao/TodoDAO';
import type { AIService } from './AIService';
import type { AIChatService } from './aichat';
import type { CalDAVSyncService } from './CalDAVSyncService';
import type { ConversationService } from './ConversationService';
import type { ClipService } from './clipper/ClipService';
import type { IngressService } from './clipper/ingress/IngressService';
import type { AssistantServices } from './contracts/assistant';
import type { BackupServices } from './contracts/backup';
import type { ClipperServices } from './contracts/clipper';
import type { DataImportServices } from './contracts/dataImport';
import type { McpInstallServices } from './contracts/mcpInstall';
import type { MemoryServices } from './contracts/memory';
import type { PluginServices } from './contracts/plugins';
import type { SpeechServices } from './contracts/speech';
import type { SyncServices } from './contracts/sync';
import type { WidgetServices } from './contracts/widgets';
import type { EditorDraftService } from './EditorDraftService';
import type { GoogleCalendarService } from './GoogleCalendarService';
import type { HistoricalDataMigrationService } from './HistoricalDataMigrationService';
import type { ImageService } from './ImageService';
import type { Mem0Service } from './Mem0Service';
import type { NetworkService } from './NetworkService';
import type { NoteService } from './NoteService';
import type { NotificationService } from './NotificationService';
import type { OfflineSyncQueue } from './OfflineSyncQueue';
import type { ProxyService } from './ProxyService';
import type { SettingsService } from './SettingsService';
import type { ShortcutService } from './ShortcutService';
import type { STTService } from './STTService';
import type { TagService } from './TagService';
import type { TodoService } from './TodoService';
import type { TrashRetention } from './TrashRetention';
import type { WidgetService } from './WidgetService';
import type { WebSearchService } from './websearch';

/**
 * Where the handlers of requests find the services. It is empty while the handlers are registered and fills during the
 * start, so a handler looks its service up at each request.
 */
export interface ServiceTable
  extends AssistantServices,
    BackupServices,
    ClipperServices,
    DataImportServices,
    McpInstallServices,
    MemoryServices,
    PluginServices,
    SpeechServices,
    SyncServices,
    WidgetServices {
  dbManager?: DatabaseManager;
  editorDraftService?: EditorDraftService;
  noteService?: NoteService;
  settingsService?: SettingsService;
  todoService?: TodoService;
  tagService?: TagService;
  conversationService?: ConversationService;
  imageService?: ImageService;
  noteDAO?: NoteDAO;
  todoDAO?: TodoDAO;
  /** The setting store that the clipper's channels read. */
  clipSettingDAO?: SettingDAO;
  trashRetention?: TrashRetention;
  aiService?: AIService;
  sttService?: STTService;
  webSearchService?: WebSearchService;
  widgetService?: WidgetService;
  clipService?: ClipService;
  ingressService?: IngressService;
  /** There once the engines have started. */
  aiChatService?: AIChatService;
  mem0Service?: Mem0Service;
  migrationService?: HistoricalDataMigrationService;
  notificationService?: NotificationService;
  calDAVSyncService?: CalDAVSyncService;
  googleCalendarService?: GoogleCalendarService;
  proxyService?: ProxyService;
  networkService?: NetworkService;
  offlineSyncQueue?: OfflineSyncQueue;
  shortcutService?: ShortcutService;
}
