/*
 * Reads and changes notes through a `NoteDAO` and tells listeners about changes by events. Most
 * public methods hand their work to `attempt` or `attemptData` under a label for the action and
 * answer a result envelope. An edit takes the longest path: its fields are checked, `write` joins
 * them with what others stored meanwhile, the linked tasks and the memory of what programs have
 * read are brought up to date, an event goes out, and links to a changed title are renamed last.
 * New notes pass through `store` and then `announce`, whether they come alone or in batches.
 */
import { EventEmitter } from 'node:events';
import { NOTE_NOT_FOUND } from '../../../common/errorMessage';
import type { LinkRename } from '../../../common/markdown/renameLinks';
import type { ImportReport, NotesExport, NotesExportOptions } from '../../../common/types/files/noteTransfer';
import type {
  BatchTagging,
  BatchTaggingReport,
  NewNote,
  NoteActivity,
  NoteActivityCounts,
  NoteChanges,
  NoteList,
  NoteListOptions,
  NoteMatch,
  NoteProgram,
  NoteRecord,
  NoteSearchOptions,
  NoteStats,
} from '../../../common/types/notes/note';
import type { NoteHistory, NoteVersion } from '../../../common/types/notes/noteHistory';
import type { EmptiedTrash } from '../../../common/types/notes/trash';
import type { Failure, ResultEnvelope, ResultWith } from '../../../common/types/result';
import type { LocalDay } from '../../../common/types/stored';
import { ChangeLogDAO } from '../../dao/ChangeLogDAO';
import { getInstance } from '../../dao/DatabaseManager';
import { NoteDAO, type NoteReplacement } from '../../dao/NoteDAO';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { PostponedTags } from '../../dao/PostponedTags';
import type { TaskOptions } from '../../dao/taskFollower';
import { attempt, attemptData } from '../attempt';
import { LinkedTasks } from '../todos/LinkedTasks';
import { explainWriteError, updateWithRepair } from './databaseFaults';
import type { FormerTexts } from './FormerTexts';
import { findRandomNote, type RandomNoteOptions } from './findRandomNote';
import { type ArrivingNote, type CreateNotes, importNotes } from './importNotes';
import { joinEdit, joinNoteChanges } from './joinNoteChanges';
import { readNewNote, readNoteChanges } from './noteFields';
import { ReadNotes } from './ReadNotes';
import { refuseType, refuseWords } from './refuseType';
import { planRename, renameLinks } from './renameLinks';
import { tagNotes } from './tagNotes';

/**
 * The payload of the deletion events. It carries the id alone, so a listener that needs the title
 * or text must have kept them itself.
 */
interface NamedNote {
  readonly id: number;
}

/**
 * Tells `write` who is writing and from what state. With `program` the write is joined for that
 * program, with `base` alone it is joined as an edit of that base, and with neither the columns
 * are stored as they came.
 */
interface Writer extends Pick<NoteChanges, 'base' | 'program'> {
  /** What it knows of the note. */
  readonly from?: NoteColumnChanges;
}

/**
 * The ids as the caller passed them, which can include some that have no note.
 */
interface NamedNotes {
  readonly ids: readonly number[];
}

interface NoteEvents {
  'links-renamed': [rename: LinkRename];
  'note-created': [note: NoteRecord];
  'note-updated': [note: NoteRecord];
  'note-auto-saved': [note: NoteRecord];
  'note-deleted': [note: NamedNote];
  'note-restored': [note: NoteRecord];
  'note-permanent-deleted': [note: NamedNote];
  'note-pin-toggled': [note: NoteRecord];
  'notes-batch-updated': [change: NamedNotes & { readonly updates: NoteChanges }];
  'notes-batch-deleted': [notes: NamedNotes];
  'notes-batch-restored': [notes: NamedNotes];
  'notes-batch-permanent-deleted': [notes: NamedNotes];
  'notes-imported': [counts: Pick<ImportReport, 'successCount' | 'errorCount'>];
}

/** For a text of which nobody says who has written it, or what it replaces. */
const SOMEBODY = 'somebody';
/**
 * Shown with a successful update when the DAO reports `hasKeptText`, so that the user knows where
 * the replaced text went.
 */
const TEXT_KEPT = '被替换的另一份内容已保留在「历史版本」中';
/**
 * One shared answer for a missing note. It is the same object each time, so callers must treat it
 * as read-only.
 */
const NOT_FOUND = { success: false, error: NOTE_NOT_FOUND } as const;

