import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync } from 'node:fs';
import { open } from 'node:fs/promises';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../common/errorMessage';
import type { ResultWith } from '../../common/types/result';
import type { DatabaseInfo, DatabaseRepair, IntegrityResult } from '../../common/types/system/database';
import { getUserDataPath } from '../utils/files/userDataPath';
import { BackgroundCheck } from './database/BackgroundCheck';
import { checkIntegrity, type IntegrityMode } from './database/checkIntegrity';
import { copyDatabase } from './database/copyDatabase';
import { CORRUPTION_GUIDANCE, isCorruptionError } from './database/corruption';
import { copyBeforeMigration, copyInBackground } from './database/dailyCopy';
import { getStandardPath } from './database/databaseFiles';
import { hasForeignTables, noteSchema } from './database/foreignSchema';
import { takeOverFormerDatabase } from './database/formerEdition';
import {
  hasOtherContent,
  isAnotherFile,
  nameOpening,
  noteOpenedFile,
  readOpening,
} from './database/lastStart';
import { OpenedFile } from './database/OpenedFile';
import { CHECKPOINT_PAGES, openAfterOthers, openDatabase } from './database/openDatabase';
import { repairDatabase } from './database/repairDatabase';
import { renewTables, withoutForeignSchema } from './database/rescueDatabase';
import { dbLog } from './database/startupLog';
import { putStrayJournalAside } from './database/strayJournal';
import { tryTo } from './database/tryTo';
import {
  type HearLongWait,
  LONG_MS,
  type PassOptions,
  WriteGate,
  withoutPatience,
} from './database/WriteGate';
import { ensureNoteRevisions } from './notes/revisions';
import * as schema from './schema';
import { migrateChangesTableType } from './schema/migrateChanges';
import { migrateSyncIds } from './schema/migrateSyncIds';
import { ensureWidgetSchema } from './schema/widgetTables';
import type { TaskFollower } from './taskFollower';

type RepairReport = ResultWith<{ readonly results: DatabaseRepair }>;

/** What became of an error that may mean damage. */
type RepairOutcome =
  | {
      readonly success: false;
      readonly skipped: true;
      readonly reason: 'not-corruption-error';
      readonly error?: undefined;
    }
  | {
      readonly success: boolean;
      readonly skipped?: undefined;
      readonly repairResult: RepairReport;
      readonly postCheck: IntegrityResult;
      /** For the user, when the file is still damaged. */
      readonly error?: string;
    };

const NOT_OPEN = '数据库未初始化';
const FOREIGN_FILE = '数据库文件被其他程序覆盖，Zezar 即将重新启动';

/** The one connection of a process to the user's database, and everything that keeps the file sound. */
export class DatabaseManager {
  private db: Database | null = null;
  private dbPath: string | null = null;
  private furtherConnections: Database[] = [];
  private backgroundCheck: BackgroundCheck | null = null;
  private repairInProgress: Promise<RepairOutcome> | null = null;
  /** The start has changed nothing, so its copy can wait until the window stands. */
  private owesDailyCopy = false;
  private readonly gate = new WriteGate(() => this.db);
  private openedFile: OpenedFile | null = null;
  taskFollower?: TaskFollower;
  private tellOfCheck: (result: IntegrityResult | null) => void = () => {};
  /** What the quick check of the start has found. */
  readonly startCheck = new Promise<IntegrityResult | null>((resolve) => {
    this.tellOfCheck = resolve;
  });

  constructor(private readonly quickCheckScript = new URL('./quick-check.js', import.meta.url)) {}

  /**
   * Opens the database and brings it up to date. Only the user's own one at its standard place, opened without a path,
   * takes over the former edition's notes and gets its daily copy.
   */
  async initialize(customDbPath: string | null = null): Promise<true> {
    try {
      await this.openAndPrepare(customDbPath);
      dbLog('数据库初始化成功');
      return true;
    } catch (error) {
      dbLog('数据库初始化失败:', errorMessage(error), error instanceof Error ? error.stack : '');
      this.close();
      throw error;
    }
  }

