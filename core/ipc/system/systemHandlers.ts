/*
 * Registers the channels through which pages reach the computer: facts about the program, unsent
 * words, dialogs, notifications, the clipboard and opening things outside. The shell is fetched
 * once and handed to one function per area, which takes the parts it needs. Input from a page is
 * checked before it reaches the system, and most failures are answered as values; reading a
 * picture rejects instead.
 */
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type { SystemPage } from '../../../common/types/system/appUpdate';
import { getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { attemptData } from '../../services/attempt';
import { toDataUrl } from '../../services/images/imageTypes';
import { UNSENT_FILES, UnsentWordsFile } from '../../services/unsentWords/UnsentWordsFile';
import { checkForAppUpdates } from '../../services/updateCheck/checkForAppUpdates';
import { getShell, type Shell } from '../../shell';
import { getLocalUsageStats } from '../../utils/files/storageUsage';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { validateImagePath, validateString, validateUrl } from '../../utils/ipcValidator';
import { toEnvelope } from '../failures';
import { openPath } from '../openPath';

export { checkForAppUpdates };

/** What only the core may touch: the computer, its dialogs and its other programs. */
export function registerSystemHandlers(): void {
  // The handlers keep this shell for good, so it has to be installed before the registration.
  const shell = getShell();
  registerProgram(shell);
  registerUnsentWords(shell);
  registerDialogs(shell);
  registerClipboard(shell);
  registerOpening(shell);
}

function registerProgram({ channels, program, windows }: Shell): void {
  channels.handle('system:get-platform', () => program.platform);
  channels.handle('system:get-abilities', () => windows.getAbilities());
  channels.handle('system:get-version', () => program.version);
  // Read at each request, like the other facts here, so the answer follows the present state of
  // the program.
  channels.handle('system:get-distribution', () => (program.isStorePackage ? 'microsoft-store' : 'direct'));
  channels.handle('system:check-for-updates', () => checkForAppUpdates());
  channels.handle('system:get-path', (_sender, name) => program.getPath(name));
  channels.handle('system:get-storage-usage', () => getLocalUsageStats(program.getPath('userData')));
}

function registerUnsentWords({ channels }: Shell): void {
  let file: UnsentWordsFile | undefined;
  const getFile = () => {
    // Made at the first request and then kept, so both channels work on the same object and the
    // user data path is not needed at registration.
    file ??= new UnsentWordsFile(path.join(getUserDataPath(), UNSENT_FILES.pages));
    return file;
  };
  // Keeping can fail, for example while writing, and the page learns of it through the envelope.
  // Reading below answers the words bare.
  channels.handle('system:keep-unsent-words', (_sender, words) => toEnvelope(() => getFile().keep(words)));
  channels.handle('system:get-unsent-words', () => getFile().getFormer());
}

function registerDialogs({ channels, dialogs, notifications, program }: Shell): void {
  // The dialogs get the window of the asking page, not whichever has the focus, so that they
  // belong to the page that waits for them.
  channels.handle('system:show-open-dialog', ({ window }, options) =>
    dialogs.showOpenDialog(options, window),
  );
  channels.handle('system:show-save-dialog', ({ window }, options) =>
    dialogs.showSaveDialog(options, window),
  );
  channels.handle('system:show-message-box', ({ window }, options) =>
    dialogs.showMessageBox(options, window),
  );
  channels.handle('system:show-notification', async (_sender, options) => {
    const logo = path.join(program.resourcesFolder, 'logo.png');
    // A picture named by the page wins, then the logo if the file is there, else none. Without the
    // check, a path to a missing file would be handed to the system.
    const icon = options.icon || (existsSync(logo) ? logo : undefined);
    const support = await notifications.show({ ...options, icon });
    return support === 'done' ? { success: true } : { success: false, error: '系统不支持通知' };
  });
}

function registerClipboard({ channels, clipboard }: Shell): void {
  channels.handle('system:write-text', async (_sender, text) => {
    // The answer waits for the writing; if that fails, the request rejects and true is not sent.
    await clipboard.writeText(text);
    return true;
  });
  channels.handle('system:read-text', () => clipboard.readText());
}

/**
 * The type of a page name does not exist at run time, and a request can carry any value, so the
 * permitted names are also needed as a list.
 */
const SYSTEM_PAGES: readonly SystemPage[] = ['store-updates', 'startup-apps'];

function registerOpening({ channels, system }: Shell): void {
  channels.handle('system:open-system-page', async (_sender, page) => {
    // The list is checked first, and a name outside it never reaches the system. A system that
    // cannot open a listed page gives the same error.
    const isOpen = SYSTEM_PAGES.includes(page) && (await system.openSettingsPage(page)) === 'done';
    return isOpen ? { success: true } : { success: false, error: '不支持的系统页面' };
  });
  channels.handle('system:open-data-folder', () =>
    attemptData('打开数据文件夹', async () => {
      // Null means that no database has been opened yet. The error is thrown inside the attempt
      // and thereby becomes a failure value.
      const database = getDatabaseManager().getDatabasePath();
      if (database === null) throw new Error('数据库未初始化');
      await openPath(path.dirname(database));
    }),
  );
  // The check runs inside the attempt, so a malformed address is answered as a failure and
  // openExternal is not called.
  channels.handle('system:open-external', (_sender, url) =>
    attemptData('打开外部链接', () => system.openExternal(validateUrl(url))),
  );
  channels.handle('system:open-path', (_sender, targetPath) =>
    attemptData('打开本地路径', () => openPath(validateString(targetPath, '文件路径'))),
  );
  // Success is the data URL itself, with no envelope to carry a failure, so problems are reported
  // by rejecting. The original error is logged and kept as the cause, while the page gets its
  // message behind a fixed prefix.
  channels.handle('system:read-image-as-base64', async (_sender, filePath) => {
    try {
      const image = validateImagePath(filePath);
      return toDataUrl(image, await readFile(image));
    } catch (error) {
      console.error('读取图片文件失败:', error);
      throw new Error(`读取图片文件失败: ${errorMessage(error)}`, { cause: error });
    }
  });
}
