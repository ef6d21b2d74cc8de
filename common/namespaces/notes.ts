import { ask, listener, request } from '../bridgeMembers';
import type { LinkRename } from '../markdown/renameLinks';
import type {
  ImportedNote,
  ImportReport,
  NotesExport,
  NotesExportOptions,
} from '../types/files/noteTransfer';
import type {
  BatchTagging,
  BatchTaggingReport,
  EditorDraft,
  NewNote,
  NoteActivityCounts,
  NoteChanges,
  NoteList,
  NoteListOptions,
  NoteMatch,
  NoteRecord,
  NoteSearchOptions,
  NoteStats,
} from '../types/notes/note';
import type { NoteDocument, NoteDocumentAnswer } from '../types/notes/noteDocument';
import type { NoteHistory, NoteVersion } from '../types/notes/noteHistory';
import type {
  EmptiedTrash,
  TrashPolicy,
  TrashRetentionChange,
  TrashRetentionDays,
} from '../types/notes/trash';
import type { ResultEnvelope, ResultWith } from '../types/result';

/** Deletions and batches answer a `message` instead of `data`. */
export const notesMembers = {
  stageDraft: ask('note:stage-draft')<(draft: EditorDraft) => ResultEnvelope>(),
  /** Leaves a draft of a later revision. */
  clearDraft: request('note:clear-draft')<(draft: Pick<EditorDraft, 'key' | 'revision'>) => ResultEnvelope>(),
  create: request('note:create')<(note: NewNote) => ResultEnvelope<NoteRecord>>(),
  getById: ask('note:get-by-id')<(id: number) => ResultEnvelope<NoteRecord>>(),
  getAll: ask('note:get-all')<(options?: NoteListOptions) => ResultEnvelope<NoteList>>(),
  /** As many as make a small answer, at least one. Null stands for a note that is gone. */
  getSome: ask('note:get-some')<(ids: readonly number[]) => ResultEnvelope<readonly (NoteRecord | null)[]>>(),
  getPinned: ask('note:get-pinned')<() => ResultEnvelope<readonly NoteRecord[]>>(),
  getDeleted:
    ask('note:get-deleted')<
      (options?: Pick<NoteListOptions, 'page' | 'limit'>) => ResultEnvelope<NoteList>
    >(),
  getRecentlyModified: ask('note:get-recently-modified')<
    (limit?: number) => ResultEnvelope<readonly NoteRecord[]>
  >(),
  /** A silent update is not announced to the windows. */
  update:
    request('note:update')<
      (id: number, changes: NoteChanges, silent?: boolean) => ResultEnvelope<NoteRecord>
    >(),
  /** Lets the links in all notes follow a title that a note has now. Answers how many it has changed. */
  renameLinks:
    request('note:rename-links')<
      (oldTitle: string, newTitle: string) => ResultWith<{ readonly affected: number }>
    >(),
  versions: ask('note:versions')<(id: number) => ResultEnvelope<NoteHistory>>(),
  version: ask('note:version')<(id: number, versionId: number) => ResultEnvelope<NoteVersion>>(),
  /** Fails when the note is no longer in the state that `revision` names. */
  restoreVersion:
    request('note:restore-version')<
      (id: number, versionId: number, revision: string) => ResultEnvelope<NoteRecord>
    >(),
  autoSave: request('note:auto-save')<(id: number, content: string) => ResultEnvelope<NoteRecord>>(),
  /** Moves the note to the trash. */
  delete: request('note:delete')<(id: number) => ResultEnvelope>(),
  restore: request('note:restore')<(id: number) => ResultEnvelope<NoteRecord>>(),
  permanentDelete: request('note:permanent-delete')<(id: number) => ResultEnvelope>(),
  togglePin: request('note:toggle-pin')<(id: number) => ResultEnvelope<NoteRecord>>(),
  search:
    ask('note:search')<
      (query: string, options?: NoteSearchOptions) => ResultEnvelope<readonly NoteMatch[]>
    >(),
  /** For who holds the notes already: their texts would take seconds to arrive. */
  searchIds:
    ask('note:search-ids')<
      (query: string, options?: NoteSearchOptions) => ResultEnvelope<readonly number[]>
    >(),
  batchUpdate:
    request('note:batch-update')<(ids: readonly number[], changes: NoteChanges) => ResultEnvelope>(),
  batchDelete: request('note:batch-delete')<(ids: readonly number[]) => ResultEnvelope>(),
  batchRestore: request('note:batch-restore')<(ids: readonly number[]) => ResultEnvelope>(),
  batchPermanentDelete: request('note:batch-permanent-delete')<(ids: readonly number[]) => ResultEnvelope>(),
  emptyTrash: request('note:empty-trash')<() => ResultEnvelope<EmptiedTrash>>(),
  getTrashPolicy: ask('note:get-trash-policy')<() => ResultEnvelope<TrashPolicy>>(),
  /** How many notes such a period would delete at once. */
  countExpired: ask('note:count-expired')<(days: TrashRetentionDays) => ResultEnvelope<number>>(),
  setTrashRetention:
    request('note:set-trash-retention')<(days: TrashRetentionDays) => ResultEnvelope<TrashRetentionChange>>(),
  batchSetTags:
    request('note:batch-set-tags')<(tagging: BatchTagging) => ResultEnvelope<BatchTaggingReport>>(),
  getStats: ask('note:get-stats')<() => ResultEnvelope<NoteStats>>(),
  getActivityHeatmap:
    ask('note:get-activity-heatmap')<(days?: number) => ResultEnvelope<NoteActivityCounts>>(),
  export:
    ask('note:export')<
      (options?: NotesExportOptions) => ResultWith<{ readonly data: NotesExport; readonly filename: string }>
    >(),
  exportDocument: ask('note:export-document')<(document: NoteDocument) => NoteDocumentAnswer>(),
  import:
    request('note:import')<
      (source: { readonly notes: readonly ImportedNote[] }) => ResultEnvelope<ImportReport>
    >(),
  onNoteCreated: listener('note:created')<NoteRecord>(),
  onNoteUpdated: listener('note:updated')<NoteRecord>(),
  onLinksRenamed: listener('note:links-renamed')<LinkRename>(),
  onNoteDeleted: listener('note:deleted')<{ readonly id: number }>(),
} as const;
