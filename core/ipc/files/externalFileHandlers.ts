/*
 * Connects the channels for outside files to the file service, the converter, the Markdown
 * importer, the settings, and the dialogs and clipboard of the shell. A path enters through the
 * open dialog, whose results are handed to the service; editing and revealing then go through that
 * same service, which throws for a path it has not let in. Handlers simply return or throw, and
 * `answer` turns either into the reply for the page. The shell is fetched during registration and
 * must exist by then, while the window, the images and the settings are asked for when a call
 * needs them.
 */
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { SettingDAO } from '../../dao/SettingDAO';
import { type ConvertDocument, convertDocumentIsolated } from '../../services/documents';
import {
  type ExternalFileService,
  FILE_TYPES,
  getEnabledExtensions,
  getEnabledFileTypes,
  setEnabledFileTypes,
} from '../../services/externalFiles/ExternalFileService';
import { explainFailure } from '../../services/externalFiles/explainFailure';
import type { ImageService } from '../../services/images/ImageService';
import { readMarkdownFile } from '../../services/transfer/importers/readMarkdownFile';
import { type DesktopWindow, getShell, type OpenDialogOptions } from '../../shell';
import { bringForward } from '../../utils/windows/bringForward';
import { dataEntries } from '../dataEntries';
import { registerIpcHandlers } from '../helpers';
import { readBytes } from './readBytes';

interface ExternalFileParts {
  readonly externalFileService: ExternalFileService;
  /**
   * May give undefined or a destroyed window, so callers check both at the time of use.
   */
  readonly getMainWindow: () => DesktopWindow | undefined;
  readonly getImages: () => Pick<ImageService, 'saveImage' | 'saveImageFromPath'>;
  /**
   * Defaults to `convertDocumentIsolated`; tests put a mock here.
   */
  readonly convertDocument?: ConvertDocument;
  /** Asked for at each use: the database opens later than the channels. */
  readonly getSettings?: () => Pick<SettingDAO, 'setMultiple'>;
}

/**
 * Wraps a handler so that its result becomes `data` and a thrown error or rejected promise becomes
 * `success: false` with an explained message. A handler returning undefined answers with bare
 * success, so throwing is the way to report failure.
 */
const answer = dataEntries((error) => ({ success: false, error: explainFailure(error) }));

/**
 * Files from outside. None of these channels lets a page name a file that nobody handed over: only the system and the
 * open dialog do that. Beside the path of a dropped file only pictures are read.
 */
export function registerExternalFileHandlers(parts: ExternalFileParts): void {
  registerEditing(parts.externalFileService);
  registerOpening(parts);
  registerFileTypes(parts.getSettings ?? (() => new SettingDAO()));
  registerClipboard();
}

/**
 * The path comes from the page as it is, and the service decides whether it may be used. A new
 * channel here has to pass through a service method or `resolveAllowed` before it touches the
 * disk.
 */
function registerEditing(files: ExternalFileService): void {
  registerIpcHandlers([
    answer('external-file:stage-draft', (_sender, filePath, draft) => files.stageDraft(filePath, draft)),
    answer('external-file:clear-draft', (_sender, filePath, token) => {
      // The explicit undefined below keeps the answer to bare success, whatever this call returns.
      files.clearDraft(filePath, token);
      return undefined;
    }),
    answer('external-file:read', (_sender, filePath) => files.read(filePath)),
    answer('external-file:get-modified-at', async (_sender, filePath) => {
      // Asked again and again, also for a file on a server that is slow to answer.
      const { mtimeMs } = await stat(files.resolveAllowed(filePath));
      // Milliseconds, possibly with a fraction. For a path that was not opened, `resolveAllowed`
      // has already thrown before `stat` ran.
      return mtimeMs;
    }),
    answer('external-file:render', (_sender, filePath, text) => files.render(filePath, text)),
    answer('external-file:write', (_sender, filePath, text, options) => files.write(filePath, text, options)),
    answer('external-file:write-whiteboard', (_sender, filePath, scene, options) =>
      files.writeWhiteboard(filePath, scene, options),
    ),
  ]);
}

/**
 * Conversion and import work on content sent by the page and do not ask the service about the
 * path. For conversion the path merely supplies a base folder: `/x/a.docx` gives `/x`, and without
 * a path `baseDir` is left out altogether.
 */
function registerOpening({
  externalFileService,
  getMainWindow,
  getImages,
  convertDocument = convertDocumentIsolated,
}: ExternalFileParts): void {
  const { dialogs, system } = getShell();

  registerIpcHandlers([
    answer('external-file:show-open-dialog', async ({ window }) => {
      // The filters are built anew for each dialog, so a change of types shows the next time it
      // opens.
      const { filePaths } = await dialogs.showOpenDialog(describeOpenDialog(), window);
      // `open` is called for its effect as well as its result: accepted files become usable on the
      // editing channels, and refused ones drop out of the answer. Skipping it would return paths
      // that the service then rejects.
      return filePaths.filter((file) => externalFileService.open(file));
    }),
    answer('external-file:convert', (_sender, bytes, name, filePath) =>
      convertDocument({
        buffer: readBytes(bytes),
        name: name ?? '',
        ...(filePath && { baseDir: path.dirname(filePath) }),
      }),
    ),
    answer('external-file:import-markdown', (_sender, text, filePath) =>
      readMarkdownFile(text, filePath, getImages()),
    ),
    answer('external-file:reveal', async (_sender, filePath) => {
      // The check runs first, so a refused path never reaches the system's file manager.
      await system.showItemInFolder(externalFileService.resolveAllowed(filePath));
      return undefined;
    }),
    answer('external-file:show-note', (_sender, noteId) => {
      const window = getMainWindow();
      // The window can be closed while other pages stay open. The message thrown here is what the
      // page receives.
      if (!window || window.isDestroyed()) throw new Error('主窗口不可用');
      // Restores a minimized window before the note is opened in it.
      bringForward(window);
      window.send('app-menu:command', { command: 'open-note', payload: noteId });
      return undefined;
    }),
  ]);
}

/**
 * One filter joining all enabled extensions comes first, then one per enabled type in the order of
 * `FILE_TYPES`. With markdown and pdf enabled that makes three filters.
 */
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
  registerIpcHandlers([
    answer('external-file:get-file-types', () => ({ types: FILE_TYPES, enabled: getEnabledFileTypes() })),
    answer('external-file:set-file-types', (_sender, ids) => {
      // Returns the ids that were accepted, so `markdown, foo, pdf` is stored and answered as
      // markdown and pdf. The choice applies in memory before it is written to the settings.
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
  ]);
}

/** Pages have a clipboard of their own, but only in the window that has the focus. */
function registerClipboard(): void {
  const { clipboard } = getShell();

  registerIpcHandlers([
    answer('external-file:copy-text', async (_sender, text) => {
      // Missing text is written as an empty string, which empties the clipboard's text.
      await clipboard.writeText(text ?? '');
      return true as const;
    }),
    answer('external-file:read-clipboard', () => clipboard.readText()),
  ]);
}
