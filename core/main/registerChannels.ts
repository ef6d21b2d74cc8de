import { registerAIHandlers } from '../ipc/aiHandlers';
import { registerAttachmentsHandlers } from '../ipc/attachmentsHandlers';
import { registerClipperHandlers } from '../ipc/clipperHandlers';
import { registerConversationHandlers } from '../ipc/conversationHandlers';
import { registerDataIOHandlers } from '../ipc/dataIOHandlers';
import { registerExportHandlers } from '../ipc/exportHandlers';
import { registerExternalFileHandlers } from '../ipc/externalFileHandlers';
import { registerMediaHandlers } from '../ipc/mediaHandlers';
import { registerMem0Handlers } from '../ipc/mem0Handlers';
import { registerNoteHandlers } from '../ipc/noteHandlers';
import { registerPluginStoreHandlers } from '../ipc/pluginStoreHandlers';
import { registerSettingHandlers } from '../ipc/settingHandlers';
import { registerShortcutHandlers } from '../ipc/shortcutHandlers';
import { registerSttHandlers } from '../ipc/sttHandlers';
import { registerSystemHandlers } from '../ipc/systemHandlers';
import { registerSystemMiscHandlers } from '../ipc/systemMiscHandlers';
import { registerTagHandlers } from '../ipc/tagHandlers';
import { registerWhiteboardHandlers } from '../ipc/whiteboardHandlers';
import { registerWidgetHandlers } from '../ipc/widgetHandlers';
import { getInstance as getLogger } from '../services/LoggerService';
import { validateRelativePath } from '../utils/ipcValidator';
import type { Core } from './Core';
import { registerPhoneConnect } from './phoneConnect';

/**
 * The channels that stand before any service does. Todos, sync and calendars register their own when they are built,
 * windows once there is a window manager.
 */
export function registerChannels({ services, mainWindow, externalFileService }: Core): void {
  const getPluginManager = () => services.pluginManager;

  registerPluginStoreHandlers(() => {
    if (!services.pluginManager) throw new Error('插件管理器尚未初始化');
    return services.pluginManager;
  }, validateRelativePath);
  registerSystemMiscHandlers(services, getLogger);
  registerNoteHandlers(services);
  registerExportHandlers();
  registerConversationHandlers(services);
  registerSettingHandlers(services);
  registerDataIOHandlers(services);
  registerAIHandlers(services);
  registerSttHandlers(services);
  registerWidgetHandlers(
    () => services.widgetService,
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
  registerExternalFileHandlers({ externalFileService, getMainWindow: () => mainWindow.current });
}
