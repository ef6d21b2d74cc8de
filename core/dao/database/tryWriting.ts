import type { DatabaseManager } from '../DatabaseManager';
import { NoteDAO } from '../NoteDAO';
import { SettingDAO } from '../SettingDAO';
import { TodoDAO } from '../TodoDAO';

/**
 * 60,000 characters, or 140,000 bytes in UTF-8: more than the largest page SQLite can have, so
 * overflow pages are tried too.
 */
const TEXT = '文字 '.repeat(20_000);

/** Writes what people write, reads it back and leaves no trace. Throws where the tables refuse it, or keep something else. */
export function tryWriting(manager: DatabaseManager): void {
  const db = manager.getDatabase();
  db.exec('BEGIN IMMEDIATE');
  try {
    if (!keepsAll(manager)) throw new Error('写入的内容没有保存下来');
  } finally {
    if (db.inTransaction) db.exec('ROLLBACK');
  }
}

function keepsAll(manager: DatabaseManager): boolean {
  const notes = new NoteDAO(manager);
  const [first, second] = [
    notes.create({ title: '', content: TEXT }),
    notes.create({ title: '', content: '' }),
  ];
  // Starts from the empty note, so that an update has to store the text as well as an insert.
  notes.update(second.id, { content: TEXT });
  const { id } = new TodoDAO(manager).create({ content: TEXT, due_date: '2026-01-01' });
  const settings = new SettingDAO(manager);
  settings.set('trial', TEXT);
  const kept = [
    ...[first, second].map((note) => notes.findById(note.id)?.content),
    new TodoDAO(manager).findById(id)?.content,
    settings.get('trial')?.value,
  ];
  return kept.every((text) => text === TEXT);
}
