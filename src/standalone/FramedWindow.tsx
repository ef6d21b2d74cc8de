import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { TitleBar } from '../shell/titleBar/TitleBar';
import { useStandaloneTitle } from '../shell/titleBar/useStandaloneTitle';
import { useDocumentTitle } from '../shell/useDocumentTitle';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { DatabaseWait } from '../ui/notify/DatabaseWait';
import { noteDisplayTitle } from '../utils/notes/noteTitles';
import type { WindowStart } from './readWindowStart';
import { StandaloneProvider } from './StandaloneProvider';

const FULL_SIZE = { width: 800, height: 600 };
const MINIBAR_SIZE = { width: 300, height: 280 };

/**
 * Extract keeps each windowType paired with its own windowData and leaves the other kinds of
 * window out.
 */
type FramedWindowProps = Extract<WindowStart, { windowType: 'note' | 'todo' }> & {
  readonly children: ReactNode;
};

/** A window with a title bar, from which it can be made small. */
export function FramedWindow({ windowType, windowData, children }: FramedWindowProps) {
  const isMinibarMode = useStandaloneStore((state) => state.minibarMode);
  return (
    <>
      <DocumentTitle windowType={windowType} />
      <TitleBar
        isStandalone
        windowType={windowType}
        isMinibarMode={isMinibarMode}
        onMinibarClick={toggleMinibarMode}
      />
      <Box component="main" sx={{ flex: 1, minHeight: 0, overflow: 'hidden', bgcolor: 'background.paper' }}>
        <StandaloneProvider windowType={windowType} windowData={windowData}>
          {children}
        </StandaloneProvider>
      </Box>
      <DatabaseWait />
    </>
  );
}

/** Several notes without a title are told apart by their first words, as in the list. */
function DocumentTitle({ windowType }: Pick<WindowStart, 'windowType'>) {
  const title = useStandaloneTitle(windowType);
  // Ids are compared as text, so 7 and '7' are the same note. With no match the result is
  // undefined, and the window's general title is used instead.
  const noteTitle = useStandaloneStore(({ notes, selectedNoteId }) => {
    const note = notes.find(({ id }) => String(id) === String(selectedNoteId));
    return note && noteDisplayTitle(note);
  });
  useDocumentTitle(noteTitle ?? title);
  return null;
}

/**
 * Reads the store at the moment of the click, so it needs no hook and can stand outside the
 * component.
 */
function toggleMinibarMode(): void {
  const { minibarMode, setMinibarMode } = useStandaloneStore.getState();
  // The mode is still the old one here: true means leaving the minibar, hence 800 × 600, and false
  // means entering it, hence 300 × 280.
  const { width, height } = minibarMode ? FULL_SIZE : MINIBAR_SIZE;
  setMinibarMode(!minibarMode);
  // The mode has already changed by now; a failed resize is logged and does not turn it back.
  appBridge.window.setSize(width, height).catch((error) => console.error(error));
}
