import type { PageNote } from '../../../../common/types/notes/note';
import { getNoteByIdApi } from '../../../api/notes';
import { useLinkGraphStore } from '../../../store/linkGraphStore';
import { toPageNote } from '../../../store/main/notes/noteList';
import { useStore } from '../../../store/useStore';
import { findWikiTarget, isSameTitle } from '../../links/findWikiTarget';

/** While one types, the page is drawn anew with each letter. Without these, embedded notes would flicker. */
const lastLoaded = new Map<PageNote['id'], PageNote>();

/**
 * Shows the note with a title, or nothing when there is none. The list of the page may hold only what a search has found:
 * any other note is shown as it was last, and once more when the core answers with something new.
 */
export function withEmbeddedNote(title: string, show: (note: PageNote | undefined) => void): void {
  const listed = findWikiTarget(useStore.getState().notes, title);
  const id = listed ? undefined : findId(title);
  if (id === undefined) {
    show(listed);
    return;
  }
  const last = lastLoaded.get(id);
  if (last) show(last);
  void loadNote(id).then((note) => {
    if (note && note.content === last?.content) return;
    if (note) lastLoaded.set(id, note);
    else lastLoaded.delete(id);
    show(note);
  });
}

function findId(title: string): PageNote['id'] | undefined {
  for (const [id, other] of useLinkGraphStore.getState().titleById) {
    if (isSameTitle(other, title)) return id;
  }
  return undefined;
}

async function loadNote(id: PageNote['id']): Promise<PageNote | undefined> {
  try {
    const note = await getNoteByIdApi(id);
    return note.is_deleted ? undefined : toPageNote(note);
  } catch (error) {
    console.error('[MarkdownPreview] 读取嵌入的笔记失败:', error);
    return undefined;
  }
}
