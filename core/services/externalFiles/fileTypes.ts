import { statSync } from 'node:fs';
import path from 'node:path';
import type { ExternalFileFormat, ExternalFileType } from '../../../common/types/files/externalFile';

/** Everything that the program can open, in the order of the open dialog. */
export const FILE_TYPES: readonly ExternalFileType[] = [
  { id: 'markdown', name: 'Markdown', format: 'markdown', extensions: ['md', 'markdown', 'mdown', 'mkd'] },
  { id: 'text', name: '纯文本', format: 'text', extensions: ['txt', 'text', 'log'] },
  { id: 'whiteboard', name: 'Excalidraw 画布', format: 'whiteboard', extensions: ['excalidraw'] },
  { id: 'html', name: '网页', format: 'document', extensions: ['html', 'htm', 'xhtml', 'mht', 'mhtml'] },
  {
    id: 'word',
    name: 'Word / WPS 文字',
    format: 'document',
    extensions: ['docx', 'doc', 'docm', 'dotx', 'dot', 'wps', 'wpt', 'rtf', 'odt'],
  },
  {
    id: 'spreadsheet',
    name: 'Excel / WPS 表格',
    format: 'document',
    extensions: ['xlsx', 'xlsm', 'xls', 'et', 'ett', 'ods', 'csv', 'tsv'],
  },
  {
    id: 'presentation',
    name: 'PowerPoint / WPS 演示',
    format: 'document',
    extensions: ['pptx', 'ppsx', 'ppt', 'pps', 'dps', 'dpt', 'odp'],
  },
  { id: 'pdf', name: 'PDF', format: 'document', extensions: ['pdf'] },
  { id: 'ebook', name: 'EPUB 电子书', format: 'document', extensions: ['epub'] },
];

/** What a user had seen whose choice was stored without a list of the types known at that time. */
export const LEGACY_KNOWN_TYPES: readonly string[] = ['markdown', 'text', 'html', 'whiteboard'];

const ALL_IDS: readonly string[] = FILE_TYPES.map(({ id }) => id);
let enabledIds: ReadonlySet<string> = new Set(ALL_IDS);

/** Lists may be texts joined by ",". A type that the user didn't know when choosing starts enabled. */
export function setEnabledFileTypes(
  ids: readonly string[] | string,
  known: readonly string[] | string = ALL_IDS,
): string[] {
  const chosen = readIds(ids).filter((id) => ALL_IDS.includes(id));
  const knownIds = readIds(known);
  enabledIds = new Set([...chosen, ...ALL_IDS.filter((id) => !knownIds.includes(id))]);
  return getEnabledFileTypes();
}

function readIds(ids: readonly string[] | string): string[] {
  return (typeof ids === 'string' ? ids.split(',') : ids).map((id) => id.trim());
}

export function getEnabledFileTypes(): string[] {
  return [...enabledIds];
}

/** Without dots. */
export function getEnabledExtensions(): string[] {
  return FILE_TYPES.filter(({ id }) => enabledIds.has(id)).flatMap(({ extensions }) => extensions);
}

/** What a file is by its name, whether or not the user wants such files opened here. */
export function findFileType(file: string): ExternalFileType | undefined {
  const extension = path.extname(file).slice(1).toLowerCase();
  return FILE_TYPES.find(({ extensions }) => extensions.includes(extension));
}

/** Null also for a type that the user has switched off. */
export function getFormat(file: string): ExternalFileFormat | null {
  const type = findFileType(file);
  return type && enabledIds.has(type.id) ? type.format : null;
}

export function isSupportedFile(file: string): boolean {
  if (getFormat(file) === null) return false;
  try {
    return statSync(file).isFile();
  } catch {
    return false; // What can't be looked at can't be opened either.
  }
}

/** The files that a command line names, the program itself left out. Relative paths begin in `cwd`. */
export function extractFilesFromArgv(argv: readonly string[], cwd = process.cwd()): string[] {
  return argv
    .slice(1)
    .filter((argument) => !argument.startsWith('-'))
    .map((argument) => path.resolve(cwd, argument))
    .filter(isSupportedFile);
}
