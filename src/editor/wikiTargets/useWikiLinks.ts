import { useContext } from 'react';
import { translate } from '../../i18n/translate';
import { findNotesByTitle } from '../../markdown/links/findNotesByTitle';
import { isSameTitle } from '../../markdown/links/findWikiTarget';
import { StandaloneContext } from '../../store/standaloneContext';
import { useStore } from '../../store/useStore';
import { useError } from '../../ui/notify/useError';
import { openWikiTarget, type WikiTargetWindow } from './openWikiTarget';

/** Answers what a click on a wiki link does in this window. */
export function useWikiLinks(jumpToSection: WikiTargetWindow['jumpToSection']) {
  const standalone = useContext(StandaloneContext);
  const { showWarning } = useError();

  const findWindow = () => {
    if (!standalone) {
      const { selectedNoteId, setSelectedNoteId, createNote } = useStore.getState();
      return { selectedNoteId, findNotes: findNotesByTitle, selectNote: setSelectedNoteId, createNote };
    }
    const { selectedNoteId, setSelectedNoteId, notes } = standalone;
    const findNotes = async (title: string) => notes.filter((note) => isSameTitle(note.title, title));
    return { selectedNoteId, findNotes, selectNote: setSelectedNoteId };
  };
  return (title: string, section?: string | null) =>
    openWikiTarget(title, section, {
      ...findWindow(),
      jumpToSection,
      warnNotFound: (noteTitle) =>
        showWarning(translate('common.wikiLinkNotFound', { noteTitle }), { place: 'bottom', ms: 3000 }),
    });
}
