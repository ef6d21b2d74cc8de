import { useState } from 'react';
import { useLatest } from '../../utils/hooks/useLatest';
import type { NoteRowActions } from './NoteListItem';

type Handlers = Required<NoteRowActions>;

/** The same object for ever, which calls the handlers of the latest drawing: new ones draw no row anew. */
export function useRowActions(handlers: Handlers): NoteRowActions {
  const latest = useLatest(handlers);
  const [actions] = useState<NoteRowActions>(() => ({
    onClick: (event, note) => latest.current.onClick(event, note),
    onContextMenu: (event, note) => latest.current.onContextMenu(event, note),
    onMouseDown: (event, note) => latest.current.onMouseDown(event, note),
    onMenuClick: (event, note) => latest.current.onMenuClick(event, note),
  }));
  return actions;
}
