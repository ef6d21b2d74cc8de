import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { TitleBar } from '../shell/titleBar/TitleBar';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { DatabaseWait } from '../ui/notify/DatabaseWait';
import type { WindowStart } from './readWindowStart';
import { StandaloneProvider } from './StandaloneProvider';

const FULL_SIZE = { width: 800, height: 600 };
const MINIBAR_SIZE = { width: 300, height: 280 };

type FramedWindowProps = Extract<WindowStart, { windowType: 'note' | 'todo' }> & {
  readonly children: ReactNode;
};

/** A window with a title bar, from which it can be made small. */
export function FramedWindow({ windowType, windowData, children }: FramedWindowProps) {
  const isMinibarMode = useStandaloneStore((state) => state.minibarMode);
  return (
    <>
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

function toggleMinibarMode(): void {
  const { minibarMode, setMinibarMode } = useStandaloneStore.getState();
  const { width, height } = minibarMode ? FULL_SIZE : MINIBAR_SIZE;
  setMinibarMode(!minibarMode);
  appBridge.window.setSize(width, height).catch((error) => console.error(error));
}
