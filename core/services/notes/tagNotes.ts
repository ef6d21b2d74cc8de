import { setImmediate } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import { formatTags, parseTags } from '../../../common/parseTags';
import type { BatchTagging, BatchTaggingReport } from '../../../common/types/notes/note';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import type { NoteDAO } from '../../dao/NoteDAO';
import { MAX_REPORTED_ERRORS } from './reportedErrors';

/**
 * Gives tags to several notes, one after the other: one that fails doesn't hold up the others. It is filing and no writing, so
 * they keep their places among the notes that were changed last.
 */
export async function tagNotes(
  notes: NoteDAO,
  { noteIds, tags, replaceMode = false }: BatchTagging,
  database: DatabaseManager,
): Promise<BatchTaggingReport> {
  const given = parseTags(tags);
  const errors: string[] = [];
  let updatedCount = 0;
  const tag = (id: number) => {
    const note = notes.findById(id);
    if (note) {
      const own = parseTags(note.tags);
      const names = replaceMode ? given : [...new Set([...own, ...given])];
      const losesTags = own.some((name) => !names.includes(name));
      const { updated_at } = note;
      notes.inTransaction(() => {
        if (losesTags) notes.keepVersion(note);
        notes.updateInTransaction(id, { tags: formatTags(names), updated_at }, { skipTagSync: true });
      });
      updatedCount++;
    } else {
      errors.push(`笔记 ${id} 不存在`);
    }
  };
  for (const id of noteIds) {
    try {
      await database.whenWritable(() => tag(id));
    } catch (error) {
      errors.push(`更新笔记 ${id} 失败: ${errorMessage(error)}`);
    }
    await setImmediate(); // Thousands of notes must not hold up everything else.
  }
  if (updatedCount > 0) notes.syncTagUsage();
  return { updatedCount, totalCount: noteIds.length, errors: errors.slice(0, MAX_REPORTED_ERRORS) };
}
