import { ask } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { AppUpdateCheck, Distribution, SystemPage } from '../types/system/appUpdate';
import type {
  MessageBoxAnswer,
  MessageBoxOptions,
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SaveDialogOptions,
  SystemNotification,
} from '../types/system/dialog';
import type { StorageUsage } from '../types/system/storageUsage';
import type { UnsentWords } from '../types/system/unsentWords';
import type { SystemAbilities } from '../types/system/window';

type FolderName = 'home' | 'userData' | 'documents' | 'downloads' | 'desktop' | 'pictures' | 'temp';

/** Dialogs are modal to the window that asks. */
export const systemMembers = {
  /** As Node.js names it: "win32", "darwin" or "linux". */
  getPlatform: ask('system:get-platform')<() => string>(),
  getAbilities: ask('system:get-abilities')<() => SystemAbilities>(),
  getVersion: ask('system:get-version')<() => string>(),
  checkForUpdates: ask('system:check-for-updates')<() => AppUpdateCheck>(),
  getDistribution: ask('system:get-distribution')<() => Distribution>(),
  openSystemPage: ask('system:open-system-page')<(page: SystemPage) => ResultEnvelope>(),
  getPath: ask('system:get-path')<(name: FolderName) => string>(),
  getStorageUsage: ask('system:get-storage-usage')<() => StorageUsage>(),
  keepUnsentWords: ask('system:keep-unsent-words')<(words: UnsentWords) => ResultEnvelope<undefined>>(),
  /** Those of earlier runs that no page has changed in this one. */
  getUnsentWords: ask('system:get-unsent-words')<() => readonly UnsentWords[]>(),
  showOpenDialog: ask('system:show-open-dialog')<(options: OpenDialogOptions) => OpenDialogAnswer>(),
  showSaveDialog: ask('system:show-save-dialog')<(options: SaveDialogOptions) => SaveDialogAnswer>(),
  showMessageBox: ask('system:show-message-box')<(options: MessageBoxOptions) => MessageBoxAnswer>(),
  openDataFolder: ask('system:open-data-folder')<() => ResultEnvelope>(),
  /** Answers a data URL. The image may lie anywhere; the request fails when it can't be used. */
  readImageAsBase64: ask('system:read-image-as-base64')<(filePath: string) => string>(),
  writeText: ask('system:write-text')<(text: string) => boolean>(),
  readText: ask('system:read-text')<() => string>(),
  showNotification: ask('system:show-notification')<(options: SystemNotification) => ResultEnvelope>(),
  /** Web addresses only. */
  openExternal: ask('system:open-external')<(url: string) => ResultEnvelope>(),
  openPath: ask('system:open-path')<(targetPath: string) => ResultEnvelope>(),
} as const;
