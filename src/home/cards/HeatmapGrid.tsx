import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme, useTheme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { memo } from 'react';
import { ownClick } from '../card/cardContexts';
import { HEATMAP_CELL, type HeatmapDay } from '../data/heatmap';

interface HeatmapGridProps {
  readonly days: readonly HeatmapDay[];
  /** The days of the first week that lie before the first one shown. */
  readonly blanks: number;
  readonly onDayClick: (day: HeatmapDay, cell: Element) => void;
}

/** A column for each week. Kept from the many redraws of the page, for its tooltips are dear. */
export const HeatmapGrid = memo(function HeatmapGrid({ days, blanks, onDayClick }: HeatmapGridProps) {
  const { palette } = useTheme();
  const most = Math.max(1, ...days.map(({ count }) => count));
  const colorOf = (count: number) =>
    count > 0
      ? alpha(palette.primary.main, 0.25 + (0.75 * count) / most)
      : alpha(palette.text.primary, palette.mode === 'dark' ? 0.08 : 0.06);

  return (
    <Box onClick={ownClick()} sx={gridSx}>
      {blanks > 0 && <span style={{ gridRow: `span ${blanks}` }} />}
      {days.map((day) => (
        <Tooltip key={day.date} placement="top" title={`${day.date} · ${day.count} 次编辑`}>
          <button
            type="button"
            aria-label={`${day.date}，${day.count} 次编辑`}
            onClick={(event) => onDayClick(day, event.currentTarget)}
            style={{ backgroundColor: colorOf(day.count) }}
          />
        </Tooltip>
      ))}
    </Box>
  );
});

function gridSx({ palette }: Theme): CSSObject {
  const size = `${HEATMAP_CELL.size}px`;
  return {
    display: 'grid',
    gridAutoFlow: 'column',
    gridTemplateRows: `repeat(7, ${size})`,
    gridAutoColumns: `minmax(0, ${size})`, // The narrowest cards have no room for eight whole weeks.
    gap: `${HEATMAP_CELL.gap}px`,
    justifyContent: 'space-between',
    cursor: 'default',
    '& > button': {
      padding: 0,
      border: 'none',
      borderRadius: '4px',
      cursor: 'pointer',
      forcedColorAdjust: 'none',
    },
    '& > button:last-of-type': { outline: `1.5px solid ${alpha(palette.text.primary, 0.45)}` },
  };
}