/**
 * Everything that is done with notes outside the AI and the sync. Each change is announced to the listeners of this
 * instance. Deletions and batches answer a `message` instead of `data`.
 */
export class NoteService extends EventEmitter<NoteEvents> {
  readonly noteDAO: NoteDAO;
  /**
   * Belongs to this instance. A second service on the same database starts with its own memory,
   * and programs that read through the first are unknown to it.
   */
  readonly readNotes = new ReadNotes();
  /**
   * Collects refusals during a write, which `updateNote` picks up right after it. That is state
   * shared between calls, hence the emptying before each write.
   */
  readonly linkedTasks: LinkedTasks;
  private readonly changeLog: ChangeLogDAO;

  /**
   * `random` is handed on to `findRandomNote`, so a caller can pass a predictable source and get a
   * repeatable choice.
   */
  constructor(
    readonly dbManager = getInstance(),
    private readonly random = Math.random,
  ) {
    super();
    this.noteDAO = new NoteDAO(dbManager);
    this.changeLog = new ChangeLogDAO(dbManager);
    this.linkedTasks = new LinkedTasks(dbManager);
  }

  async createNote(note: NewNote): Promise<ResultEnvelope<NoteRecord>> {
    // `store` turns an error into a failed envelope instead of throwing, and `announce` passes
    // such an envelope through without an event.
    return this.dbManager.whenWritable(() => this.announce(this.store(note, this.noteDAO)));
  }

  /** For work that creates thousands of notes, some dozens at a time. Each is announced like any other new note. */
  createMany<Result>(work: (create: CreateNotes) => Promise<Result>): Promise<Result> {
    // The same object must go to the DAO and wrap the work below: the DAO leaves its tags with it,
    // and `countAfter` deals with them once the work is done.
    const tags = new PostponedTags(this.dbManager);
    const notes = new NoteDAO(this.dbManager, this.changeLog, tags);
    // Each batch waits for the database by itself, so other writers can get their turn between two
    // batches.
    const create: CreateNotes = async (batch) =>
      this.dbManager.whenWritable(() => this.createTogether(batch, notes));
    // `writeMuch` encloses the tag counting too, as that is part of the same large job.
    return this.dbManager.writeMuch(() => tags.countAfter(() => work(create)));
  }

  async getNoteById(id: number): Promise<ResultEnvelope<NoteRecord>> {
    return attempt('获取笔记', () => answerNote(this.noteDAO.findById(id)));
  }

  /** A silent change is not announced. */
  async updateNote(
    id: number,
    { is_deleted, base, from: known, program, ...changes }: NoteChanges,
    silent = false,
  ): Promise<ResultEnvelope<NoteRecord>> {
    // Stays empty unless a program makes an announced change. It is set inside the callback but
    // needed after it, for renaming links.
    let formerTitle = '';
    const answer = await attempt<ResultEnvelope<NoteRecord>>('更新笔记', () => {
      // `is_deleted`, `base`, `from` and `program` were taken out above, so only real fields of
      // the note are checked and turned into columns.
      const stored = readNoteChanges(changes);
      if (!stored.success) return stored;
      return updateWithRepair(this.dbManager, () => {
        const { columns } = stored;
        // The extra lookup is made only when something depends on the present state: a program's
        // write or a change of type. A missing note gives null here, passes the refusal check and
        // ends as not found after the write.
        const present = program || columns.note_type ? this.noteDAO.findById(id) : null;
        // An editor tells by itself when its user has finished typing a title.
        if (program && !silent) formerTitle = present?.title ?? '';
        // A change of type is checked for everybody, the words only for programs. Both checks come
        // before the write, so a refused change leaves the note untouched.
        const refusal =
          present && (refuseType(present, columns) ?? (program && refuseWords(present, columns)));
        if (refusal) return { success: false, error: refusal };
        // What the caller states explicitly wins over what is remembered. For a program that never
        // read the note, or for a user who passes nothing, this is undefined and nothing can be
        // joined.
        const from = known ?? (program && this.readNotes.find(program.name, id));
        // Empties what an earlier write may have left, so that the messages below speak of this
        // write alone.
        this.linkedTasks.takeRefusals();
        const { note, hasKeptText } = this.write(id, columns, { base, from, program });
        // The refusals must be taken after the write, which is what produces them. With a kept
        // text and one refusal, the answer carries two sentences joined by a semicolon.
        const messages = [...(hasKeptText ? [TEXT_KEPT] : []), ...this.linkedTasks.takeRefusals()];
        // Only a write with a `base` can give back a text that differs from the one sent by
        // joining, so only then is there something to tell. It compares the sent content with the
        // stored one.
        if (note && base) this.linkedTasks.tellJoined(id, columns.content, note.content);
        // Takes both the sent columns and the stored note, because a join can make them differ and
        // the program knows only what it sent.
        if (note && program) this.readNotes.noteWritten(program.name, columns, note);
        // Comes after the write, so fields sent along with the deletion are stored too. Listeners
        // then hear `note-deleted` and no `note-updated`. A false `is_deleted` does nothing here;
        // bringing a note back is the work of `restoreNote`.
        if (note && is_deleted) return this.moveToTrash(id, silent);
        if (note && !silent) this.emit('note-updated', note);
        return note && messages.length > 0
          ? { success: true, data: note, message: messages.join('；') }
          : answerNote(note);
      });
    });
    // Follows the finished write, since the other notes' links should only change once the new
    // title is stored. Its own result is not looked at: the answer describes the edit of this note
    // alone.
    if (answer.success && answer.data) await this.renameLinks(formerTitle, answer.data.title);
    return answer;
  }

