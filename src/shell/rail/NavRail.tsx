/*
 * Lays out the narrow navigation column: the avatar on top, the entries and recent notes in the
 * middle, the settings button at the foot. Only the middle part scrolls, so avatar and settings
 * stay in reach however many notes are listed. The current view comes from the store and marks the
 * settings button when it is open.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useI18n } from '../../i18n/translate';
import { ZezarSettingsIcon } from '../../icons/appIcons';
import { useStore } from '../../store/useStore';
import { glassPaneSx } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { NavRailButton } from './NavRailButton';
import { RailAvatar } from './RailAvatar';
import { RailEntries } from './RailEntries';
import { RailLine } from './RailLine';
import { RecentNotesRail } from './RecentNotesRail';

/** The column at the left edge of the window, from which every view can be reached. */
export function NavRail() {
  const { t } = useI18n();
  const opacity = usePaneOpacity();
  // Selecting single values keeps changes elsewhere in the store from rendering the rail again.
  const currentView = useStore((state) => state.currentView);
  const setCurrentView = useStore((state) => state.setCurrentView);
  return (
    <Box component="nav" sx={(theme) => railSx(theme, opacity)}>
      <RailAvatar />
      <RailLine />
      <Box sx={columnSx}>
        <RailEntries />
        <RecentNotesRail />
      </Box>
      <RailLine />
      <NavRailButton
        tourId="settings"
        tooltip={t('sidebar.settingsTooltip')}
        active={currentView === 'settings'}
        onClick={setCurrentView}
      >
        <ZezarSettingsIcon />
      </NavRailButton>
    </Box>
  );
}

/**
 * The glass style is spread first, so the values set here win where both name the same property.
 */
function railSx(theme: Theme, opacity: number): CSSObject {
  return {
    ...glassPaneSx(theme, { opacity }),
    position: 'relative',
    zIndex: 60, // above the panes beside it, for the greeting
    flex: 'none',
    boxSizing: 'border-box',
    width: '52px',
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: '7px',
    padding: '10px 0',
  };
}

/**
 * With minHeight 0 the column can become smaller than its content and scroll in a low window,
 * where it would otherwise push the settings button out. The scrollbar is hidden because it would
 * take width from a rail of 52px.
 */
const columnSx = {
  flex: 1,
  minHeight: 0,
  width: '100%',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: '2px',
  padding: '2px 0', // for the line that shows where an entry would go
  overflowY: 'auto',
  scrollbarWidth: 'none',
} as const;
