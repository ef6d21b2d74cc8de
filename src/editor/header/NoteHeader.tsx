import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import InputBase from '@mui/material/InputBase';
import { useStore } from 'zustand';
import { translate } from '../../i18n/translate';
import { ZezarPinIcon } from '../../icons/appIcons';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import type { NoteEditing } from '../note/NoteEditing';
import { ChevronUpIcon, ExpandIcon } from './headerIcons';
import { SaveStatus } from './SaveStatus';

interface NoteHeaderProps {
  readonly editing: NoteEditing;
  readonly isPinned: boolean;
  readonly isFullScreen: boolean;
  /** Missing where the note has a window of its own already. */
  readonly onOpenWindow?: () => void;
  readonly onTogglePin: () => void;
  /** With Shift the editor fills the screen; otherwise only what stands around the text goes. */
  readonly onFullScreen: (isShiftHeld: boolean) => void;
  readonly onCollapse: () => void;
}

/** The title of a note, whether it is saved, and what can be done with it. */
export function NoteHeader({
  editing,
  isPinned,
  isFullScreen,
  onOpenWindow,
  onTogglePin,
  onFullScreen,
  onCollapse,
}: NoteHeaderProps) {
  const title = useStore(editing.store, (state) => state.title);
  return (
    <Box
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: '4px',
        padding: '8px 12px',
        borderBottom: '1px solid',
        borderColor: 'divider',
      }}
    >
      <SaveStatus editing={editing} />
      <Divider orientation="vertical" flexItem sx={{ marginY: '6px' }} />
      <InputBase
        value={title}
        onChange={(event) => editing.edit({ title: event.target.value })}
        placeholder={translate('common.noteTitlePlaceholder')}
        inputProps={{ 'aria-label': translate('common.noteTitlePlaceholder') }}
        sx={{ flex: 1, minWidth: 120, paddingX: '8px', fontSize: '1.05rem', fontWeight: 600 }}
      />
      {onOpenWindow && (
        <CompactIconButton title={translate('notes.openInNewWindow')} onClick={onOpenWindow}>
          <OpenWindowIcon />
        </CompactIconButton>
      )}
      <CompactIconButton
        title={translate(isPinned ? 'notes.unpinNote' : 'notes.pinNote')}
        aria-pressed={isPinned}
        onClick={onTogglePin}
        sx={isPinned ? { color: 'primary.main' } : undefined}
      >
        <ZezarPinIcon />
      </CompactIconButton>
      <CompactIconButton
        title={`收起工具栏与侧栏（Shift+点击${isFullScreen ? '退出全屏' : '全屏'}）`}
        aria-pressed={isFullScreen}
        onClick={(event) => onFullScreen(event.shiftKey)}
      >
        <ExpandIcon />
      </CompactIconButton>
      <CompactIconButton title={translate('notes.collapseToolbar')} onClick={onCollapse}>
        <ChevronUpIcon />
      </CompactIconButton>
    </Box>
  );
}
