/*
 * Draws the bar at the top of the panel: its title, the note it is about, and buttons for earlier
 * conversations, a new one and closing. The bar is also the handle by which the panel is dragged.
 * Its only state is the button the history popover hangs on; all else comes from the panel, to
 * which clicks are reported.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { type MouseEvent, useState } from 'react';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { GripIcon } from '../../icons/commandIcons';
import { CloseIcon, PlusIcon } from '../../icons/controlIcons';
import { HistoryIcon } from '../../icons/HistoryIcon';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { HistoryPopover } from './HistoryPopover';
import { type Subject, shortTitle } from './useSubject';

interface PanelHeaderProps {
  readonly subject: Subject;
  readonly portalContainer?: Element | null;
  /**
   * Changes only the cursor here. The movement itself is followed elsewhere, from `onDragStart`
   * on.
   */
  readonly dragging: boolean;
  readonly onDragStart: (event: MouseEvent) => void;
  /** Missing while the conversation is still empty. */
  readonly onNewChat?: () => void;
  readonly onClose: () => void;
}

export function PanelHeader({
  subject,
  portalContainer,
  dragging,
  onDragStart,
  onNewChat,
  onClose,
}: PanelHeaderProps) {
  // Holds the clicked button as the popover's anchor, and null while it is closed. The popover
  // stands beside the bar, not in it: React passes events from a portal up through its parents, so
  // a press in the list would otherwise start a drag.
  const [historyAnchor, setHistoryAnchor] = useState<HTMLElement | null>(null);
  const { note, scope } = subject;
  return (
    <>
      <Box onMouseDown={onDragStart} sx={[headerSx, { cursor: dragging ? 'grabbing' : 'grab' }]}>
        <GripIcon sx={{ fontSize: '16px', color: 'text.disabled' }} />
        <Typography sx={titleSx}>{scope === 'planning' ? 'AI 任务规划' : '问 AI'}</Typography>
        <Box sx={{ flex: 1, display: 'flex', minWidth: 0 }}>
          {note && <Chip size="small" icon={<ZezarNoteIcon />} label={shortTitle(note, 18)} sx={noteSx} />}
        </Box>
        <CompactIconButton title="历史对话" onClick={(event) => setHistoryAnchor(event.currentTarget)}>
          <HistoryIcon />
        </CompactIconButton>
        <CompactIconButton title="新建对话" disabled={!onNewChat} onClick={onNewChat}>
          <PlusIcon />
        </CompactIconButton>
        <CompactIconButton title="关闭" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <HistoryPopover
        anchor={historyAnchor}
        container={portalContainer}
        subject={subject}
        onClose={() => setHistoryAnchor(null)}
        onClosePanel={onClose}
      />
    </>
  );
}

/**
 * Without `userSelect: 'none'` a drag would mark the title as selected text.
 */
const headerSx = {
  flex: 'none',
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  padding: '8px 8px 8px 10px',
  borderBottom: '1px solid',
  borderColor: 'divider',
  userSelect: 'none',
  '& > span': { display: 'flex' },
} as const;

/**
 * The title keeps its width. In a narrow panel the note's chip shrinks instead, as the box around
 * it may go down to no width at all.
 */
const titleSx = { flex: 'none', marginRight: '4px', fontSize: '13.5px', fontWeight: 600 } as const;

/**
 * The chip takes the cursor of the bar, so it shows the same grabbing hand as the rest of the
 * handle.
 */
const noteSx = {
  height: '22px',
  fontSize: '12px',
  color: 'text.secondary',
  cursor: 'inherit',
  '& .MuiChip-icon': { fontSize: '14px', color: 'inherit' },
} as const;
