import { SettingDAO } from '../../dao/SettingDAO';
import { type ConvertDocument, convertDocumentIsolated } from '../../services/documents';
import {
  type ExternalFileService,
  FILE_TYPES,
  getEnabledExtensions,
  getEnabledFileTypes,
  setEnabledFileTypes,
} from '../../services/externalFiles/ExternalFileService';
import { type DesktopWindow, getShell, type OpenDialogOptions } from '../../shell';
import { bringForward } from '../../utils/windows/bringForward';
import { toEnvelope } from '../failures';
import { readBytes } from './readBytes';

interface ExternalFileParts {
  readonly externalFileService: ExternalFileService;
  readonly getMainWindow: () => DesktopWindow | undefined;
  readonly convertDocument?: ConvertDocument;
  /** Asked for at each use: the database opens later than the channels. */
  readonly getSettings?: () => Pick<SettingDAO, 'setMultiple'>;
}

/**
 * Files from outside. None of these channels lets a page name a file that nobody handed over: only the system and the
 * open dialog do that.
 */
export function registerExternalFileHandlers(parts: ExternalFileParts): void {
  registerEditing(parts.externalFileService);
  registerOpening(parts);
  registerFileTypes(parts.getSettings ?? (() => new SettingDAO()));
  registerClipboard();
}

function registerEditing(files: ExternalFileService): void {
  const { channels } = getShell();

  channels.handle('external-file:stage-draft', (_sender, filePath, draft) =>
    toEnvelope(() => files.stageDraft(filePath, draft)),
  );
  channels.handle('external-file:clear-draft', (_sender, filePath, token) =>
    toEnvelope(() => {
      files.clearDraft(filePath, token);
      return undefined;
    }),
  );
  channels.handle('external-file:read', (_sender, filePath) => toEnvelope(() => files.read(filePath)));
  channels.handle('external-file:render', (_sender, filePath, text) =>
    toEnvelope(() => files.render(filePath, text)),
  );
  channels.handle('external-file:write', (_sender, filePath, text, options) =>
    toEnvelope(() => files.write(filePath, text, options)),
  );
  channels.handle('external-file:write-whiteboard', (_sender, filePath, scene, options) =>
    toEnvelope(() => files.writeWhiteboard(filePath, scene, options)),
  );
}

function registerOpening({
  externalFileService,
  getMainWindow,
  convertDocument = convertDocumentIsolated,
}: ExternalFileParts): void {
  const { channels, dialogs, system } = getShell();

  channels.handle('external-file:show-open-dialog', ({ window }) =>
    toEnvelope(async () => {
      const { filePaths } = await dialogs.showOpenDialog(describeOpenDialog(), window);
      return filePaths.filter((file) => externalFileService.open(file));
    }),
  );
  channels.handle('external-file:convert', (_sender, bytes, name) =>
    toEnvelope(() => convertDocument({ buffer: readBytes(bytes), name: name ?? '' })),
  );
  channels.handle('external-file:reveal', async (_sender, filePath) =>
    toEnvelope(async () => {
      await system.showItemInFolder(externalFileService.resolveAllowed(filePath));
      return undefined;
    }),
  );
  channels.handle('external-file:show-note', (_sender, noteId) => {
    const window = getMainWindow();
    if (!window || window.isDestroyed()) return { success: false, error: '主窗口不可用' };
    bringForward(window);
    window.send('app-menu:command', { command: 'open-note', payload: noteId });
    return { success: true };
  });
}

function describeOpenDialog(): OpenDialogOptions {
  const enabled = getEnabledFileTypes();
  return {
    title: '打开文件',
    properties: ['openFile', 'multiSelections'],
    filters: [
      { name: '支持的文件', extensions: getEnabledExtensions() },
      ...FILE_TYPES.filter(({ id }) => enabled.includes(id)).map(({ name, extensions }) => ({
        name,
        extensions,
      })),
    ],
  };
}

function registerFileTypes(getSettings: () => Pick<SettingDAO, 'setMultiple'>): void {
  const { channels } = getShell();

  channels.handle('external-file:get-file-types', () => ({
    success: true,
    data: { types: FILE_TYPES, enabled: getEnabledFileTypes() },
  }));
  channels.handle('external-file:set-file-types', (_sender, ids) =>
    toEnvelope(() => {
      const enabled = setEnabledFileTypes(ids);
      getSettings().setMultiple({
        openable_file_types: {
          value: enabled.join(','),
          type: 'string',
          description: '可以用 Zezar 打开的文件类型',
        },
        // A type that a later version adds is not in here, and so starts enabled.
        openable_file_types_known: {
          value: FILE_TYPES.map(({ id }) => id).join(','),
          type: 'string',
          description: '保存文件类型设置时已有的类型',
        },
      });
      return enabled;
    }),
  );
}

/** Pages have a clipboard of their own, but only in the window that has the focus. */
function registerClipboard(): void {
  const { channels, clipboard } = getShell();

  channels.handle('external-file:copy-text', (_sender, text) =>
    toEnvelope(async () => {
      await clipboard.writeText(text ?? '');
      return true as const;
    }),
  );
  channels.handle('external-file:read-clipboard', () => toEnvelope(() => clipboard.readText()));
}
