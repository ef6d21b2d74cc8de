import { useContext } from 'react';
import { ChevronRightIcon } from '../../../icons/controlIcons';
import { openNote } from '../../../markdown/links/openNote';
import { StandaloneContext } from '../../../store/standaloneContext';
import { useStore } from '../../../store/useStore';
import { afterDialogs } from '../../../ui/notify/closeOrAsk';
import { notifyError } from '../../../ui/notify/notify';
import { focusView } from '../../../utils/dom/focusView';
import { TODO_ACTIONS } from '../../actions/actionKinds';
import type { CardProps } from '../cardProps';
import { CardButton } from './cardParts';

/** Leads to what a card has made. A secondary window has no views to lead to. */
export function ActionResultLink({ action: { name, resultNoteId } }: Pick<CardProps, 'action'>) {
  const isSecondaryWindow = useContext(StandaloneContext) !== null;
  if (isSecondaryWindow || !(resultNoteId || TODO_ACTIONS.has(name))) return null;
  const open = async () => {
    if (!resultNoteId) afterDialogs(() => useStore.getState().setCurrentView('todo'));
    else if (!(await openNote(String(resultNoteId)).catch(() => false))) {
      notifyError('笔记不存在');
      return;
    }
    focusView(); // The card may go with the note that it was shown for.
  };
  return (
    <CardButton color="primary" onClick={open}>
      {resultNoteId ? '查看' : '去待办'}
      <ChevronRightIcon sx={{ fontSize: 14, marginInline: '-2px' }} />
    </CardButton>
  );
}
