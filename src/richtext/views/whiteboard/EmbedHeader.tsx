/*
 * Draws the bar above an embedded board, with its drag handle, its title and the buttons that edit
 * and expand it. It keeps no state: the buttons call functions of the embed object it is given,
 * and the labels follow on the next render. The context menu can be opened from the bar even when
 * there is no note.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { MouseEventHandler } from 'react';
import { ZezarWhiteboardIcon } from '../../../icons/appIcons';
import { GripIcon } from '../../../icons/commandIcons';
import { ExpandIcon } from '../../../icons/headerIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { embedBarSx } from '../embedSx';
import type { EmbedState } from './useEmbedState';

interface EmbedHeaderProps {
  readonly embed: EmbedState;
  readonly onMenu: MouseEventHandler;
}

export function EmbedHeader({ embed, onMenu }: EmbedHeaderProps) {
  // Editing needs both a note and an editable text. Expanding needs the note alone, so a reader
  // can enlarge the board too.
  const { note, isEditable, isEditing, isExpanded } = embed;
  // An empty title gets the fallback label as well, which ?? would let through as a blank.
  const title = note?.title || '关联画布';
  return (
    <Box onContextMenu={onMenu} sx={embedBarSx}>
      {isEditable && (
        <Tooltip title="拖动调整位置">
          <Box data-drag-handle="" sx={{ display: 'flex', cursor: 'grab', color: 'text.disabled' }}>
            <GripIcon sx={{ fontSize: 18 }} />
          </Box>
        </Tooltip>
      )}
      <ZezarWhiteboardIcon color="primary" sx={{ fontSize: 18 }} />
      <Typography component="span" noWrap title={title} sx={{ flex: 1, fontSize: '13px', fontWeight: 600 }}>
        {title}
      </Typography>
      <Button size="small" disabled={!note || !isEditable} onClick={isEditing ? embed.finish : embed.edit}>
        {isEditing ? '完成' : '编辑'}
      </Button>
      <CompactIconButton
        title={isExpanded ? '收起画布' : '展开画布'}
        disabled={!note}
        onClick={embed.toggleExpanded}
      >
        <ExpandIcon />
      </CompactIconButton>
    </Box>
  );
}
