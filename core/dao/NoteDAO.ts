import type { Database } from 'better-sqlite3';
import type { NoteList, NoteListOptions, NoteRecord } from '../../common/types/notes/note';
import type { NoteHistory, NoteVersion } from '../../common/types/notes/noteHistory';
import type { ClipKind } from '../../common/types/plugins/clip';
import { ChangeLogDAO } from './ChangeLogDAO';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import * as lookups from './notes/lookups';
import { NoteLists } from './notes/NoteLists';
import { NoteTrash } from './notes/NoteTrash';
import { type LogOptions, NoteWriter, type TagSyncOptions, type WriteOptions } from './notes/NoteWriter';
import type { NewNoteColumns, NoteColumnChanges } from './notes/noteColumns';
import * as purges from './notes/purges';
import { findRevisions } from './notes/revisions';
import { syncTagUsage } from './notes/syncTagUsage';
import * as versions from './notes/versions';
import { SettingDAO } from './SettingDAO';
import { TagDAO } from './TagDAO';
import type { TaskOptions } from './taskFollower';

type NoteId = lookups.NoteId;

export interface NoteReplacement {
  readonly note: NoteRecord | null;
  /** As a version. */
  readonly hasKeptText: boolean;
}

/**
 * The notes of the database. Records come as they are stored. A note is live or in the trash,
 * and what doesn't say otherwise sees live notes only.
 */
export class NoteDAO extends NoteLists {
  private readonly writer: NoteWriter;
  private readonly trash: NoteTrash;

  constructor(
    manager: DatabaseManager = getInstance(),
    private readonly changeLog = new ChangeLogDAO(manager),
    private readonly tags = new TagDAO(manager),
    private readonly settings = new SettingDAO(manager),
  ) {
    super(manager);
    this.writer = new NoteWriter(manager, changeLog, tags);
    this.trash = new NoteTrash(manager, changeLog, tags);
  }

  /** This and the next one are for a caller that has a connection of its own. */
  static ensurePurgeTable(db: Database): void {
    purges.ensurePurgeTable(db);
  }

  static recordPurge(db: Database, syncId: string): void {
    purges.recordPurge(db, syncId);
  }

  create(fields: NewNoteColumns, options?: LogOptions): NoteRecord {
    return this.manager.transaction(() => this.createInTransaction(fields, options))();
  }

  /** For callers that have a transaction open. */
  createInTransaction(fields: NewNoteColumns, options?: LogOptions): NoteRecord {
    return this.writer.createInTransaction(fields, options);
  }

  /** Answers the changed note; null when there is none or it lies in the trash. */
  update(id: NoteId, changes: NoteColumnChanges, options?: WriteOptions): NoteRecord | null {
    return this.manager.transaction(() => this.updateInTransaction(id, changes, options))();
  }

  /** For callers that have a transaction open. */
  updateInTransaction(id: NoteId, changes: NoteColumnChanges, options?: WriteOptions): NoteRecord | null {
    return this.writer.updateInTransaction(id, changes, options);
  }

  /** Like `update`, for who names the contents that it knows: any other one is kept as a version. */
  updateFrom(known: readonly string[], id: NoteId, changes: NoteColumnChanges): NoteReplacement {
    return this.manager.transaction(() => {
      const hasKeptText = versions.keepUnseen(this.getDB(), id, changes, known);
      return { note: this.updateInTransaction(id, changes), hasKeptText };
    })();
  }

  /**
   * Like `update`, for a program beside the user, whose text no editor could take back. What stands there stays as a version,
   * unless the same program has written it.
   */
  updateFor(program: string, id: NoteId, changes: NoteColumnChanges, options?: TaskOptions): NoteReplacement {
    return this.manager.transaction(() => {
      const db = this.getDB();
      if (!this.findById(id)) return { note: null, hasKeptText: false };
      const isOwnText = versions.isOwnText(db, id, program);
      const hasKeptText = !isOwnText && versions.keepUnseen(db, id, changes, []);
      if (!isOwnText && !hasKeptText)
        return { note: this.updateInTransaction(id, changes, options), hasKeptText };
      versions.setWriter(db, id, program, true);
      const note = this.updateInTransaction(id, changes, options);
      versions.setWriter(db, id, program, false);
      return { note, hasKeptText };
    })();
  }

  /**
   * For what follows something else by itself, as links do a title and the line of a task its todo, also in the trash. It is no
   * edit: the note keeps its place in the lists, and its history.
   */
  updateQuietly(id: NoteId, content: string): NoteRecord | null {
    return this.manager.transaction(() => {
      versions.setWriter(this.getDB(), id, 'itself', true);
      return this.updateInTransaction(id, { content }, { skipChangeLog: true });
    })();
  }

