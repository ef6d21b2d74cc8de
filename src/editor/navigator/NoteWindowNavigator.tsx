/*
 * Shows the navigator for the note in an editing store and feeds it text that lags behind the
 * typing. The component takes the note id straight from the store, while the content goes through
 * a hook that copies it into React state: once on opening, then after each pause in the store's
 * changes.
 */
import { type RefObject, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import type { NoteEditing } from '../note/NoteEditing';
import { usePanelPlace } from '../window/usePanelPlace';
import { LazyNoteNavigator } from './LazyNoteNavigator';
import type { NavigatorSwitch } from './useNavigatorSwitch';

interface NoteWindowNavigatorProps extends NavigatorSwitch {
  readonly editing: NoteEditing;
  readonly editor: RefObject<HTMLElement | null>;
}

const PAUSE_MS = 200;

/** The navigator of a window that shows one note. It follows the text as it is typed. */
export function NoteWindowNavigator({ editing, editor, isOpen, setOpen }: NoteWindowNavigatorProps) {
  const noteId = useStore(editing.store, (state) => state.noteId);
  return (
    <LazyNoteNavigator
      open={isOpen}
      onClose={() => setOpen(false)}
      portalContainer={usePanelPlace(editor)}
      noteId={noteId}
      noteContent={useContentAtPauses(editing, isOpen)}
      noteContainerRef={editor}
      positionPersistKey="zezar.noteNavigator.standalone.position"
    />
  );
}

/** Making the outline for each key would hold up who types. */
function useContentAtPauses({ store }: NoteEditing, isWanted: boolean): string {
  const [content, setContent] = useState('');
  useEffect(() => {
    // While closed there is no subscription, and the state keeps the last text until the next
    // opening reads afresh.
    if (!isWanted) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const read = () => setContent(store.getState().content);
    read();
    const stop = store.subscribe(() => {
      // Each change starts the wait anew: changes at 0, 100 and 250 ms lead to one read at 450 ms.
      clearTimeout(timer);
      timer = setTimeout(read, PAUSE_MS);
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [store, isWanted]);
  return content;
}