  /** Lets the links in all notes follow a title that a note has now. `former` is for one that came from elsewhere. */
  async renameLinks(
    oldTitle: string,
    newTitle: string,
    former?: FormerTexts,
  ): Promise<ResultWith<{ readonly affected: number }>> {
    return attempt('更新双链', async () => {
      // No plan means that there is nothing to rename, which counts as success with zero notes
      // affected.
      const rename = planRename(this.noteDAO, oldTitle, newTitle);
      if (!rename) return { success: true, affected: 0 };
      // This calls the imported function, not the method it stands in. The events are passed as
      // callbacks, so listeners hear of the rename itself and of each note written for it.
      const affected = await renameLinks(this, rename, {
        onRename: (change) => this.emit('links-renamed', change),
        onWritten: (note) => this.emit('note-updated', note),
        former,
      });
      return { success: true, affected };
    });
  }

  /** Saves at once; it is the pages that wait for a pause in typing. */
  async autoSaveNote(id: number, changes: NoteChanges): Promise<ResultEnvelope<NoteRecord>> {
    // A successful save that isn't a deletion is heard twice: as `note-updated` from `updateNote`,
    // then as `note-auto-saved`. A failed envelope is returned without the second event.
    try {
      const answer = await this.updateNote(id, changes);
      if (answer.success && answer.data) this.emit('note-auto-saved', answer.data);
      return answer;
    } catch (error) {
      console.error('自动保存失败:', error);
      throw error;
    }
  }

  /** Moves the note to the trash. */
  async deleteNote(id: number): Promise<ResultEnvelope> {
    return attempt('删除笔记', () => {
      // False when no note was moved. Returning here keeps listeners from hearing of a deletion
      // that didn't happen.
      if (!this.noteDAO.softDelete(id)) return NOT_FOUND;
      this.emit('note-deleted', { id });
      return { success: true, message: '笔记已删除' };
    });
  }

  async restoreNote(id: number): Promise<ResultEnvelope<NoteRecord>> {
    return attempt('恢复笔记', () => {
      // The note is read again after restoring, so the event and the answer show it as it is now.
      // If nothing was restored, null leads to the not-found answer and no event.
      const note = this.noteDAO.restore(id) ? this.noteDAO.findById(id) : null;
      if (note) this.emit('note-restored', note);
      return answerNote(note);
    });
  }

  async permanentDeleteNote(id: number): Promise<ResultEnvelope> {
    return attempt('永久删除笔记', () => {
      if (!this.noteDAO.hardDelete(id)) return NOT_FOUND;
      this.emit('note-permanent-deleted', { id });
      return { success: true, message: '笔记已永久删除' };
    });
  }

  async togglePinNote(id: number): Promise<ResultEnvelope<NoteRecord>> {
    return attempt('切换置顶状态', () => {
      // The DAO flips the state itself, so calling this twice brings the note back to where it
      // was.
      const note = this.noteDAO.togglePin(id);
      if (note) this.emit('note-pin-toggled', note);
      return answerNote(note);
    });
  }

  async getNotes(options?: NoteListOptions): Promise<ResultEnvelope<NoteList>> {
    return attemptData('获取笔记列表', () => this.noteDAO.findAll(options));
  }

