/*
 * Draws the edit heatmap on a home card and, after a click on a day, a popover with that day's
 * notes. The measured width of the grid's wrapper decides how many weeks are shown, and the total
 * in the card's meta covers just those. A click stores the day with its cell; that state mounts
 * the popover, and closing it clears the state.
 */
import Box from '@mui/material/Box';
import { format, parseISO } from 'date-fns';
import { useCallback, useMemo, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { HabitIcon } from '../../icons/widgetIcons';
import { InfoPopover } from '../../ui/InfoPopover';
import { keepEvents } from '../../utils/dom/keepEvents';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { HomeNoteRows } from '../card/HomeNoteRow';
import { smallSx } from '../card/pieces';
import { monthAndDay, weekdayName } from '../data/dayLabels';
import { fitHeatmap, type HeatmapDay, notesOfDay } from '../data/heatmap';
import { useElementSize } from '../useElementSize';
import { HeatmapGrid } from './HeatmapGrid';

interface NoteHeatmapCardProps extends OpensTarget {
  readonly days: readonly HeatmapDay[];
  readonly notes: readonly PageNote[];
}

/**
 * The clicked cell is kept beside its day because the popover is anchored to that element.
 */
interface OpenDay {
  readonly day: HeatmapDay;
  readonly cell: Element;
}

export function NoteHeatmapCard({ days, notes, onOpen }: NoteHeatmapCardProps) {
  // Until a size is measured the width counts as 0, for which fitHeatmap still answers a usable
  // number of columns.
  const [place, width = 0] = useElementSize('inlineSize');
  const [openDay, setOpenDay] = useState<OpenDay>();
  const { shown, blanks, columns } = useMemo(() => fitHeatmap(days, width), [days, width]);
  // Sums the shown days and not all of days, so that the figure agrees with the number of weeks
  // beside it.
  const edits = shown.reduce((sum, { count }) => sum + count, 0);
  // Needs a stable identity, or the memo of HeatmapGrid would fail and opening the popover would
  // redraw all cells.
  const showDay = useCallback((day: HeatmapDay, cell: Element) => setOpenDay({ day, cell }), []);

  return (
    <HomeCard icon={HabitIcon} title="笔记热力图" meta={`近 ${columns} 周 ${edits} 次编辑`} onOpen={onOpen}>
      <div ref={place}>
        <HeatmapGrid days={shown} blanks={blanks} onDayClick={showDay} />
      </div>
      <Box sx={{ ...smallSx, display: 'flex', justifyContent: 'space-between', marginTop: '6px' }}>
        <span>{shown[0] && monthAndDay(shown[0].date)}</span>
        <span>今天</span>
      </Box>
      {openDay && <DayPopover {...openDay} notes={notes} onClose={() => setOpenDay(undefined)} />}
    </HomeCard>
  );
}

type DayPopoverProps = OpenDay & Pick<NoteHeatmapCardProps, 'notes'> & { readonly onClose: () => void };

/**
 * Mounted only while a day is open, hence the constant open. The count comes from the heatmap data
 * but the rows from the present notes, so a day with 3 edits can have an empty list; the empty
 * text explains this.
 */
function DayPopover({ day: { date, count }, cell, notes, onClose }: DayPopoverProps) {
  return (
    <InfoPopover
      {...keepEvents}
      open
      anchorEl={cell}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
      transformOrigin={{ vertical: -6, horizontal: 'center' }}
      slotProps={{ paper: { sx: popoverSx } }}
    >
      <Box sx={{ marginBottom: '4px', fontSize: '13px', fontWeight: 700 }}>
        {`${format(parseISO(date), 'M 月 d 日')} ${weekdayName(date)} · ${count} 次编辑`}
      </Box>
      <HomeNoteRows notes={notesOfDay(notes, date)} emptyText="这天编辑过的笔记已删除，或之后又被修改过" />
    </InfoPopover>
  );
}

const popoverSx = { width: '280px', maxHeight: 'min(360px, 100% - 32px)', padding: '12px 16px' } as const;