  private async openAndPrepare(customDbPath: string | null): Promise<void> {
    const file = customDbPath ?? getStandardPath();
    const folder = path.dirname(file);
    const isNewFolder = mkdirSync(folder, { recursive: true }) !== undefined;
    dbLog('用户数据目录:', getUserDataPath());
    if (isNewFolder) dbLog('创建数据库目录:', folder);

    const exists = existsSync(file);
    dbLog('数据库路径:', file, '是否存在:', exists);
    if (!exists && customDbPath === null) await this.takeOverFormerEdition(file);
    if (file === getStandardPath()) putStrayJournalAside(file);
    this.db = await openAfterOthers(file, dbLog);
    this.dbPath = file;

    await this.whenWritable(() => dbLog('开始创建表结构...'), { isWatched: true });
    if (file === getStandardPath()) this.db = await withoutForeignSchema(this.db);
    this.createTables();
    this.ensureWidgetSchema();
    this.openedFile = new OpenedFile(this.db);
    if (file === getStandardPath()) {
      // What lies in the trash of an older copy can be what it was put back for.
      if (isAnotherFile(file) || hasOtherContent(this.db)) {
        this.db.exec("DELETE FROM settings WHERE key = 'trash_retention_since'");
      }
      noteOpenedFile(file, readOpening(this.db));
    }
    dbLog('表结构创建完成');
    if (exists && customDbPath === null) {
      this.owesDailyCopy = !schema.needsMigration(this.db);
      if (!this.owesDailyCopy) await this.backupBeforeMigration(folder);
    }

    dbLog('开始执行数据库迁移...');
    this.runMigrations();
    this.ensureNoteHistorySchema();
    ensureNoteRevisions(this.getDatabase()); // or the first list of notes would have to write
    dbLog('数据库迁移完成');
    if (file !== getStandardPath()) return;
    if (hasForeignTables(this.db)) {
      this.db = await renewTables(this.db);
      this.openedFile = new OpenedFile(this.db);
    }
    nameOpening(this.db);
    noteSchema(this.db);
  }

  /** Gigabytes of recordings take minutes. */
  private async takeOverFormerEdition(file: string): Promise<void> {
    const telling = setTimeout(() => this.gate.onLongWait(true, true), LONG_MS);
    await takeOverFormerDatabase(file);
    clearTimeout(telling);
    this.gate.onLongWait(false);
  }

  getDatabase(): Database {
    if (!this.db) throw new Error(NOT_OPEN);
    return this.db;
  }

  /** Another connection to the same file, for a part with transactions of its own. `close` closes it too. */
  openConnection(): Database {
    const connection = openDatabase(this.findOwnFile());
    this.furtherConnections.push(connection);
    return connection;
  }

  /** By its name SQLite would open the file that has taken its place, and write our journal into that. */
  private findOwnFile(): string {
    if (this.isReplaced()) throw new Error(FOREIGN_FILE);
    return this.getDatabase().name;
  }

  /** Only SQLite may open or replace the file: closing it in any other way drops SQLite's locks on it. */
  getDatabasePath(): string | null {
    return this.dbPath;
  }

  getInfo(): DatabaseInfo | null {
    if (!this.db) return null;
    const { name, inTransaction, open, readonly } = this.db;
    return { path: name, inTransaction, open, readonly };
  }

  /**
   * Wraps a function so that each call is one transaction. It takes the write lock at once: one that began by reading
   * would fail as soon as another process writes. Inside another transaction it is a savepoint.
   */
  transaction<Args extends unknown[], Result>(work: (...args: Args) => Result): (...args: Args) => Result {
    return this.getDatabase().transaction(work).immediate;
  }

  /** Runs what writes as soon as no other process holds the database, and at once where none does. */
  whenWritable<Answer>(write: () => Answer, options?: PassOptions): Answer | Promise<Awaited<Answer>> {
    if (this.isOverwritten()) throw new Error(FOREIGN_FILE);
    return this.gate.pass(write, options);
  }