  /** Whether this database ever had a note. */
  async hadNotes(): Promise<ResultEnvelope<boolean>> {
    return attemptData('获取笔记列表', () => this.noteDAO.wasEverUsed());
  }

  async getSomeNotes(ids: readonly number[]): Promise<ResultEnvelope<readonly (NoteRecord | null)[]>> {
    return attemptData('获取笔记', () => this.noteDAO.findSome(ids));
  }

  async getPinnedNotes(): Promise<ResultEnvelope<readonly NoteRecord[]>> {
    return attemptData('获取置顶笔记', () => this.noteDAO.findPinned());
  }

  async getDeletedNotes(
    options?: Pick<NoteListOptions, 'page' | 'limit'>,
  ): Promise<ResultEnvelope<NoteList>> {
    return attemptData('获取已删除笔记', () => this.noteDAO.findDeleted(options));
  }

  async getRecentNotes(limit?: number): Promise<ResultEnvelope<readonly NoteRecord[]>> {
    return attemptData('获取最近笔记', () => this.noteDAO.findRecent(limit));
  }

  async searchNotes(
    query: string,
    options?: NoteSearchOptions,
  ): Promise<ResultEnvelope<readonly NoteMatch[]>> {
    return attempt('搜索笔记', () => {
      // Accepts null, undefined and numbers from untyped callers. A query of blanks alone finds
      // nothing and doesn't reach the database.
      const text = String(query ?? '').trim();
      return { success: true, data: text === '' ? [] : this.noteDAO.search(text, options) };
    });
  }

  /** The notes that `searchNotes` finds, in its order. */
  async searchNoteIds(
    query: string,
    options?: NoteSearchOptions,
  ): Promise<ResultEnvelope<readonly number[]>> {
    return attempt('搜索笔记', () => {
      // Must prepare the query just as `searchNotes` does, or the two would disagree on what was
      // found.
      const text = String(query ?? '').trim();
      return { success: true, data: text === '' ? [] : this.noteDAO.searchIds(text, options) };
    });
  }

  async getNoteStats(): Promise<ResultEnvelope<NoteStats>> {
    return attemptData('获取笔记统计', () => ({
      ...this.noteDAO.getStats(),
      categoryStats: this.noteDAO.countByCategory(),
    }));
  }

  async getRandomNote(options: RandomNoteOptions = {}): Promise<ResultEnvelope<NoteRecord | null>> {
    return attemptData('获取随机笔记', () => findRandomNote(this.noteDAO, options, this.random));
  }

  /** Like the other batches: all or nothing, and ids without a note are passed over. */
  async batchUpdateNotes(ids: readonly number[], updates: NoteChanges): Promise<ResultEnvelope> {
    return attempt('批量更新笔记', () => {
      // The fields are checked once for all notes, and nothing is written if they fail.
      const stored = readNoteChanges(updates);
      if (!stored.success) return stored;
      this.noteDAO.batchUpdate(ids, stored.columns);
      // Carries the updates as the caller gave them, not the columns made from them. The number in
      // the message is that of the ids passed in.
      this.emit('notes-batch-updated', { ids, updates });
      return { success: true, message: `已更新 ${ids.length} 条笔记` };
    });
  }

  async batchDeleteNotes(ids: readonly number[]): Promise<ResultEnvelope> {
    return attempt('批量删除笔记', () => {
      this.noteDAO.batchDelete(ids);
      this.emit('notes-batch-deleted', { ids });
      return { success: true, message: `已删除 ${ids.length} 条笔记` };
    });
  }

  async batchRestoreNotes(ids: readonly number[]): Promise<ResultEnvelope> {
    return attempt('批量恢复笔记', () => {
      this.noteDAO.batchRestore(ids);
      this.emit('notes-batch-restored', { ids });
      return { success: true, message: `已恢复 ${ids.length} 条笔记` };
    });
  }

  async batchPermanentDeleteNotes(ids: readonly number[]): Promise<ResultEnvelope> {
    return attempt('批量永久删除笔记', () => {
      this.noteDAO.batchHardDelete(ids);
      this.emit('notes-batch-permanent-deleted', { ids });
      return { success: true, message: `已永久删除 ${ids.length} 条笔记` };
    });
  }

