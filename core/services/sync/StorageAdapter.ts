import type { NoteItem } from '../../../common/types/sync/sync';
import { getInstance } from '../../dao/DatabaseManager';
import { NoteDAO } from '../../dao/NoteDAO';
import type { NoteSnapshot } from '../../dao/notes/versions';
import { PostponedTags } from '../../dao/PostponedTags';
import { readWriteMark } from '../../dao/readWriteMark';
import { SettingDAO } from '../../dao/SettingDAO';
import { SyncDAO } from '../../dao/SyncDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { AgreedTodoTable } from '../../dao/todos/AgreedTodoTable';
import { takeTurns } from '../../utils/time/takeTurns';
import { ImageSearch } from '../images/ImageSearch';
import type { ListedTodo, SettingsData, SettingsWithTimestamps, TodoItem } from './records';
import { AgreedTodos } from './storage/AgreedTodos';
import {
  type AgreedItem,
  type HashedFields,
  type IncomingNote,
  normalizeNote,
  refuseChanged,
  SyncedNotes,
} from './storage/SyncedNotes';
import { type MergeCounts, SyncedSettings } from './storage/SyncedSettings';
import { SyncedTodos } from './storage/SyncedTodos';
import { isSyncableSetting } from './storage/syncableSettings';
import { parseTimestamp, toSQLiteDateTime } from './storage/times';
import { normalizeTodo } from './storage/todoForms';
import { calculateSettingsHash, calculateTodosHash } from './utils/hash';

export { DEVICE_LOCAL_SETTING_KEYS, isSyncableSetting } from './storage/syncableSettings';

const FOLDER_KEY = 'sync_agreed_folder';

/**
 * The database as the synchronisation sees it. What comes from other devices keeps its times and stays out of the change
 * log. Nothing here waits, so nothing comes between a check and its write.
 */
export class StorageAdapter {
  readonly isSyncableSetting = isSyncableSetting;
  readonly calculateTodosHash = calculateTodosHash;
  readonly calculateSettingsHash = calculateSettingsHash;
  readonly parseTimestamp = parseTimestamp;
  readonly toSQLiteDateTime = toSQLiteDateTime;

  private readonly tags: PostponedTags;
  private readonly noteDAO: NoteDAO;
  private readonly todoDAO: TodoDAO;
  private readonly syncDAO: SyncDAO;
  private readonly settingDAO: SettingDAO;
  private readonly notes: SyncedNotes;
  private readonly todos: SyncedTodos;
  private readonly agreedTodos: AgreedTodos;
  private readonly settings: SyncedSettings;

  constructor(private readonly manager = getInstance()) {
    this.tags = new PostponedTags(manager);
    this.noteDAO = new NoteDAO(manager, undefined, this.tags);
    this.todoDAO = new TodoDAO(manager);
    this.syncDAO = new SyncDAO(manager);
    this.settingDAO = new SettingDAO(manager);
    this.notes = new SyncedNotes(this.noteDAO, this.syncDAO);
    this.todos = new SyncedTodos(this.todoDAO, this.syncDAO);
    this.agreedTodos = new AgreedTodos(new AgreedTodoTable(() => manager.getDatabase()));
    this.settings = new SyncedSettings(this.syncDAO);
  }

  /** Stays the same for as long as nobody writes to the database. */
  readWriteMark(): string {
    return readWriteMark(this.manager.getDatabase());
  }