  /** Whether `whenWritable` would have to wait. */
  isHeld(): boolean {
    return !this.gate.isOpen();
  }

  /** Calls back when the user has waited a second for another process or the former edition's files, and when that is over. */
  followLongWaits(hear: HearLongWait): void {
    this.gate.onLongWait = hear;
  }

  /** For work that writes for seconds: the log is moved into the file four times less often, which takes a while. */
  async writeMuch<Result>(work: () => Promise<Result>): Promise<Result> {
    const db = this.getDatabase();
    db.pragma(`wal_autocheckpoint = ${4 * CHECKPOINT_PAGES}`);
    try {
      return await work();
    } finally {
      if (db.open) db.pragma(`wal_autocheckpoint = ${CHECKPOINT_PAGES}`);
    }
  }

  /** Copies the open database to a file, which appears once it is complete. */
  async backup(destination: string): Promise<true> {
    const db = this.getDatabase();
    try {
      await copyDatabase(db, destination);
      console.log('数据库备份成功:', destination);
      return true;
    } catch (error) {
      console.error('数据库备份失败:', error);
      throw error;
    }
  }

  /** Whether another file has taken the place of the open one. */
  isReplaced(): boolean {
    return this.openedFile?.isReplaced() ?? false;
  }

  /** Whether other content has come into the very file. */
  isOverwritten(): boolean {
    return this.openedFile?.isOverwritten() ?? false;
  }

  /** Moves what was written into the file. False while somebody else reads: then it has to be done again. */
  emptyJournal(): boolean {
    const db = this.getDatabase();
    const isDone = withoutPatience(db, () => db.pragma('wal_checkpoint(TRUNCATE)', { simple: true }) === 0);
    if (isDone) this.openedFile?.rememberRest();
    return isDone;
  }

  /**
   * For regular looks. SQLite would write what is left in the journal into a file that is copied over this one, and
   * only a file at rest shows that it was.
   */
  emptyIdleJournal(): void {
    if (!this.openedFile) return;
    if (this.openedFile.isIdle()) tryTo(() => this.emptyJournal());
    else void flushJournal(this.getDatabase().name);
  }

  /** Afterwards no connection of this process has the file open, so it can be replaced. */
  close(): void {
    const { db, openedFile } = this;
    if (!db) return;
    this.backgroundCheck?.end();
    const closeAll = () => {
      for (const connection of [...this.furtherConnections, db]) connection.close();
    };
    if (openedFile) openedFile.close(closeAll);
    else closeAll();
    this.furtherConnections = [];
    this.openedFile = null;
    this.db = null;
    dbLog('数据库连接已关闭');
  }

  checkIntegrity(mode: IntegrityMode = 'quick_check'): IntegrityResult {
    return this.db ? checkIntegrity(this.db, mode) : { ok: false, error: NOT_OPEN };
  }

  /** The quick check of each start. It only logs, so it comes after the first window and holds up nobody. */
  async checkInBackground(): Promise<IntegrityResult | null> {
    if (!this.db || this.isReplaced()) return null; // somebody has quit while the program started
    this.backgroundCheck = new BackgroundCheck(this.db.name, this.quickCheckScript);
    const result = await this.backgroundCheck.result;
    if (result?.ok === false) dbLog('数据库快速完整性检查未通过:', result.details ?? result.error);
    this.tellOfCheck(result);
    return result;
  }

  /** The quick check of a file that is not in use. */
  async checkFile(file: string): Promise<IntegrityResult | null> {
    return new BackgroundCheck(file, this.quickCheckScript).result;
  }

  /** The daily copy, where the start didn't have to make it. */
  async copyInBackground(script = new URL('./copy-database.js', import.meta.url)): Promise<void> {
    if (this.db && this.owesDailyCopy && !this.isReplaced()) await copyInBackground(this.db.name, script);
  }

