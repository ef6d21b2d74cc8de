import { useStore } from '../../store/useStore';

/** For a tag in a text. One that no note carries as its own, or below its own, is searched for in the texts. */
export function showNotesWithTag(tag: string): void {
  const { notes, setSearchQuery, openNoteSearch } = useStore.getState();
  const isCarried = notes.some(({ tags }) => tags.some((own) => own === tag || own.startsWith(`${tag}/`)));
  if (isCarried) setSearchQuery(`tag:${tag}`);
  else openNoteSearch(`#${tag}`);
}
