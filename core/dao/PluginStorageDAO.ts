/*
 * Keeps texts in plugin_storage, where the column plugin_id holds the owner. Single calls run one
 * statement each, while setAll sends its items through set inside one transaction, so a failing
 * item undoes those before it.
 */
import { StoredTables } from './StoredTables';

interface StorageRow {
  readonly owner: string;
  readonly key: string;
  readonly value: string | null;
}

/** Texts that plugins and widgets keep by owner and key. They never leave this computer. */
export class PluginStorageDAO extends StoredTables {
  get(owner: string, key: string): string | null {
    const sql = 'SELECT value FROM plugin_storage WHERE plugin_id = ? AND key = ?';
    // A missing row and a row that holds null give the same answer, null.
    return this.prepare<Pick<StorageRow, 'value'>>(sql).get(owner, key)?.value ?? null;
  }

  set(owner: string, key: string, value: string): void {
    const sql = 'INSERT OR REPLACE INTO plugin_storage (plugin_id, key, value) VALUES (?, ?, ?)';
    this.prepare(sql).run(owner, key, value);
  }

  remove(owner: string, key: string): void {
    this.prepare('DELETE FROM plugin_storage WHERE plugin_id = ? AND key = ?').run(owner, key);
  }

  /** All of them or none. */
  setAll(owner: string, items: readonly (readonly [key: string, value: string])[]): void {
    this.manager.transaction(() => {
      for (const [key, value] of items) this.set(owner, key, value);
    })();
  }

  clear(owner: string): void {
    this.prepare('DELETE FROM plugin_storage WHERE plugin_id = ?').run(owner);
  }

  /**
   * instr gives 1 only where the text begins with the prefix, so case matters and "%" or "_" are
   * plain characters: "a_" finds "a_1" but not "ab1".
   */
  findByPrefixes(owner: string, key: string): StorageRow[] {
    return this.prepare<StorageRow>(
      `SELECT plugin_id AS owner, key, value FROM plugin_storage
       WHERE instr(plugin_id, ?) = 1 AND instr(key, ?) = 1`,
    ).all(owner, key);
  }
}
