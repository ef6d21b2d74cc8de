/*
 * Maps the id of each settings section to a component that is imported on demand. An entry gives
 * the import and the name of the export to show, which must match the module. Some entries add a
 * function that imports a further module and asks for the data of that section.
 */
import { type LateComponent, lazily } from '../utils/lazily';

/** What each section shows, by its id. Each is loaded when it is first opened. */
export const TABS: Readonly<Record<number, LateComponent<object>>> = {
  0: lazily(() => import('./general/GeneralTab'), 'GeneralTab'),
  1: lazily(() => import('./appearance/AppearanceTab'), 'AppearanceTab'),
  2: lazily(() => import('./shortcuts/ShortcutsTab'), 'ShortcutsTab'),
  3: lazily(() => import('./ai/AiSettings'), 'AiSettings'),
  4: lazily(() => import('./stt/SttSettings'), 'SttSettings'),
  5: lazily(
    () => import('./memory/MemorySettings'),
    'MemorySettings',
    async () => (await import('./memory/useEngineStatus')).askForEngineStatus(),
  ),
  6: lazily(
    () => import('./cloud/CloudSyncTab'),
    'CloudSyncTab',
    async () => (await import('./cloud/overview/useSyncOverview')).askForSyncBackends(),
  ),
  7: lazily(() => import('./proxy/ProxySettings'), 'ProxySettings'),
  8: lazily(
    () => import('./data/DataTab'),
    'DataTab',
    async () => (await import('./data/StorageUsageCard')).askForStorageUsage(),
  ),
  9: lazily(() => import('./mcp/MCPSettings'), 'MCPSettings'),
  10: lazily(() => import('./editor/EditorTab'), 'EditorTab'),
  11: lazily(() => import('./about/AboutTab'), 'AboutTab'),
  12: lazily(
    () => import('../clipper/ClipperSettingsPanel'),
    'ClipperSettingsPanel',
    async () => {
      // Two modules are needed here. They are imported side by side, and so are the two questions
      // that follow; the promise is fulfilled only when both have been answered, and one failure
      // rejects it.
      const [{ askForClipperStatus }, { askForBrowsers }] = await Promise.all([
        import('../clipper/useClipperStatus'),
        import('../clipper/useBrowsers'),
      ]);
      await Promise.all([askForClipperStatus(), askForBrowsers()]);
    },
  ),
  13: lazily(
    () => import('./files/FilesTab'),
    'FilesTab',
    async () => (await import('./files/useFileTypes')).askForFileTypes(),
  ),
  14: lazily(() => import('./todo/TodoTab'), 'TodoTab'),
  15: lazily(() => import('./phone/PhoneConnectSettings'), 'PhoneConnectSettings'),
  16: lazily(() => import('./desktopCards/DesktopCardsSettings'), 'DesktopCardsSettings'),
};
