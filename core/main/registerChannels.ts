/*
 * Connects the channels of the pages with their handlers, at a time when the service table may
 * still be empty. The handlers therefore get the table itself or functions that look a service up,
 * and not the services as they are now. When a later step puts a service into this same table, a
 * handler that looks it up at the time of the request finds it.
 */
import { registerAIHandlers } from '../ipc/ai/aiHandlers';
import { registerConversationHandlers } from '../ipc/ai/conversationHandlers';
import { registerMem0Handlers } from '../ipc/ai/mem0Handlers';
import { registerSttHandlers } from '../ipc/ai/sttHandlers';
import { requireService } from '../ipc/failures';
import { registerAttachmentsHandlers } from '../ipc/files/attachmentsHandlers';
import { registerDataIOHandlers } from '../ipc/files/dataIOHandlers';
import { registerExportHandlers } from '../ipc/files/exportHandlers';
import { registerExternalFileHandlers } from '../ipc/files/externalFileHandlers';
import { registerMediaHandlers } from '../ipc/files/mediaHandlers';
import { registerNoteHandlers } from '../ipc/notes/noteHandlers';
import { registerTagHandlers } from '../ipc/notes/tagHandlers';
import { registerWhiteboardHandlers } from '../ipc/notes/whiteboardHandlers';
import { registerClipperHandlers } from '../ipc/plugins/clipperHandlers';
import { registerPluginStoreHandlers } from '../ipc/plugins/pluginStoreHandlers';
import { registerLongWorkHandlers } from '../ipc/system/longWorkHandlers';
import { registerSettingHandlers } from '../ipc/system/settingHandlers';
import { registerShortcutHandlers } from '../ipc/system/shortcutHandlers';
import { registerSystemHandlers } from '../ipc/system/systemHandlers';
import { registerSystemMiscHandlers } from '../ipc/system/systemMiscHandlers';
import { registerWidgetHandlers } from '../ipc/widgets/widgetHandlers';
import { getInstance as getLogger } from '../services/LoggerService';
import { validateRelativePath } from '../utils/ipcValidator';
import { registerPhoneConnect } from './areas/phoneConnect';
import type { Core } from './Core';

/**
 * The channels that stand before any service does. Todos, sync and calendars register their own when they are built,
 * windows once there is a window manager.
 */
export function registerChannels({ services, mainWindow, externalFileService, longWork }: Core): void {
  // Reads the property anew at each call. A plain `services.pluginManager` would hand over the
  // value of this moment, undefined while the plugins are not wired yet, and the handlers would be
  // left with that.
  const getPluginManager = () => services.pluginManager;

  registerPluginStoreHandlers(() => {
    // The plugin store gets an error when the manager is missing, while the widget and clipper
    // handlers get undefined from `getPluginManager` and have to deal with it.
    if (!services.pluginManager) throw new Error('插件管理器尚未初始化');
    return services.pluginManager;
  }, validateRelativePath);
  registerSystemMiscHandlers(services, getLogger);
  registerLongWorkHandlers(longWork);
  registerNoteHandlers(services);
  registerExportHandlers();
  registerConversationHandlers(services);
  registerSettingHandlers(services);
  registerDataIOHandlers(services);
  registerAIHandlers(services);
  registerSttHandlers(services);
  registerWidgetHandlers(
    () => services.widgetService,
    getPluginManager,
    () => services.desktopWidgets,
  );
  registerClipperHandlers({
    getIngress: () => services.ingressService,
    getClipService: () => services.clipService,
    getPluginManager,
    getSettingDAO: () => services.clipSettingDAO,
    getBrowserExtension: () => services.browserExtension,
  });
  registerPhoneConnect(services);
  registerMem0Handlers(services);
  registerSystemHandlers();
  registerTagHandlers(services);
  registerShortcutHandlers(() => services.shortcutService);
  registerMediaHandlers(services);
  registerAttachmentsHandlers(services);
  registerWhiteboardHandlers();
  // `externalFileService` belongs to `Core` and exists already, so it is passed as it is. The
  // window and the image service are looked up at the call, because neither needs to exist yet
  // when the channels are registered.
  registerExternalFileHandlers({
    externalFileService,
    getMainWindow: () => mainWindow.current,
    getImages: () => requireService(services.imageService),
  });
}
