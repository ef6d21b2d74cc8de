import { request } from '../bridgeMembers';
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
  getPlatform: request('system:get-platform')<() => string>(),
  getAbilities: request('system:get-abilities')<() => SystemAbilities>(),
  getVersion: request('system:get-version')<() => string>(),
  checkForUpdates: request('system:check-for-updates')<() => AppUpdateCheck>(),
  getDistribution: request('system:get-distribution')<() => Distribution>(),
  openSystemPage: request('system:open-system-page')<(page: SystemPage) => ResultEnvelope>(),
  getPath: request('system:get-path')<(name: FolderName) => string>(),
  getStorageUsage: request('system:get-storage-usage')<() => StorageUsage>(),
  keepUnsentWords: request('system:keep-unsent-words')<(words: UnsentWords) => ResultEnvelope<undefined>>(),
  /** Those of earlier runs that no page has changed in this one. */
  getUnsentWords: request('system:get-unsent-words')<() => readonly UnsentWords[]>(),
  showOpenDialog: request('system:show-open-dialog')<(options: OpenDialogOptions) => OpenDialogAnswer>(),
  showSaveDialog: request('system:show-save-dialog')<(options: SaveDialogOptions) => SaveDialogAnswer>(),
  showMessageBox: request('system:show-message-box')<(options: MessageBoxOptions) => MessageBoxAnswer>(),
  openDataFolder: request('system:open-data-folder')<() => ResultEnvelope>(),
  /** Answers a data URL. The image may lie anywhere; the request fails when it can't be used. */
  readImageAsBase64: request('system:read-image-as-base64')<(filePath: string) => string>(),
  writeText: request('system:write-text')<(text: string) => boolean>(),
  readText: request('system:read-text')<() => string>(),
  showNotification: request('system:show-notification')<(options: SystemNotification) => ResultEnvelope>(),
  /** Web addresses only. */
  openExternal: request('system:open-external')<(url: string) => ResultEnvelope>(),
  openPath: request('system:open-path')<(targetPath: string) => ResultEnvelope>(),
} as const;
