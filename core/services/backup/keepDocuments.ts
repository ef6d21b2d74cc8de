import { createReadStream, existsSync } from 'node:fs';
import { readdir, rm, stat } from 'node:fs/promises';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { setWriter } from '../../dao/notes/versions';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { storeAttachment } from '../attachments/storeAttachment';
import { replaceReferences } from '../exports/bundle/textReferences';

const FOLDER = 'attachments';

/**
 * A document in which somebody has written since the backup keeps its name, and the backup's one gets a name of its own: both
 * stay, and the other computers, which replace no document that they have, fetch it. `folder` holds the files that wait for
 * their places. Answers the new links.
 */
export async function keepDocuments(folder: string): Promise<ReadonlyMap<string, string>> {
  const links = new Map<string, string>();
  const waiting = path.join(folder, FOLDER);
  for (const name of existsSync(waiting) ? await readdir(waiting) : []) {
    const present = await stat(path.join(getUserDataPath(), FOLDER, name)).catch(() => undefined);
    if (!present?.isFile() || present.size === 0) continue;
    const file = path.join(waiting, name);
    const { relativePath } = await storeAttachment(() => createReadStream(file), name);
    links.set(`${FOLDER}/${name}`, relativePath);
    await rm(file);
  }
  return links;
}

/** For the texts of the same backup. */
export function linkDocuments(db: Database, links: ReadonlyMap<string, string>): void {
  for (const [table, column] of [
    ['notes', 'content'],
    ['todos', 'description'],
  ] as const) {
    const find = db.prepare<[string], { id: number; text: string }>(
      `SELECT id, ${column} AS text FROM ${table} WHERE instr(${column}, ?)`,
    );
    const write = db.prepare(`UPDATE ${table} SET ${column} = ? WHERE id = ?`);
    const texts = new Map(
      [...links.keys()].flatMap((former) => find.all(former).map(({ id, text }) => [id, text])),
    );
    for (const [id, text] of texts) {
      // The user has changed nothing that needs a version.
      if (table === 'notes') setWriter(db, id, 'restore', true);
      write.run(replaceReferences(text, links), id);
    }
  }
}
