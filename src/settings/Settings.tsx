import Box from '@mui/material/Box';
import { useRef } from 'react';
import { useI18n } from '../i18n/translate';
import { useStore } from '../store/useStore';
import { useKeptPlace } from '../ui/lists/useKeptPlace';
import { PieceBoundary } from '../ui/PieceBoundary';
import { thinScrollbarSx } from '../ui/styles/scrollbars';
import { useOnceReady } from '../utils/hooks/useOnceReady';
import { SettingsPageProvider } from './frame/SettingsPageProvider';
import { SettingsTabPanel } from './frame/SettingsTabPanel';
import { SettingsSearchBox } from './search/SettingsSearchBox';
import { useSearchTarget } from './search/useSearchTarget';
import { TABS } from './tabs';

/** The settings: the search, and below it the section that is chosen in the sidebar. */
export function Settings() {
  useI18n(); // The open tab is drawn anew in another language, however it comes by its texts.
  const selected = useOnceReady(
    useStore((state) => state.settingsTabValue),
    (tab) => TABS[tab]?.load(),
  );
  const scrollArea = useRef<HTMLDivElement>(null);
  const goTo = useSearchTarget(scrollArea);
  useKeptPlace(scrollArea, `settings ${selected}`);

  return (
    <Box sx={{ position: 'relative', display: 'flex', flexDirection: 'column', height: '100%' }}>
      <SettingsPageProvider>
        <Box sx={[gutterSx, searchBarSx]}>
          <SettingsSearchBox onNavigate={goTo} />
        </Box>
        <Box ref={scrollArea} sx={[thinScrollbarSx, gutterSx, scrollAreaSx]}>
          {Object.entries(TABS).map(([id, Tab]) => (
            <SettingsTabPanel key={id} index={Number(id)} value={selected}>
              <PieceBoundary>
                <Tab />
              </PieceBoundary>
            </SettingsTabPanel>
          ))}
        </Box>
      </SettingsPageProvider>
    </Box>
  );
}

const gutterSx = { paddingX: { xs: '16px', sm: '28px' } } as const;
/** It leaves the room that the scrollbar takes below it. */
const searchBarSx = { marginRight: '6px', paddingTop: '16px', paddingBottom: '12px' } as const;
const scrollAreaSx = { flex: 1, minHeight: 0, paddingTop: '4px' } as const;
