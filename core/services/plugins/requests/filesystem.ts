/*
 * Opens file dialogs for plugins, and reads and writes files on their behalf. A path chosen in an
 * open dialog is added to the session's `paths`, and `readFile` resolves each request against them
 * and the plugin's own folder. Writing goes through a save dialog each time, so it needs no list
 * of allowed paths.
 */
import { readFile, stat } from 'node:fs/promises';
import path from 'node:path';
import type { OpenDialogOptions } from '../../../shell';
import { writeFileAtomic } from '../../../utils/files/atomicFile';
import { itemsOf } from '../../../utils/givenValues';
import type { Caller, Scope } from './types';
import { givenText, textOf, textsOf } from './values';

export const filesystem: Scope = {
  unknownAction: '未知的文件系统 RPC 动作',
  actions: {
    pickFile: {
      permission: 'filesystem:read',
      run: async (payload, caller) => {
        const filters = itemsOf(payload.filters).map(({ name, extensions }) => ({
          name: textOf(name),
          extensions: textsOf(extensions) ?? [],
        }));
        const defaultPath = givenText(payload.defaultPath);
        // When the user cancels, the undefined path is returned as it is and `stat` is never
        // called.
        const filePath = await pick({ properties: ['openFile'], filters, defaultPath }, caller);
        return filePath && { filePath, fileName: path.basename(filePath), size: (await stat(filePath)).size };
      },
    },
    pickDirectory: {
      permission: 'filesystem:read',
      run: async (_payload, caller) => {
        const dirPath = await pick({ properties: ['openDirectory'] }, caller);
        return dirPath && { dirPath };
      },
    },
    readFile: {
      permission: 'filesystem:read',
      run: async (payload, { plugin, paths }) => {
        const encoding = textOf(payload.encoding) || 'utf8';
        // Checked before the file is read, as `toString` throws on an unknown encoding.
        if (!Buffer.isEncoding(encoding)) throw new Error(`不支持的编码: ${encoding}`);
        // The path read is the real one that `resolve` returns, not the one the plugin sent.
        const bytes = await readFile(await paths.resolve(plugin.folder, textOf(payload.filePath)));
        // `size` counts bytes, not characters: a UTF-8 file holding just `甲` has size 3 and a
        // content of length 1.
        return { content: bytes.toString(encoding), size: bytes.length };
      },
    },
    writeFile: {
      permission: 'filesystem:write',
      run: async ({ filePath: suggestion, content }, { shell }) => {
        // The plugin's path only fills in the dialog. The file written is the one the user
        // confirms.
        const options = { defaultPath: givenText(suggestion) };
        const { canceled, filePath } = await shell.dialogs.showSaveDialog(options, shell.windows.getAll()[0]);
        if (canceled || !filePath) return { success: false };
        // Binary content is written byte for byte, and anything else goes through `textOf` first.
        await writeFileAtomic(filePath, content instanceof Uint8Array ? content : textOf(content));
        return { success: true, filePath };
      },
    },
  },
};

/** What the user picks, the plugin may read from then on. */
async function pick(options: OpenDialogOptions, { shell, paths }: Caller): Promise<string | undefined> {
  const { canceled, filePaths } = await shell.dialogs.showOpenDialog(options, shell.windows.getAll()[0]);
  const picked = canceled ? undefined : filePaths[0];
  // Allowed before the path is returned, so a plugin can read it as soon as it has the answer.
  if (picked) await paths.allow(picked);
  return picked;
}