  async emptyTrash(): Promise<ResultEnvelope<EmptiedTrash>> {
    return attempt('清空回收站', async () => {
      // With three notes in the trash the answer holds a count of 3 and their ids. An empty trash
      // answers a count of 0 without ids, and no event is sent.
      const ids = this.noteDAO.findDeletedIds();
      if (ids.length === 0) return { success: true, data: { count: 0 } };
      // Goes through the batch method so that its event is sent. Its failure is handed on
      // unchanged.
      const answer = await this.batchPermanentDeleteNotes(ids);
      return answer.success ? { success: true, data: { count: ids.length, ids } } : answer;
    });
  }

  /** Writes note by note and announces nothing. */
  async batchSetTags(tagging: BatchTagging): Promise<ResultEnvelope<BatchTaggingReport>> {
    return attempt('批量设置标签', async () => {
      const { noteIds, tags } = tagging;
      // An empty list of notes is refused, but an empty list of tags passes on to `tagNotes`.
      if (!Array.isArray(noteIds) || noteIds.length === 0) {
        return { success: false, error: '无效的笔记ID列表' };
      }
      if (!Array.isArray(tags)) return { success: false, error: '无效的标签列表' };
      return { success: true, data: await tagNotes(this.noteDAO, tagging, this.dbManager) };
    });
  }

  /** Which notes were edited on which day. Both days are included. */
  async getActivityRange(startDay: LocalDay, endDay: LocalDay): Promise<ResultEnvelope<NoteActivity>> {
    return attempt('获取笔记活动', () => {
      // Days without activity have no key at all, so a reader must not expect an entry for each
      // day of the range. The ids are strings here.
      const days: Record<LocalDay, string[]> = {};
      for (const { day, entity_id } of this.changeLog.getEntityActivity('note', startDay, endDay)) {
        days[day] ??= [];
        days[day].push(entity_id);
      }
      return { success: true, data: days };
    });
  }

  /** How often notes changed on each of the last days, today included. */
  async getActivityHeatmap(days?: number): Promise<ResultEnvelope<NoteActivityCounts>> {
    return attemptData('获取笔记活动热力图', () =>
      Object.fromEntries(this.changeLog.getDailyActivityCounts('note', days)),
    );
  }

  async exportNotes({
    format = 'json',
    includeDeleted = false,
    category = null,
  }: NotesExportOptions = {}): Promise<
    ResultWith<{ readonly data: NotesExport; readonly filename: string }>
  > {
    return attempt('导出笔记', () => {
      if (format !== 'json') return { success: false, error: '不支持的导出格式' };
      // `findAll` works in pages; the huge limit puts all matching notes on one.
      const { notes } = this.noteDAO.findAll({ includeDeleted, category, limit: Number.MAX_SAFE_INTEGER });
      // One moment serves both the content and the file name. The first ten characters are the day
      // in UTC, which near midnight can differ from the local one.
      const timestamp = new Date().toISOString();
      return {
        success: true,
        data: { version: '1.0.0', timestamp, totalNotes: notes.length, notes },
        filename: `Zezar-export-${timestamp.slice(0, 10)}.json`,
      };
    });
  }

  async importNotes(source: { readonly notes: readonly unknown[] }): Promise<ResultEnvelope<ImportReport>> {
    return attempt('导入笔记', async () => {
      if (!Array.isArray(source?.notes)) return { success: false, error: '无效的导入数据格式' };
      // Each imported note is announced as created while this runs; the event below comes once at
      // the end and carries only the two counts.
      const report = await this.createMany((create) => importNotes(source.notes, create));
      const { successCount, errorCount } = report;
      this.emit('notes-imported', { successCount, errorCount });
      return { success: true, data: report };
    });
  }

  /** This and the next two throw. */
  async listVersions(id: number): Promise<ResultEnvelope<NoteHistory>> {
    return { success: true, data: this.noteDAO.listVersions(id) };
  }

  async getVersion(id: number, versionId: number): Promise<ResultEnvelope<NoteVersion>> {
    return { success: true, data: this.noteDAO.getVersion(id, versionId) };
  }

  /** Refused when the note is no longer in the state that `revision` names. */
  async restoreVersion(id: number, versionId: number, revision: string): Promise<ResultEnvelope<NoteRecord>> {
    // Must be read before the restoring, which can replace the title.
    const formerTitle = this.noteDAO.findById(id)?.title ?? '';
    // Throws when refused, so neither the event nor the renaming of links follows.
    const note = this.noteDAO.restoreVersion(id, versionId, revision);
    this.emit('note-updated', note);
    await this.renameLinks(formerTitle, note.title);
    return { success: true, data: note };
  }