  /** Writes a copy that holds nothing of what was deleted, and answers its quick check. It holds up nobody. */
  async copyForOthers(file: string): Promise<IntegrityResult> {
    const result = await new BackgroundCheck(this.findOwnFile(), this.quickCheckScript, file).result;
    return result ?? { ok: false, error: '数据库检查中断' };
  }

  isCorruptionError(error: unknown): boolean {
    return isCorruptionError(error);
  }

  getCorruptionGuidanceMessage(): string {
    return CORRUPTION_GUIDANCE;
  }

  /** Repairs the file when the error means damage. Whoever meets damage meanwhile gets the outcome of that same repair. */
  async tryRepairOnCorruption(error: unknown, context = 'unknown'): Promise<RepairOutcome> {
    if (!isCorruptionError(error)) return { success: false, skipped: true, reason: 'not-corruption-error' };
    this.repairInProgress ??= this.repairAfter(error, context).finally(() => {
      this.repairInProgress = null;
    });
    return this.repairInProgress;
  }

  private async repairAfter(error: unknown, context: string): Promise<RepairOutcome> {
    dbLog(`检测到数据库损坏错误，开始自动修复。context=${context}`, errorMessage(error));
    const repairResult = await this.repairDatabase();
    const postCheck = this.checkIntegrity();
    if (repairResult.success && postCheck.ok) return { success: true, repairResult, postCheck };
    return { success: false, error: CORRUPTION_GUIDANCE, repairResult, postCheck };
  }

  async repairDatabase(): Promise<RepairReport> {
    if (!this.db) return { success: false, error: NOT_OPEN };
    try {
      return { success: true, results: await repairDatabase(this.db) };
    } catch (error) {
      console.error('数据库修复失败:', error);
      return { success: false, error: errorMessage(error) };
    }
  }

  backupBeforeMigration(databaseFolder: string): Promise<void> {
    return copyBeforeMigration(this.getDatabase(), databaseFolder);
  }

  createTables(): void {
    schema.createTables(this.getDatabase());
  }

  insertDefaultSettings(): void {
    schema.insertDefaultSettings(this.getDatabase());
  }

  insertDefaultCategories(): void {
    schema.insertDefaultCategories(this.getDatabase());
  }

  ensureWidgetSchema(): void {
    ensureWidgetSchema(this.getDatabase(), dbLog);
  }

  runMigrations(): void {
    schema.runMigrations(this.getDatabase(), dbLog);
  }

  migrateChangesTableType(): void {
    migrateChangesTableType(this.getDatabase());
  }

  _migrateSyncId(): void {
    migrateSyncIds(this.getDatabase(), dbLog);
  }

  _generateSyncId(): string {
    return randomUUID();
  }

  ensureNoteHistorySchema(): void {
    schema.ensureNoteHistorySchema(this.getDatabase());
  }

  getNotesFtsState(): schema.NotesFtsState {
    return schema.getNotesFtsState(this.getDatabase());
  }

  ensureNotesFtsSchema(reason = 'migration'): schema.NotesFtsCheck {
    return schema.ensureNotesFtsSchema(this.getDatabase(), reason, dbLog);
  }

  rebuildNotesFts(reason = 'schema-check'): schema.NotesFtsRebuild {
    return schema.rebuildNotesFts(this.getDatabase(), reason, dbLog);
  }

  isNotesFtsSchemaError(error: unknown): boolean {
    return schema.isNotesFtsSchemaError(error);
  }
}

let instance: DatabaseManager | undefined;

/** The manager of this process. */
export function getInstance(): DatabaseManager {
  instance ??= new DatabaseManager();
  return instance;
}

/** While somebody writes on and on, a power cut would take all that the system still has in memory. SQLite locks other files. */
async function flushJournal(database: string): Promise<void> {
  try {
    const journal = await open(`${database}-wal`, 'r+');
    await journal.datasync().finally(() => journal.close());
  } catch {
    // It has just gone into the database.
  }
}
