import { mkdirSync, renameSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { formatFileTime } from '../../utils/time/fileTime';
import { readWriteMark } from '../readWriteMark';
import { copiesFolder, describeState, identify, noteReplacement, removeCopy } from './databaseFiles';
import { tryTo } from './tryTo';

const JOURNALS = ['-wal', '-shm'];
/** So long may others that read or write hold up the end. */
const PATIENCE_MS = 1000;
/** Who writes again sooner would only write everything twice. */
const QUIET_MS = 1500;

/** The file while its journal is empty: SQLite doesn't write into it then. */
interface Rest {
  readonly state: string;
  readonly content: string;
  /** Another process can write through SQLite and empty the journal, too. */
  readonly writes: string;
}

/**
 * The files of an open database. Another file can take their name, when a backup of the system is put back or the folder is
 * shared with another computer. SQLite doesn't notice: it goes on with the former file, which is gone with its last
 * connection, and its journal would be applied to the new one.
 */
export class OpenedFile {
  private readonly identities: ReadonlyMap<string, string | undefined>;
  private rest: Rest | undefined;
  private journal = { state: '', since: 0 };
  private readonly file: string;

  constructor(private readonly db: Database) {
    const file = db.name;
    this.file = file;
    this.identities = new Map(
      [file, ...JOURNALS.map((suffix) => file + suffix)].map((name) => [name, identify(name)]),
    );
  }

  /** One that is only missing is put back at the end. The journals go when a start finds that they don't belong to the file. */
  isReplaced(): boolean {
    const isAnother = !this.isOurs(this.file) && identify(this.file) !== undefined;
    return isAnother || !this.hasItsJournals() || this.isOverwritten();
  }

  /** Comes right after the journal was emptied. */
  rememberRest(): void {
    const { db, file } = this;
    this.rest = { state: describeState(file), content: describeContent(db), writes: readWriteMark(db) };
  }

  /** For regular looks: whether nobody has written for a while, without leaving the file at rest. */
  isIdle(): boolean {
    const [state, now] = [describeState(`${this.file}-wal`), performance.now()];
    if (state !== this.journal.state) this.journal = { state, since: now };
    return !this.rest && (this.isJournalEmpty() || now - this.journal.since >= QUIET_MS);
  }

  /** Whether somebody else's content is in the very file. What SQLite still knows of the former one would spoil it. */
  isOverwritten(): boolean {
    if (this.rest && !this.isJournalEmpty()) this.rest = undefined;
    const state = this.rest && describeState(this.file);
    if (!this.rest || state === this.rest.state) return false;
    if ((tryTo(() => readWriteMark(this.db)) ?? this.rest.writes) !== this.rest.writes) {
      this.rest = undefined;
      return false;
    }
    // Programs that share a folder can change the time alone.
    if (readContent(this.file) !== this.rest.content) return true;
    this.rest = { ...this.rest, state: state ?? '' };
    return false;
  }

  /**
   * Ends the last connections. What they hold is kept beside another file of that name, and takes the place of one that is
   * missing.
   */
  close(closeAll: () => void): void {
    if (this.isOurs(this.file)) {
      if (this.isOverwritten()) noteReplacement(this.file);
      else if (this.hasItsJournals()) this.emptyJournal();
      if (this.hasItsJournals()) closeAll();
      else this.withoutForeignJournals(closeAll);
      return;
    }
    const copy = path.join(copiesFolder(this.file), `replaced-${formatFileTime(Date.now())}.db`);
    mkdirSync(path.dirname(copy), { recursive: true });
    try {
      this.db.prepare('VACUUM INTO ?').run(copy);
    } catch (error) {
      removeCopy(copy);
      throw error;
    }
    this.withoutForeignJournals(closeAll);
    if (identify(this.file) === undefined) renameSync(copy, this.file);
    else noteReplacement(this.file, copy);
  }

  /** SQLite does so only with the last connection, and an MCP server can go on for days. */
  private emptyJournal(): void {
    this.db.pragma(`busy_timeout = ${PATIENCE_MS}`);
    tryTo(() => this.db.pragma('wal_checkpoint(TRUNCATE)')); // a full disk must not keep the program from ending
  }

  /** At the end SQLite deletes the journals by their names, whosever they are. */
  private withoutForeignJournals(closeAll: () => void): void {
    const foreign: string[] = [];
    for (const name of JOURNALS.map((suffix) => this.file + suffix)) {
      if (this.isOurs(name)) rmSync(name, { force: true });
      else if (identify(name) !== undefined) foreign.push(name);
    }
    for (const name of foreign) renameSync(name, `${name}.foreign`);
    closeAll();
    for (const name of foreign) renameSync(`${name}.foreign`, name);
  }

  private hasItsJournals(): boolean {
    return JOURNALS.every((suffix) => this.isOurs(this.file + suffix));
  }

  private isJournalEmpty(): boolean {
    return !statSync(`${this.file}-wal`, { throwIfNoEntry: false })?.size;
  }

  private isOurs(name: string): boolean {
    return identify(name) === this.identities.get(name);
  }
}

/** What hardly any other database has in common, nor this one at another time. */
function describeContent(db: Database): string {
  const counts = db.prepare('SELECT name, seq FROM sqlite_sequence').all();
  const lastSetting = db.prepare('SELECT max(updated_at) FROM settings').pluck().get();
  return JSON.stringify([counts, lastSetting, db.pragma('page_count'), db.pragma('freelist_count')]);
}

/** By a connection that remembers nothing. */
function readContent(file: string): string {
  try {
    const db = new Sqlite(file, { readonly: true });
    try {
      return describeContent(db);
    } finally {
      db.close();
    }
  } catch (error) {
    return errorMessage(error);
  }
}
