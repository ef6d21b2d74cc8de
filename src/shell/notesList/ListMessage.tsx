/*
 * Stands in for missing rows with a notice: either that the list is empty, with words and an icon
 * that depend on whether it has been narrowed, or that the notes are still loading.
 */
import { translate } from '../../i18n/translate';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { SearchIcon } from '../../icons/listIcons';
import { EmptyNotice, LoadingNotice } from '../../ui/lists/ListNotice';

/** Says why there are no rows. */
export function EmptyList({ isNarrowed }: { readonly isNarrowed: boolean }) {
  return (
    <EmptyNotice
      icon={isNarrowed ? <SearchIcon fontSize="inherit" /> : <ZezarNoteIcon fontSize="inherit" />}
      title={translate(isNarrowed ? 'notes.noResults' : 'notes.noNotes')}
      hint={translate(isNarrowed ? 'notes.noResultsDesc' : 'notes.noNotesDesc')}
    />
  );
}

export function LoadingNotes() {
  return <LoadingNotice text={translate('notes.loadingNotes')} />;
}
