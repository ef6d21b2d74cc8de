import { existsSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { DatabaseTrouble } from '../../common/types/system/database';
import type { DatabaseManager } from '../dao/DatabaseManager';
import { copiesFolder, noteOfReplacement } from '../dao/database/databaseFiles';
import { listCopies } from '../dao/database/findSoundCopy';
import { noteOfLeftBehind } from '../dao/database/formerEdition';

/** Answers what the user has to know of the database, once the check of the start has ended. */
export async function findDatabaseTrouble(manager: DatabaseManager): Promise<DatabaseTrouble | null> {
  const file = manager.getDatabase().name;
  const leftBehind = readNote(noteOfLeftBehind(file));
  if (leftBehind) return { kind: 'leftBehind', places: leftBehind.split('\n') };
  const formerContent = readNote(noteOfReplacement(file));
  if (formerContent) return { kind: 'replaced', copy: formerContent };
  const isOverwritten = formerContent === '';
  if (!isOverwritten && (await manager.startCheck)?.ok !== false) return null;
  const copy = await findCopy(manager, copiesFolder(file));
  return { kind: isOverwritten ? 'overwritten' : 'damaged', copy };
}

/** Of several, the next start tells the next. A damaged database is told of at each start. */
export function forgetDatabaseTrouble(manager: DatabaseManager): void {
  const file = manager.getDatabase().name;
  const told = [noteOfLeftBehind(file), noteOfReplacement(file)].find(existsSync);
  if (told) rmSync(told);
}

function readNote(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}

async function findCopy(manager: DatabaseManager, folder: string): Promise<string | null> {
  for (const copy of listCopies(folder)) {
    // The others were set aside because something was wrong.
    if (path.basename(copy).startsWith('pre-') && (await manager.checkFile(copy))?.ok) return copy;
  }
  return null;
}
