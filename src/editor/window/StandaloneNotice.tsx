/*
 * Shows an info alert while the given note is open in another window. A hook asks the bridge for
 * the present state whenever the note changes, and follows the created and closed events from then
 * on. Both write the same state, the id of the open note, which is compared with the note on show.
 */
import Alert from '@mui/material/Alert';
import { useEffect, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { useError } from '../../ui/notify/useError';

type NoteId = PageNote['id'];

/** Warns in the main window while the note is open in a window of its own. Editing stays possible. */
export function StandaloneNotice({ noteId }: { readonly noteId: NoteId }) {
  if (!useIsOpenElsewhere(noteId)) return null;
  return (
    <Alert severity="info" sx={{ margin: '8px 12px', paddingY: '2px' }}>
      {translate('common.noteOpenInStandalone')}
    </Alert>
  );
}

function useIsOpenElsewhere(noteId: NoteId): boolean {
  const { showError } = useError();
  // An id and not a flag: after a switch from note 1 to note 2 the old 1 no longer matches, so the
  // alert goes before the new answer is there.
  const [openNoteId, setOpenNoteId] = useState<NoteId | null>(null);

  useEffect(() => {
    const bridge = findBridge();
    let isAnswerWanted = true;
    const follow = (isOpen: boolean) => (window: { readonly noteId: NoteId }) => {
      // Compared as strings, so that 2 and '2' count as the same note.
      if (String(window.noteId) !== String(noteId)) return;
      isAnswerWanted = false; // The event tells something newer.
      setOpenNoteId(isOpen ? noteId : null);
    };
    // Subscribed before the question is asked, so that a change during the wait is heard and
    // outranks the answer.
    const endings = [
      bridge?.window?.onWindowCreated(follow(true)),
      bridge?.window?.onWindowClosed(follow(false)),
    ];
    bridge?.isNoteOpenInWindow?.(noteId).then(
      (answer) => isAnswerWanted && answer.success && setOpenNoteId(answer.isOpen ? noteId : null),
      (error) => {
        console.error('检查独立窗口状态失败:', error);
        showError(error, '检查窗口状态失败');
      },
    );
    return () => {
      // A late answer about the previous note would otherwise overwrite what is known of the new
      // one.
      isAnswerWanted = false;
      for (const end of endings) end?.();
    };
  }, [noteId, showError]);
  return openNoteId === noteId;
}
