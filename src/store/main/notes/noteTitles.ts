/*
 * Asks the core to rename links and answers how many notes that concerned, with the request run
 * through the save queue.
 */
import { renameLinksApi } from '../../../api/notes';
import { saveQueue } from '../../saving/pageSaves';
import { saveUntilStored } from '../../saving/saveUntilStored';
import type { Slice } from '../slice';
import type { NoteState } from './noteState';

export const createNoteTitles: Slice<Pick<NoteState, 'renameWikiLinks'>> = () => ({
  renameWikiLinks: async (oldTitle, newTitle) => {
    // The queued job fills this in; it stays 0, and nothing is sent, when a title is empty or both
    // are equal.
    let affected = 0;
    const rename = async () => {
      affected = (await renameLinksApi(oldTitle, newTitle)).affected;
    };
    // In line with the editors, which may be saving the same notes.
    if (oldTitle && newTitle && oldTitle !== newTitle) await saveUntilStored(() => saveQueue.run(rename));
    return { success: true, affected };
  },
});
