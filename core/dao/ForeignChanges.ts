import type { StoredFlag } from '../../common/types/stored';
import type { LoggedEntity } from './ChangeLogDAO';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import { prepareOnce, readCounts } from './prepareOnce';

/** A note or todo that another process has written. */
interface ForeignChange {
  readonly entity_type: LoggedEntity;
  readonly entity_id: string;
  /** It was made, or came back from the trash. */
  readonly isNew: StoredFlag;
}

/** By a trigger: an entry that is rolled back leaves its id to the next one, which may be another process's. */
const FOLLOW_OWN_CHANGES = `
  CREATE TEMP TABLE own_changes (id INTEGER PRIMARY KEY);
  CREATE TEMP TRIGGER follow_own_changes AFTER INSERT ON main.changes BEGIN
    INSERT INTO own_changes VALUES (new.id);
  END;`;

/** Finds out what other processes, such as the stand-alone MCP server, do to the notes and todos of the database. */
export class ForeignChanges {
  private lastId: number;
  private dataVersion: unknown;

  constructor(private readonly manager: DatabaseManager = getInstance()) {
    manager.getDatabase().exec(FOLLOW_OWN_CHANGES);
    this.dataVersion = this.readDataVersion();
    this.lastId = this.findLastId();
  }

  /** Those since the last reading, the latest one last. Almost free while no other connection writes. */
  read(): ForeignChange[] {
    const dataVersion = this.readDataVersion();
    if (dataVersion === this.dataVersion) return [];
    this.dataVersion = dataVersion;

    const lastId = this.findLastId();
    const db = this.manager.getDatabase();
    const changes = prepareOnce<ForeignChange>(
      db,
      `SELECT entity_type, entity_id, max(operation NOT IN ('update', 'follow')) AS isNew FROM changes
       WHERE id > ? AND id <= ? AND id NOT IN (SELECT id FROM own_changes)
       GROUP BY entity_type, entity_id ORDER BY max(id)`,
    ).all(this.lastId, lastId);
    this.lastId = lastId;
    prepareOnce(db, 'DELETE FROM own_changes').run();
    return changes;
  }

  /** Another one after each write of another connection. */
  private readDataVersion(): unknown {
    return this.manager.getDatabase().pragma('data_version', { simple: true });
  }

  private findLastId(): number {
    const sql = 'SELECT ifnull(max(id), 0) AS id FROM changes';
    return readCounts<{ id: number }>(this.manager.getDatabase(), sql).id;
  }
}
