/*
 * Draws a calendar of small squares, one column per week and one square per day, shaded by how
 * much was remembered. The days and their levels come from activityWeeks; this code turns them
 * into cells and styles. While loading, the cells pulse in a diagonal wave instead of showing
 * levels. The styles are tied to the cells by data attributes, so the attribute names have to
 * match on both sides.
 */
import Box from '@mui/material/Box';
import { alpha, type CSSObject, keyframes, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { memo } from 'react';
import type { MemoryStats } from '../../../common/types/ai/memory';
import { stillForm } from '../../ui/styles/stillForm';
import { type ActivityDay, activityWeeks } from './activityWeeks';

/**
 * Opacity of the primary colour for levels 1 to 4, in that order. Any other level, such as 0, has
 * no rule and keeps the neutral background.
 */
const LEVEL_SHADES = [0.28, 0.5, 0.74, 1];
/**
 * Delay per step to the right or down. The cell in column 3, row 2 starts after (3 + 2) * 55 = 275
 * ms, so cells on one diagonal pulse together.
 */
const WAVE_STEP_MS = 55;

interface MemoryActivityGridProps {
  readonly activity?: MemoryStats['activity'];
  readonly loading: boolean;
}

/** On which days memories were made. Where room is short, the oldest weeks are cut off. */
export const MemoryActivityGrid = memo(function MemoryActivityGrid(props: MemoryActivityGridProps) {
  // Without figures the empty list still yields a full grid, which the loading wave needs.
  const { activity = [], loading } = props;
  return (
    <Box sx={gridSx}>
      {activityWeeks(activity, new Date()).map((week, column) => (
        <div key={week[0]?.day}>
          {week.map((cell, row) => (
            <Cell
              key={cell.day}
              cell={cell}
              waveDelay={loading ? (column + row) * WAVE_STEP_MS : undefined}
            />
          ))}
        </div>
      ))}
    </Box>
  );
});

function Cell({ cell, waveDelay }: { readonly cell: ActivityDay; readonly waveDelay?: number }) {
  // Hidden but still rendered, so the day keeps its place and the column its height.
  if (cell.isFuture) return <span style={{ visibility: 'hidden' }} />;
  // Compared with undefined, because the top left cell has a delay of 0 and a truthiness test
  // would leave it out of the wave.
  if (waveDelay !== undefined) return <span data-waiting style={{ animationDelay: `${waveDelay}ms` }} />;
  return (
    <Tooltip placement="top" title={cell.title}>
      <span role="img" data-level={cell.level} />
    </Tooltip>
  );
}

const wave = keyframes({ '0%, 100%': { opacity: 0.08 }, '50%': { opacity: 0.6 } });

function gridSx({ palette }: Theme): CSSObject {
  // Builds one rule per shade: index 1 becomes the selector for level 2 with opacity 0.5.
  const levels = LEVEL_SHADES.map((shade, index) => [
    `& span[data-level="${index + 1}"]`,
    { backgroundColor: alpha(palette.primary.main, shade) },
  ]);
  // Aligned to the end with the overflow hidden, so a narrow card loses columns on the left. The
  // fill mode 'backwards' gives a waiting cell the wave's faint first frame during its delay;
  // otherwise it would stand in full colour until its turn.
  return {
    flex: 1,
    display: 'flex',
    justifyContent: 'flex-end',
    gap: '3px',
    minWidth: 0,
    overflow: 'hidden',
    '& > div': { flex: 'none', display: 'grid', gap: '3px' },
    '& span': {
      width: '10px',
      height: '10px',
      borderRadius: '3px',
      backgroundColor: palette.action.selected,
      forcedColorAdjust: 'none',
    },
    ...Object.fromEntries(levels),
    '& span[data-waiting]': {
      backgroundColor: palette.primary.main,
      animation: `${wave} 2.2s ease-in-out infinite backwards`,
      ...stillForm({ opacity: 0.12 }),
    },
  };
}
