/*
 * Gives `openWikiTarget` the means of the window that the click happens in. The main window
 * selects the note in the store, while a standalone one leaves other notes to `showNote`. Both
 * share the notices for a trashed and a missing note.
 */
import { useContext } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { translate } from '../../i18n/translate';
import { StandaloneContext } from '../../store/standaloneContext';
import { useStore } from '../../store/useStore';
import { notifyWithAction, reportResult } from '../../ui/notify/notify';
import { useError } from '../../ui/notify/useError';
import { showNote } from '../links/showNote';
import { writeOnIn } from '../note/writingPlace';
import { openWikiTarget, type WikiTargetWindow } from './openWikiTarget';

/** Answers what a click on a wiki link does in this window. It is given what stands between the brackets. */
export function useWikiLinks(jumpToSection: WikiTargetWindow['jumpToSection']) {
  const standalone = useContext(StandaloneContext);
  const { showWarning } = useError();

  // Called at each click, so the selection is the current one and not that of the last render.
  const findWindow = () => {
    const { selectedNoteId, setSelectedNoteId, createNote } = useStore.getState();
    if (!standalone) {
      const selectNote = (id: PageNote['id'], isUnwritten: boolean) => {
        if (isUnwritten) writeOnIn(id);
        setSelectedNoteId(id);
      };
      return { selectedNoteId, selectNote, createNote, jumpToSection };
    }
    // Another note opens in a window of its own, which nobody can scroll from here.
    const shownId = standalone.selectedNoteId;
    return {
      selectedNoteId: shownId,
      // With note 4 shown, a link to 7 only calls `showNote(7)`, and a link to a section of 4 only
      // jumps.
      selectNote: (id: PageNote['id']) => id !== shownId && showNote(id),
      createNote,
      jumpToSection: (name: string, isNextNote?: boolean) => !isNextNote && jumpToSection(name),
    };
  };
  const open = (link: string): Promise<void> =>
    openWikiTarget(link, {
      ...findWindow(),
      offerTrashed: ({ id, title }) => {
        const restore = async () => {
          const answer = await useStore.getState().restoreNote(id);
          // Follows the same link again, now that the note can be found, so a section named in it
          // is reached too. The first call has released the link by then, and this one isn't taken
          // for a second click.
          if (reportResult(answer, translate('common.restore'))) await open(link);
        };
        notifyWithAction(
          translate('common.wikiLinkInTrash', { noteTitle: title }),
          { label: translate('common.restore'), onClick: () => void restore() },
          'warning',
        );
      },
      warnNotFound: (noteTitle) =>
        showWarning(translate('common.wikiLinkNotFound', { noteTitle }), { place: 'bottom', ms: 3000 }),
    });
  return open;
}