  countTagsAfter<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.tags.countAfter(work);
  }

  /** Reads and fingerprints what was written since the last time. `getAllNotes` then has little left to do. */
  prepareNotes(): Promise<void> {
    return this.notes.prepare();
  }

  /** By sync id. */
  getAllNotes(includeDeleted = true): Map<string, NoteItem> {
    return this.notes.getAll(includeDeleted);
  }

  getNoteById(syncId: string, includeDeleted = true): NoteItem | null {
    const row = this.notes.findRow(syncId);
    return row && (includeDeleted || !row.is_deleted) ? normalizeNote(row) : null;
  }

  /** Refused unless the stored note is still `expectedLocal`; null expects none. */
  upsertNote(note: IncomingNote, skipChangeLog = true, expectedLocal?: NoteItem | null): void {
    this.transaction(() => this.notes.upsert(note, skipChangeLog, expectedLocal));
  }

  getAgreedNote(syncId: string): AgreedItem | null {
    return this.notes.findAgreed(syncId);
  }

  agreeOnNote(note: NoteItem): void {
    this.transaction(() => this.notes.agreeOn(note));
  }

  /** For all that the server has now, also where nobody has changed them. */
  async agreeOnNotes(notes: readonly NoteItem[]): Promise<void> {
    const unsettled = new Set(this.syncDAO.listUnsettledNotes());
    const letOthersIn = takeTurns();
    for (const note of notes) {
      if (!unsettled.has(note.id)) continue;
      await this.manager.whenWritable(() => this.agreeOnNote(note));
      await letOthersIn();
    }
  }

  /**
   * What one sync folder has had says nothing of another. Its name is kept in the database, as that can be put back. The first
   * edition to do so finds none, and by its records knows whether the todos are those of this folder.
   */
  useFolder(name: string, hasRecords: boolean): void {
    const former = this.settingDAO.get(FOLDER_KEY);
    if (former?.value === name) return;
    this.transaction(() => {
      this.syncDAO.doubtAgreedNotes();
      if (former || !hasRecords) this.agreedTodos.forget();
      this.settingDAO.set(FOLDER_KEY, name);
    });
  }

  /**
   * Its time in the trash begins now; a deletion from another device keeps the time at which it was made there. Refused
   * where `upsertNote` would be.
   */
  softDeleteNote(
    syncId: string,
    skipChangeLog = true,
    madeAt?: number,
    expectedLocal?: NoteItem | null,
  ): void {
    const row = this.notes.findRow(syncId);
    refuseChanged(row, expectedLocal);
    if (!row) return;
    this.transaction(() => {
      this.noteDAO.softDelete(row.id, { skipChangeLog });
      if (madeAt === undefined) return;
      const updated_at = toSQLiteDateTime(madeAt);
      this.noteDAO.update(row.id, { is_deleted: 1, updated_at }, { skipChangeLog: true });
    });
  }

  /** For a text that is about to be replaced, whether or not the user has turned the history on. */
  keepNoteVersion(syncId: string, snapshot: NoteSnapshot): void {
    const row = this.notes.findRow(syncId);
    if (row) this.syncDAO.keepNoteVersion(row.id, snapshot);
  }

  /** Newest first. */
  getNoteVersions(syncId: string): NoteSnapshot[] {
    const row = this.notes.findRow(syncId);
    return row ? this.syncDAO.listNoteVersions(row.id) : [];
  }

  /** The notes that were deleted here for good, as long as the server doesn't know it. */
  getPurgedNoteIds(): Set<string> {
    return this.noteDAO.getPurgedSyncIds();
  }

  clearPurgedNoteIds(syncIds: readonly string[]): void {
    this.noteDAO.clearPurges(syncIds);
  }

  getHistoryContents(): string[] {
    return this.syncDAO.listVersionContents();
  }

  /** Finds out which of the pictures notes, todos, versions and drafts name, and what waits to be sent. */
  searchForImages(names: readonly string[], userDataFolder: string): ImageSearch {
    return new ImageSearch(this.syncDAO, userDataFolder, names);
  }

  calculateNoteHash(note: HashedFields): string {
    return this.notes.calculateHash(note);
  }

  invalidateNoteCache(): void {
    this.notes.invalidate();
  }

  /** By sync id. */
  getAllTodos(includeDeleted = true): ReadonlyMap<string, TodoItem> {
    return this.todos.getAll(includeDeleted);
  }

  getTodoById(syncId: string, includeDeleted = true): TodoItem | null {
    const row = this.todoDAO.findBySyncIdIncludeDeleted(syncId);
    return row && (includeDeleted || !row.is_deleted) ? normalizeTodo(row) : null;
  }

  /** Whoever wrote it has seen what had changed here until then. */
  upsertTodo(todo: ListedTodo, skipChangeLog = true, seenUntil = 0): void {
    this.todos.upsert(todo, skipChangeLog, seenUntil);
  }

  /** Call it before the todos are compared with the server's list. */
  takeCreationTimes(listed: readonly ListedTodo[]): void {
    this.transaction(() => this.todos.takeCreationTimes(listed));
  }

  /**
   * Takes in some todos of the server's list. From then on the whole list counts as known here. `before` holds those of this
   * device with which it was compared.
   */
  applyTodos(
    todos: readonly ListedTodo[],
    seenUntil = 0,
    listed = todos,
    before: ReadonlyMap<string, TodoItem> = new Map(),
    agreed = this.getAgreedTodos(),
  ): void {
    this.transaction(() => {
      this.todos.apply(todos, new Map([...this.todos.findChanged(before), ...agreed]), seenUntil);
      this.agreedTodos.settle(listed);
    });
  }

  /** What both sides had in common of each todo. */
  getAgreedTodos(): ReadonlyMap<string, string> {
    return this.agreedTodos.getAll();
  }

  /** Only a restored backup lacks todos that nobody has deleted. */
  lacksAgreedTodos(): boolean {
    const todos = this.getAllTodos();
    return [...this.getAgreedTodos()].some(([id, todo]) => !todos.has(id) && !JSON.parse(todo).is_deleted);
  }

  /** Whether the server's file still holds what both sides had in common. False where this engine has not seen it yet. */
  isAgreedTodoFile(text: string): boolean {
    return this.agreedTodos.isStored(text);
  }

  /** Sends a list that this device has made. Whether others get to see it shows in the index: see `agreeOnSentTodos`. */
  async publishTodos(listed: readonly ListedTodo[], publish: () => Promise<void>): Promise<void> {
    this.transaction(() => this.agreedTodos.announce(listed));
    await publish();
    this.agreedTodos.noteStored(listed);
  }

  /** From now on both sides have the list that was sent last, unless `isSeen` refuses its fingerprint. */
  agreeOnSentTodos(isSeen?: (h: string) => boolean): void {
    const { agreedTodos } = this;
    if (!agreedTodos.hasSent() || (isSeen && !isSeen(agreedTodos.hashSent()))) return;
    this.transaction(() => agreedTodos.confirmSent());
  }

  /** For lists that are the same on both sides, though no pass has sent or fetched one. */
  rememberAgreedTodos(listed: readonly ListedTodo[]): void {
    if (this.agreedTodos.isEmpty()) this.transaction(() => this.agreedTodos.settle(listed));
  }

  /** For a server whose list was written by somebody who hadn't seen the one of this device. */
  doubtAgreedTodos(): void {
    this.transaction(() => this.agreedTodos.doubt());
  }

  /** What both sides may have had in common, where nobody knows it. */
  guessAgreedTodos(): ReadonlyMap<string, string> {
    return this.agreedTodos.guess();
  }

  /** What both sides had in common on the server before this one, until the lists were compared. */
  getFormerTodos(): ReadonlyMap<string, string> {
    return this.agreedTodos.getFormer();
  }

  /** For a server that has lost its index. */
  forgetAgreed(): void {
    this.transaction(() => {
      this.syncDAO.doubtAgreedNotes();
      this.agreedTodos.forget();
    });
  }

  softDeleteTodo(syncId: string, skipChangeLog = true): void {
    const row = this.todoDAO.findBySyncIdIncludeDeleted(syncId);
    if (row) this.todoDAO.softDelete(row.id, { skipChangeLog });
  }

  purgeOldDeletedTodos(days = 30): number {
    return this.todoDAO.purgeOldDeleted(days);
  }

  getAllSettings(): SettingsData {
    return this.settings.getAll().values;
  }

  getAllSettingsWithTimestamps(): SettingsWithTimestamps {
    return this.settings.getAll();
  }

  /** Settings that are not among the values stay. */
  updateSettings(values: SettingsData): void {
    this.transaction(() => this.settings.overwrite(values));
  }

  /** The later change of each setting counts. Tables are joined, with what both sides last had of them. */
  mergeSettingsByKey(
    values: SettingsData,
    timestamps: SettingsWithTimestamps['timestamps'],
    agreed?: SettingsWithTimestamps,
  ): MergeCounts {
    return this.transaction(() => this.settings.merge({ values, timestamps }, agreed));
  }

  breakSettingTies(remote: SettingsWithTimestamps): void {
    this.transaction(() => this.settings.breakTies(remote));
  }

  /** One process at a time, and one that dies lets go by itself. For short work on the lock file. */
  withSyncLockTransaction<Result>(work: () => Result): Result {
    return this.transaction(work);
  }

  /** All of the writes or none. */
  transaction<Result>(work: () => Result): Result {
    return this.manager.transaction(work)();
  }
}