  /** Other processes hear of a title only, and not which notes link to it. */
  updateLinks(id: NoteId, content: string): NoteRecord | null {
    return this.manager.transaction(() => {
      const note = this.updateQuietly(id, content);
      if (note) this.changeLog.logChange('note', id, 'follow', note);
      return note;
    })();
  }

  /** What a note loses by it stays as a version: nobody has looked at each of them. */
  batchUpdate(ids: readonly NoteId[], changes: NoteColumnChanges): void {
    this.manager.transaction(() => {
      for (const id of ids) versions.keepUnseen(this.getDB(), id, changes, []);
      this.writer.batchUpdate(ids, changes);
    })();
  }

  togglePin(id: NoteId): NoteRecord | null {
    return this.writer.togglePin(id);
  }

  softDelete(id: NoteId, options?: WriteOptions): boolean {
    return this.trash.softDelete(id, options);
  }

  restore(id: NoteId, options?: WriteOptions): boolean {
    return this.trash.restore(id, options);
  }

  hardDelete(id: NoteId, options?: TagSyncOptions): boolean {
    return this.trash.hardDelete(id, options);
  }

  batchDelete(ids: readonly NoteId[]): void {
    this.trash.batchDelete(ids);
  }

  batchRestore(ids: readonly NoteId[]): void {
    this.trash.batchRestore(ids);
  }

  batchHardDelete(ids: readonly NoteId[]): void {
    this.trash.batchHardDelete(ids);
  }

  /** After writes that skipped it. */
  syncTagUsage(): void {
    syncTagUsage(this.getDB(), this.tags);
  }

  findById(id: NoteId): NoteRecord | null {
    return lookups.findLiveNote(this.getDB(), id);
  }

  findByIdIncludeDeleted(id: NoteId): NoteRecord | null {
    return lookups.findNote(this.getDB(), id);
  }

  findBySyncId(syncId: string): NoteRecord | null {
    return lookups.findLiveNoteBySyncId(this.getDB(), syncId);
  }

  findBySyncIdIncludeDeleted(syncId: string): NoteRecord | null {
    return lookups.findNoteBySyncId(this.getDB(), syncId);
  }

  /** Also in those of the trash. */
  isInAnyText(words: string): boolean {
    return lookups.isInAnyText(this.getDB(), words);
  }

  /** The note that a page was clipped into; of several, the one changed last. For an article a bookmark is none. */
  findByClipKey(urlKey: string, kind?: ClipKind): lookups.ClippedNote | null {
    return lookups.findLiveNoteByClipKey(this.getDB(), urlKey, kind);
  }

  override findAll(options?: NoteListOptions): NoteList {
    if (options?.records === undefined) return super.findAll(options);
    return findRevisions(this.getDB(), options, options.records);
  }

  /** The first of these notes, one megabyte or so. */
  findSome(ids: readonly NoteId[]): (NoteRecord | null)[] {
    return lookups.findSomeLiveNotes(this.getDB(), ids);
  }

  getPurgedSyncIds(): Set<string> {
    return purges.getPurgedSyncIds(this.getDB());
  }

  clearPurges(syncIds?: readonly string[] | null): void {
    if (syncIds && syncIds.length > 0) purges.clearPurges(this.getDB(), syncIds);
  }

  listVersions(id: NoteId): NoteHistory {
    return {
      versions: versions.listVersions(this.getDB(), id),
      revision: versions.getRevision(this.getLiveNote(id)),
      policy: versions.getHistoryPolicy(this.settings),
    };
  }

  /** Works for notes in the trash too. */
  getVersion(id: NoteId, versionId: number): NoteVersion {
    return versions.getVersion(this.getDB(), id, versionId);
  }

  /** Keeps a text with its title and its tags, unless they are the latest version already. */
  keepVersion(note: NoteRecord): void {
    versions.keepVersion(this.getDB(), note);
  }

  /** Refused when the note has changed since the caller read its revision. The present text becomes a version. */
  restoreVersion(id: NoteId, versionId: number, revision: string): NoteRecord {
    return this.manager.transaction(() => {
      const note = this.getLiveNote(id);
      if (versions.getRevision(note) !== revision) {
        throw new Error('笔记已更新，请重新打开历史版本后再恢复');
      }
      const version = this.getVersion(id, versionId);
      versions.saveVersion(this.getDB(), note);
      this.updateInTransaction(id, versions.pickSnapshot(version), { tasksOf: 'another time' });
      return this.getLiveNote(id);
    })();
  }

  private getLiveNote(id: NoteId): NoteRecord {
    const note = this.findById(id);
    if (!note) throw new Error('笔记不存在');
    return note;
  }
}
