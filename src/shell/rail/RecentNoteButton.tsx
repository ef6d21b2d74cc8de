/*
 * Draws one recent note as a square with the first character of its label, plus a pin and a
 * reading bar where they apply. A click shows the note in the list, the middle button removes it
 * from the recent ones, and a right click hands its id and the button element to onMenu. The
 * square comes from railButtonSx, and the later entries in sx override it.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { type MouseEvent, memo, useMemo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { ZezarPinIcon } from '../../icons/appIcons';
import { showNoteInList } from '../../store/showNoteInList';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { accentTextColor } from '../../theme/accentTextColor';
import { clamp } from '../../utils/clamp';
import { railButtonSx } from './NavRailButton';
import { recentNoteInitial, recentNoteLabel } from './recentNotes';

interface RecentNoteButtonProps {
  readonly note: PageNote;
  readonly pinned: boolean;
  /** How far it was read, from 0 to 1. */
  readonly scrollPercent: number;
  readonly active: boolean;
  readonly onMenu: (noteId: PageNote['id'], button: Element) => void;
}

const MIDDLE_BUTTON = 1;
/**
 * The bar needs more than this: 0.01 itself shows none, 0.02 does.
 */
const SHOWN_FROM = 0.01;

export const RecentNoteButton = memo(function RecentNoteButton({
  note,
  pinned,
  scrollPercent,
  active,
  onMenu,
}: RecentNoteButtonProps) {
  const label = useMemo(() => recentNoteLabel(note), [note]);
  // Without the limits a value of 1.2 would give a hint of 120% and a fill wider than its track.
  const progress = clamp(scrollPercent, 0, 1);
  const openMenu = (event: MouseEvent) => {
    event.preventDefault();
    // currentTarget is the whole button, where target might be the pin within it.
    onMenu(note.id, event.currentTarget);
  };
  const closeWithMiddleButton = ({ button }: MouseEvent) => {
    // auxclick can also come from the right button, which opens the menu and must not remove the
    // note.
    if (button === MIDDLE_BUTTON) useRecentNotesStore.getState().remove(note.id);
  };
  const hint = (
    <>
      <div>{label}</div>
      <Box sx={{ opacity: 0.7 }}>{`阅读 ${Math.round(progress * 100)}% · 右键固定/移除`}</Box>
    </>
  );

  return (
    <Tooltip title={hint} placement="right" enterDelay={350} enterNextDelay={150}>
      <ButtonBase
        aria-label={label}
        aria-current={active || undefined}
        onClick={() => showNoteInList(note.id)}
        onAuxClick={closeWithMiddleButton}
        onContextMenu={openMenu}
        sx={[
          (theme) => railButtonSx(theme, active),
          { fontSize: '0.85rem', fontWeight: 600 },
          active && { color: accentTextColor },
        ]}
      >
        {recentNoteInitial(label)}
        {pinned && <ZezarPinIcon sx={pinSx} />}
        {progress > SHOWN_FROM && (
          <Box component="span" sx={trackSx}>
            <span style={{ width: `${progress * 100}%` }} />
          </Box>
        )}
      </ButtonBase>
    </Tooltip>
  );
});

/**
 * The size needs the class in its selector: a plain fontSize would lose to the 20px that
 * railButtonSx sets for icons in the button.
 */
const pinSx = {
  position: 'absolute',
  top: '2px',
  right: '2px',
  color: 'iconAccent',
  '&.MuiSvgIcon-root': { fontSize: '9px' },
} as const;

const trackSx = {
  position: 'absolute',
  left: '6px',
  right: '6px',
  bottom: '3px',
  height: '2px',
  borderRadius: '1px',
  overflow: 'hidden',
  backgroundColor: 'action.hover',
  '& > span': { display: 'block', height: '100%', backgroundColor: 'primary.main' },
} as const;
