import Box from '@mui/material/Box';
import { NoteEditor } from '../editor/NoteEditor';
import { TitleBar } from '../shell/titleBar/TitleBar';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { StandaloneProvider } from '../utils/standaloneContext';
import type { WindowStart } from './readWindowStart';

const FULL_SIZE = { width: 800, height: 600 };
const MINIBAR_SIZE = { width: 300, height: 280 };

interface NoteWindowProps {
  readonly note: Extract<WindowStart, { windowType: 'note' }>['windowData'];
}

/** One note, and nothing around it. */
export function NoteWindow({ note }: NoteWindowProps) {
  const isMinibarMode = useStandaloneStore((state) => state.minibarMode);
  return (
    <>
      <TitleBar
        isStandalone
        windowType="note"
        isMinibarMode={isMinibarMode}
        onMinibarClick={toggleMinibarMode}
      />
      <Box component="main" sx={{ flex: 1, minHeight: 0, overflow: 'hidden', bgcolor: 'background.paper' }}>
        <StandaloneProvider windowType="note" windowData={note}>
          <NoteEditor />
        </StandaloneProvider>
      </Box>
    </>
  );
}

function toggleMinibarMode(): void {
  const { minibarMode, setMinibarMode } = useStandaloneStore.getState();
  const { width, height } = minibarMode ? FULL_SIZE : MINIBAR_SIZE;
  setMinibarMode(!minibarMode);
  appBridge.window.setSize(width, height).catch((error) => console.error(error));
}
