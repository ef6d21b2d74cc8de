import type { NoteItem } from '../../../../common/types/sync/sync';
import { undoPercentEscapes } from '../../images/percentEscapes';
import { toFileName } from '../webdav/toFileName';
import { SETTINGS_ID, TODOS_ID } from './manifest/manifest';
import type { Pass } from './Pass';

type Folder = Pick<Pass, 'config'>;

/** Parents come before their children. */
export const SUBFOLDERS = [
  'notes/',
  'assets/',
  'images/',
  'images/whiteboard/',
  'images/whiteboard-preview/',
  'wallpaper/',
  'audio/',
  'attachments/',
] as const;

export function inRoot({ config }: Folder, relativePath: string): string {
  // Nothing is put between the two, so a root that isn't empty has to end with a slash.
  return config.rootPath + relativePath;
}

export function manifestPath(folder: Folder): string {
  return inRoot(folder, 'manifest.json');
}

/** The file of an entry. */
export function getRemotePath(folder: Folder, id: string, ext?: string): string {
  if (id === TODOS_ID) return inRoot(folder, 'todos.json');
  if (id === SETTINGS_ID) return inRoot(folder, 'settings.json');
  // A missing or empty extension counts as Markdown: "x" becomes "x.md" before `toFileName` sees
  // it.
  return inRoot(folder, `notes/${toFileName(`${id}${ext || '.md'}`)}`);
}

export function noteExtension({ note_type }: Pick<NoteItem, 'note_type'>): string {
  return note_type === 'whiteboard' ? '.wb' : '.md';
}

export function notePath(folder: Folder, note: NoteItem): string {
  return getRemotePath(folder, note.id, noteExtension(note));
}

/** The names of the notes' files on the server. */
export async function listNoteFiles(pass: Pass): Promise<string[]> {
  // Upper case passes as well: "A.MD" stays, "a.txt" goes.
  return (await listFiles(pass, 'notes/')).filter((name) => /\.(md|wb)$/i.test(name));
}

/** Some servers cut long listings, but an empty one is whole. */
export async function listFiles(pass: Pass, folder: string): Promise<string[]> {
  const entries = await pass.client.list(inRoot(pass, folder), 1);
  // The name is cut off before its escapes are undone, so an escaped slash within it can't split
  // it.
  return entries
    .filter(({ isDirectory }) => !isDirectory)
    .map(({ href }) => undoPercentEscapes(href.slice(href.lastIndexOf('/') + 1)));
}
