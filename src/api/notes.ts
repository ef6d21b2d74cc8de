/*
 * Gives the page typed functions for its requests about notes: lists, edits, tags, versions, trash
 * and activity. Each names its channel and passes its arguments on, with nothing checked, cached
 * or retried here. All but `updateNoteApi` go through `invokeChannel`, which throws a refusal of
 * the core; the caller of `updateNoteApi` has to look for a refusal in the answer itself.
 */
import type { BatchTagging, NewNote, NoteChanges, NoteListOptions } from '../../common/types/notes/note';
import type { TrashRetentionDays } from '../../common/types/notes/trash';
import type { LocalDay } from '../../common/types/stored';
import { askChannel, invokeChannel } from './bridge';

/** More than anybody has: lists come whole. */
export const ALL_NOTES = 100_000;

/**
 * Called without options, it sends an empty object.
 */
export const getAllNotesApi = (options: NoteListOptions = {}) => invokeChannel('note:get-all', options);
export const getSomeNotesApi = (ids: readonly number[]) => invokeChannel('note:get-some', ids);
export const getNoteByIdApi = (id: number) => invokeChannel('note:get-by-id', id);
export const createNoteApi = (fields: NewNote) => invokeChannel('note:create', fields);
/** The whole answer, which may have a message for the user. */
export const updateNoteApi = (id: number, changes: NoteChanges) => askChannel('note:update', id, changes);
/**
 * Links are found by title and no id is sent, so the caller must still have the old title at hand.
 */
export const renameLinksApi = (oldTitle: string, newTitle: string) =>
  invokeChannel('note:rename-links', oldTitle, newTitle);
export const togglePinNoteApi = (id: number) => invokeChannel('note:toggle-pin', id);
export const batchSetTagsApi = (tagging: BatchTagging) => invokeChannel('note:batch-set-tags', tagging);

export const getNoteVersionsApi = (id: number) => invokeChannel('note:versions', id);
export const getNoteVersionApi = (id: number, versionId: number) =>
  invokeChannel('note:version', id, versionId);
export const restoreNoteVersionApi = (id: number, versionId: number, revision: string) =>
  invokeChannel('note:restore-version', id, versionId, revision);

export const deleteNoteApi = (id: number) => invokeChannel('note:delete', id);
export const restoreNoteApi = (id: number) => invokeChannel('note:restore', id);
export const permanentDeleteNoteApi = (id: number) => invokeChannel('note:permanent-delete', id);
/**
 * The list travels as one request, so a refusal throws once for all of it.
 */
export const batchDeleteNotesApi = (ids: readonly number[]) => invokeChannel('note:batch-delete', ids);
export const batchRestoreNotesApi = (ids: readonly number[]) => invokeChannel('note:batch-restore', ids);
export const batchPermanentDeleteNotesApi = (ids: readonly number[]) =>
  invokeChannel('note:batch-permanent-delete', ids);

/**
 * Takes no options of its own: the limit sent is `ALL_NOTES`, 100,000.
 */
export const getDeletedNotesApi = () => invokeChannel('note:get-deleted', { limit: ALL_NOTES });
export const emptyTrashApi = () => invokeChannel('note:empty-trash');
export const getTrashPolicyApi = () => invokeChannel('note:get-trash-policy');
/**
 * Takes the same choice of days as `setTrashRetentionApi`, so a choice can be counted before it is
 * set.
 */
export const countExpiredNotesApi = (days: TrashRetentionDays) => invokeChannel('note:count-expired', days);
export const setTrashRetentionApi = (days: TrashRetentionDays) =>
  invokeChannel('note:set-trash-retention', days);

/**
 * Asks for 90 days unless told otherwise.
 */
export const getNoteActivityHeatmapApi = (days = 90) => invokeChannel('note:get-activity-heatmap', days);
/** Both days are included. */
export const getNoteActivityRangeApi = (startDay: LocalDay, endDay: LocalDay) =>
  invokeChannel('note:get-activity-range', startDay, endDay);
