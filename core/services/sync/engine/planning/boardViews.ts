import { readFileSync } from 'node:fs';
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { isRecord } from '../../../../../common/isRecord';
import type { NoteItem, SyncManifest, SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { writeFileAtomicSync } from '../../../../utils/files/atomicFile';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { downloadTextIfThere } from '../../RemoteClient';
import { STATE_FILES } from '../../stateFiles';
import { calculateHash } from '../../utils/hash';
import { noteEntries } from '../manifest/manifest';
import type { Pass } from '../Pass';
import { getRemotePath } from '../remoteFolder';
import type { Entries } from './tasks';

// A whiteboard is saved with the place and the zoom at which it was last looked at, and both are part of its fingerprint
// in the index. Who has only looked around has changed it too, then, and must not stand against somebody's drawing.

/** Beside the cache: of each whiteboard there, the fingerprint in the index and that of the drawing alone. */
type Drawings = Readonly<Record<string, unknown>>;

/** For a whiteboard that changed on both sides: where one has moved only the view, its entry reads as unchanged. */
export async function ignoreView(pass: Pass, note: NoteItem, entries: Entries): Promise<Entries> {
  const { localEntry, remoteEntry, cachedEntry } = entries;
  if (!localEntry || !remoteEntry || !cachedEntry || note.note_type !== 'whiteboard') return entries;
  const known = readDrawings(pass)[note.id];
  if (!isRecord(known) || known.h !== cachedEntry.h || known.drawing === null) return entries;

  const asBefore = (entry: SyncManifestEntry) => ({ ...entry, h: cachedEntry.h });
  if (hashDrawing(note.title, note.content) === known.drawing) {
    return { ...entries, localEntry: asBefore(localEntry) };
  }
  const text = await downloadTextIfThere(pass.client, getRemotePath(pass, note.id, remoteEntry.ext));
  const isSeenOnly = text !== null && hashDrawing(remoteEntry.meta?.title, text) === known.drawing;
  return isSeenOnly ? { ...entries, remoteEntry: asBefore(remoteEntry) } : entries;
}

/** For the new cache, once it is written. */
export function rememberDrawings(pass: Pass, cache: SyncManifest): void {
  const before = readDrawings(pass);
  const boards = noteEntries(cache).filter(([, { d, ext }]) => d === 0 && ext === '.wb');
  const drawings = Object.fromEntries(
    boards.map(([id, { h }]) => {
      const known = before[id];
      if (isRecord(known) && known.h === h) return [id, known];
      const note = pass.storage.getNoteById(id, false);
      const isSame = note !== null && pass.storage.calculateNoteHash(note) === h;
      return [id, isSame ? { h, drawing: hashDrawing(note.title, note.content) } : null];
    }),
  );
  if (!isDeepStrictEqual(drawings, before)) writeFileAtomicSync(fileOf(pass), JSON.stringify(drawings));
}

/** Null for what is no drawing. */
function hashDrawing(title: string | undefined, content: string): string | null {
  const scene = jsonOrNothing(content || '{}');
  if (!isRecord(scene)) return null;
  // The component completes the other settings by itself, and the font follows each computer's own style.
  const { elements = [], fileMap = {}, appState } = scene;
  const background = (isRecord(appState) && appState.viewBackgroundColor) || '#ffffff';
  return calculateHash([title, elements, fileMap, background]);
}

function readDrawings(pass: Pass): Drawings {
  try {
    const drawings = jsonOrNothing(readFileSync(fileOf(pass), 'utf8'));
    return isRecord(drawings) ? drawings : {};
  } catch {
    return {}; // At worst the user is asked.
  }
}

function fileOf({ userDataPath }: Pass): string {
  return path.join(userDataPath, STATE_FILES.drawings);
}
