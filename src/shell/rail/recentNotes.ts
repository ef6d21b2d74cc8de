import { cutText } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import type { RecentNote } from '../../store/useRecentNotesStore';
import { hasMeaningfulTitle } from '../../utils/notes/noteTitles';
import { cachedNotePreview } from '../../utils/previews/cachedNotePreview';

type LabelledNote = Pick<PageNote, 'id' | 'title' | 'content' | 'note_type'>;

export interface RecentEntry extends Omit<RecentNote, 'id'> {
  readonly note: PageNote;
}

const MAX_MADE_LABEL = 9;

/** A note that the page doesn't hold now is left out, and comes back with it. */
export function joinRecentNotes(
  recents: readonly RecentNote[],
  notesById: ReadonlyMap<PageNote['id'], PageNote>,
): readonly RecentEntry[] {
  return recents.flatMap(({ id, ...recent }) => {
    const note = notesById.get(id);
    return note ? [{ ...recent, note }] : [];
  });
}

/** The title, or the beginning of the text. */
export function recentNoteLabel(note: LabelledNote): string {
  if (hasMeaningfulTitle(note)) return cutText(note.title, 200);
  const preview = cachedNotePreview(note);
  if ('whiteboard' in preview) return '画布笔记';
  const { text } = preview;
  // A character takes two places at most, so there is no need to take a long text apart.
  const start = Array.from(text.slice(0, 2 * MAX_MADE_LABEL))
    .slice(0, MAX_MADE_LABEL)
    .join('');
  if (start === '') return '无标题';
  return start.length < text.length ? `${start}...` : start;
}

export function recentNoteInitial(label: string): string {
  const [first = '·'] = label.trim();
  return first;
}
