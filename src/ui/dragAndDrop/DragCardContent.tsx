import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { ZezarNoteIcon, ZezarTodoIcon } from '../../icons/appIcons';
import { CardsIcon, TimerIcon } from '../../icons/widgetIcons';
import { accentTextColor } from '../../theme/accentTextColor';
import { PRIORITY_LABELS } from './dragLabels';
import type { DraggedItem, DragItemType, DropTarget } from './dragReports';
import { dragCardSubtitle, dragCardTitle, dragDropHint, isNote, isTodoList } from './dragTexts';

interface DragCardContentProps {
  readonly item: DraggedItem;
  readonly itemType: DragItemType;
  /**
   * Already false over a calendar day, even close to the edge, because the overlay lets the day go
   * first. The edge symbol and the hint thus agree with the glow.
   */
  readonly isNearBoundary: boolean;
  readonly hoverTarget: DropTarget | null;
  /** A release here does something. */
  readonly isHighlighted: boolean;
}

/** What is dragged, and what a release would do with it. */
export function DragCardContent({
  item,
  itemType,
  isNearBoundary,
  hoverTarget,
  isHighlighted,
}: DragCardContentProps) {
  // Shown only near the edge, in place of nothing, so the title gives up some width there.
  const EdgeIcon = itemType === 'todo' ? TimerIcon : CardsIcon;
  // The middle column has `minWidth: 0` because a flex item otherwise won't shrink below its
  // content, and a long title would push the edge symbol out instead of ending in an ellipsis.
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px' }}>
        <ItemMark item={item} />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Title item={item} />
          <Subtitle item={item} />
        </Box>
        {isNearBoundary && (
          <Tile size={26}>
            <EdgeIcon sx={{ fontSize: 16 }} />
          </Tile>
        )}
      </Box>
      <Typography
        sx={{
          marginTop: '8px',
          paddingTop: '6px',
          borderTop: '1px solid',
          borderColor: 'divider',
          fontSize: '0.75rem',
          fontWeight: isHighlighted ? 600 : 400,
          color: isHighlighted ? accentTextColor : 'text.secondary',
        }}
      >
        {dragDropHint(itemType, isNearBoundary, hoverTarget)}
      </Typography>
    </>
  );
}

function ItemMark({ item }: { readonly item: DraggedItem }) {
  if (isTodoList(item)) {
    return (
      <Tile size={28}>
        <ZezarTodoIcon sx={{ fontSize: 17 }} />
      </Tile>
    );
  }
  if (isNote(item)) return null;
  return (
    <Box
      sx={{
        width: 16,
        height: 16,
        flexShrink: 0,
        borderRadius: '50%',
        border: '1.5px solid',
        borderColor: 'text.secondary',
      }}
    />
  );
}

function Title({ item }: { readonly item: DraggedItem }) {
  // The type is asked first because only a note is known to have a `note_type`.
  const isWhiteboard = isNote(item) && item.note_type === 'whiteboard';
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '5px' }}>
      {isWhiteboard && <ZezarNoteIcon sx={{ fontSize: 15, color: 'text.secondary' }} />}
      <Typography noWrap sx={{ fontSize: '0.875rem', fontWeight: isNote(item) ? 500 : 400 }}>
        {dragCardTitle(item)}
      </Typography>
    </Box>
  );
}

/**
 * A second line with the priority, the subtitle, or both. A priority without a label of its own
 * still gets a chip, with the general word on it.
 */
function Subtitle({ item }: { readonly item: DraggedItem }) {
  const subtitle = dragCardSubtitle(item);
  const priority = isNote(item) || isTodoList(item) ? undefined : item.priority;
  // With neither to show, the line is left out, so its margin doesn't make the card taller.
  if (!subtitle && !priority) return null;
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '6px', marginTop: '2px' }}>
      {priority && (
        <Chip
          size="small"
          label={PRIORITY_LABELS[priority] ?? '优先级'}
          sx={{ height: 18, fontSize: '0.6875rem', '& .MuiChip-label': { paddingInline: '6px' } }}
        />
      )}
      <Typography noWrap sx={{ fontSize: '0.75rem', color: 'text.secondary' }}>
        {subtitle}
      </Typography>
    </Box>
  );
}

/**
 * `size` is a number and so means px here; the tile keeps it in a narrow row because it may not
 * shrink.
 */
function Tile({ size, children }: { readonly size: number; readonly children: ReactNode }) {
  return (
    <Box
      sx={(theme) => ({
        display: 'grid',
        placeItems: 'center',
        width: size,
        height: size,
        flexShrink: 0,
        borderRadius: '7px',
        color: 'iconAccent',
        backgroundColor: alpha(theme.palette.primary.main, 0.12),
      })}
    >
      {children}
    </Box>
  );
}
