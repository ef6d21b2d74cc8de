/*
 * Opens and saves files for a widget through the system's dialogs. Picking turns each chosen file
 * into an object with its name, size, type and either text or Base64; saving decodes the content,
 * asks for a place and writes it there. Size limits are checked before a file is read or a save
 * dialog shown.
 */
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { decodeText } from '../../../../common/decodeText';
import { writeFileAtomic } from '../../../utils/files/atomicFile';
import { readPlainFile } from '../../../utils/files/readPlainFile';
import { textOf } from '../../../utils/givenValues';
import { WidgetError } from '../WidgetError';
import { MEDIA_TYPES, TEXT_EXTENSIONS } from './fileTypes';
import type { CallServices, Params, RuntimeContext, WidgetCalls } from './types';

const LIMITS = { files: 20, pickedBytes: 10 * 1024 * 1024, savedBytes: 20 * 1024 * 1024 } as const;
/** Without it, Excel reads a CSV file in the system's old encoding. */
const UTF8_MARK = Buffer.from('\ufeff');
const DEFAULT_NAME = '导出.txt';

/** The user chooses every file in a dialog, and the widget never learns a path. */
export const fileCalls: WidgetCalls = {
  'files.pick': { permission: 'files', run: pick },
  'files.save': { permission: 'files', run: save },
};

async function pick({ accept, multiple, as }: Params, _caller: RuntimeContext, { dialogs }: CallServices) {
  // Turns .CSV into csv and drops whatever is not 1 to 10 letters or digits. If nothing is left,
  // the dialog gets no filter.
  const extensions = (Array.isArray(accept) ? accept : [])
    .map((entry) => textOf(entry).replace(/^\./, '').toLowerCase())
    .filter((extension) => /^[a-z0-9]{1,10}$/.test(extension));
  const { canceled, filePaths } = await dialogs.showOpenDialog({
    title: '选择文件',
    properties: multiple ? ['openFile', 'multiSelections'] : ['openFile'],
    filters: extensions.length > 0 ? [{ name: '支持的文件', extensions }] : undefined,
  });
  // Files after the twentieth are ignored, but one that is too large or unreadable fails the whole
  // call.
  return canceled ? [] : Promise.all(filePaths.slice(0, LIMITS.files).map((file) => readPicked(file, as)));
}

async function readPicked(file: string, as: unknown) {
  const name = path.basename(file);
  const { size, mtimeMs } = await stat(file);
  if (size > LIMITS.pickedBytes) throw new WidgetError('TOO_LARGE', `${name} 超过 10MB 上限`);
  const extension = path.extname(name).slice(1).toLowerCase();
  // An explicit text or base64 wins; otherwise the extension decides.
  const isText = as === 'text' || (as !== 'base64' && TEXT_EXTENSIONS.has(extension));
  const bytes = await readPlainFile(file);
  return {
    name,
    size,
    type: MEDIA_TYPES.get(extension) ?? (isText ? 'text/plain' : 'application/octet-stream'),
    lastModified: mtimeMs,
    ...(isText ? { text: decodeText(bytes).text } : { base64: bytes.toString('base64') }),
  };
}

async function save({ name, content, encoding }: Params, _caller: RuntimeContext, { dialogs }: CallServices) {
  const bytes = Buffer.from(textOf(content), encoding === 'base64' ? 'base64' : 'utf8');
  if (bytes.length > LIMITS.savedBytes) throw new WidgetError('TOO_LARGE', '保存的内容超过 20MB 上限');
  // Keeps what follows the last slash: ../../.ssh/a:b becomes a:b and then a_b, and folder/ leaves
  // nothing, so the default is used.
  const lastPart = textOf(name).split('/').at(-1) ?? '';
  const defaultPath = lastPart.replace(/[\\:*?"<>|]/g, '_') || DEFAULT_NAME;
  const { canceled, filePath } = await dialogs.showSaveDialog({ title: '保存文件', defaultPath });
  if (canceled || !filePath) return { saved: false };
  // The path the user chose decides, not the proposed name. Base64 content is written byte for
  // byte, and a mark already there is not doubled.
  const needsMark =
    encoding !== 'base64' && /\.csv$/i.test(filePath) && !bytes.subarray(0, 3).equals(UTF8_MARK);
  await writeFileAtomic(filePath, needsMark ? Buffer.concat([UTF8_MARK, bytes]) : bytes);
  return { saved: true, name: path.basename(filePath) };
}
