import { createContext, type SyntheticEvent, useContext } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { CardTarget } from '../../../common/types/widgets/desktopCard';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';

/** What the host offers behind a card's "more" button. Without items there is no button. */
export const HomeCardMenuContext = createContext<{ readonly items: readonly ContextMenuItem[] } | null>(null);

/** How the host opens a target: in its own window, or from the desktop in the main one. */
export const OpenTargetContext = createContext<(target: CardTarget) => void>(() => {});

/** Where the controls inside a card lead. */
export function useCardActions() {
  const open = useContext(OpenTargetContext);
  return {
    openNoteFromHome: ({ id }: Pick<PageNote, 'id'>) => open({ view: 'notes', noteId: id }),
    openNoteSearch: (search: string) => open({ view: 'notes', search }),
    startFocusFromHome: (todo?: Pick<TodoRecord, 'id'>) =>
      open({ view: 'todo', focusTodoId: todo?.id ?? null }),
  };
}

/** The handler of a control with an action of its own: its click is none on the card. */
export function ownClick(action?: () => void) {
  return (event: SyntheticEvent) => {
    event.stopPropagation();
    action?.();
  };
}