  /** One transaction takes a fraction of the time of many. */
  private createTogether(
    batch: readonly ArrivingNote[],
    notes: NoteDAO,
  ): readonly ResultEnvelope<NoteRecord>[] {
    // A single throw, from reading the fields or from writing, rolls back the whole batch and
    // leads to the second attempt below.
    const createAll = () =>
      batch.map((note) => notes.createInTransaction({ ...readNewNote(note), sync_id: note.sync_id }));
    let answers: readonly ResultEnvelope<NoteRecord>[];
    try {
      answers = this.dbManager
        .transaction(createAll)()
        .map((data) => ({ success: true, data }));
    } catch {
      // A note that fails takes no other with it. Nothing is written yet, and now each stands for itself.
      answers = batch.map((note) => this.store(note, notes, note.sync_id));
    }
    // Waits until the transaction has ended, so no listener hears of a note that was rolled back.
    // The answers keep the order of the batch.
    return answers.map((answer) => this.announce(answer));
  }

  /** Others may have written since the writer read the note. */
  private write(id: number, columns: NoteColumnChanges, { base, from, program }: Writer): NoteReplacement {
    const { noteDAO } = this;
    if (program) {
      // Reading, joining and writing share one transaction, so nobody can change the note between
      // the read and the write.
      return noteDAO.inTransaction(() => {
        const stored = noteDAO.findById(id);
        // Without a stored note or a known earlier state there is nothing to compare with, and the
        // columns go in as sent.
        const changes = stored && from ? joinNoteChanges(stored, columns, from) : columns;
        return noteDAO.updateFor(program.name, id, changes, { tasksOf: findTasksOwner(program, from) });
      });
    }
    if (base) {
      return noteDAO.inTransaction(() => {
        const stored = noteDAO.findById(id);
        // The join may change both sides: the text that the edit now counts as starting from, and
        // the columns to write. Without a known state they are the given base and the sent
        // columns.
        const edit = stored && from ? joinEdit(stored, columns, { base, from }) : { known: base, columns };
        return noteDAO.updateFrom(edit.known, id, edit.columns);
      });
    }
    // A text without a stated origin goes through `updateFor` too, so the DAO can still report a
    // kept text.
    if (columns.content !== undefined) return noteDAO.updateFor(SOMEBODY, id, columns);
    // Without content no text is replaced, so none can have been kept.
    return { note: noteDAO.update(id, columns), hasKeptText: false };
  }

  private moveToTrash(id: number, silent: boolean): ResultEnvelope<NoteRecord> {
    this.noteDAO.softDelete(id);
    if (!silent) this.emit('note-deleted', { id });
    // The note is in the trash by now, hence the lookup that includes deleted ones.
    return answerNote(this.noteDAO.findByIdIncludeDeleted(id));
  }

  /**
   * `notes` is a parameter because batches use a DAO that postpones tags. `sync_id` is given only
   * for notes that arrive with one.
   */
  private store(note: NewNote, notes: NoteDAO, sync_id?: string): ResultEnvelope<NoteRecord> {
    try {
      return { success: true, data: notes.create({ ...readNewNote(note), sync_id }) };
    } catch (error) {
      return this.refuse(error);
    }
  }

  private announce(answer: ResultEnvelope<NoteRecord>): ResultEnvelope<NoteRecord> {
    // Catches what a listener throws, so that in a batch the remaining notes are still announced.
    try {
      if (answer.success && answer.data) this.emit('note-created', answer.data);
      return answer;
    } catch (error) {
      return this.refuse(error);
    }
  }

  private refuse(error: unknown): Failure {
    console.error('创建笔记失败:', error);
    return { success: false, error: explainWriteError(this.dbManager, error) };
  }
}

/** The text of a program that has never read the note may be older than what its tasks have become since. */
function findTasksOwner(program: NoteProgram, from: NoteColumnChanges | undefined): TaskOptions['tasksOf'] {
  // Knowing only the title counts as never having read the text. A program that has read it
  // answers for its tasks if `renamesTodos` is set, and otherwise counts as a mere reader.
  if (from?.content === undefined) return 'another time';
  return program.renamesTodos ? 'program' : 'reader';
}

/**
 * Gives null from the DAO the same meaning everywhere in the service: the note doesn't exist.
 */
function answerNote(note: NoteRecord | null): ResultEnvelope<NoteRecord> {
  return note ? { success: true, data: note } : NOT_FOUND;
}
