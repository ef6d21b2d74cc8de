import type { PageNote } from '../../../../common/types/notes/note';
import { getNoteByIdApi } from '../../../api/notes';
import { useLinkGraphStore } from '../../linkGraphStore';
import { saveQueue } from '../../saving/pageSaves';
import { saveUntilStored } from '../../saving/saveUntilStored';
import { TextBase } from '../../saving/TextBase';
import type { Slice } from '../slice';
import { readAllNotes } from './AllNotes';
import type { NoteState } from './noteState';
import { createLinkRenamer, type LinkRenamer } from './renameLinks';
import { announceLinkRename } from './renameNotices';

export const createNoteTitles: Slice<
  Pick<NoteState, 'renameWikiLinks'>,
  Pick<NoteState, 'notes' | 'updateNote'>
> = (_set, get) => ({
  renameWikiLinks: async (oldTitle, newTitle) => {
    if (!oldTitle || !newTitle || oldTitle === newTitle) return { success: true, affected: 0 };
    const rename = createLinkRenamer(oldTitle, newTitle);
    let affected = 0;
    const renameIn = async (id: PageNote['id']) => {
      const { content } = await getNoteByIdApi(id);
      const renamed = rename(content);
      if (renamed === content) return;
      // Another window may save the same note at this moment.
      await new TextBase(content).save(get(), id, { content: renamed });
      affected += 1;
      // Somebody may have begun to type in it meanwhile.
      announceLinkRename({ oldTitle, newTitle });
    };
    announceLinkRename({ oldTitle, newTitle });
    // The list may lack some: it is still loading, or shows what a search has found.
    const notes = await readAllNotes().catch(() => get().notes);
    for (const id of findLinkingNotes(notes, oldTitle, rename)) {
      // In line with the editors, which may be saving the same note.
      await saveUntilStored(() => saveQueue.run(() => renameIn(id)));
    }
    return { success: true, affected };
  },
});

function findLinkingNotes(
  notes: readonly PageNote[],
  title: string,
  rename: LinkRenamer,
): ReadonlySet<PageNote['id']> {
  const linking = notes.filter(
    ({ note_type, content }) => note_type !== 'whiteboard' && content && rename(content) !== content,
  );
  const { getBacklinkIds } = useLinkGraphStore.getState();
  return new Set([...linking.map((note) => note.id), ...getBacklinkIds(title)]);
}
