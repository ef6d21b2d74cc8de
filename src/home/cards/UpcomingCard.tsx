import Box from '@mui/material/Box';
import { addDays } from 'date-fns';
import { useState } from 'react';
import { localDay } from '../../../common/dueDay';
import { fetchTodosByDueDate } from '../../api/todos';
import { ZezarCalendarIcon } from '../../icons/appIcons';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { EmptyText, oneLineSx, smallSx } from '../card/pieces';
import { monthAndDay, weekdayName } from '../data/dayLabels';
import { groupUpcoming, type UpcomingDay } from '../data/todoFacts';

const MAX_DAYS = 4;
const MAX_TODOS = 3;

export function UpcomingCard({ onOpen, refreshKey }: OpensTarget & { readonly refreshKey: number }) {
  const days = useUpcomingDays(refreshKey);
  const count = days?.reduce((sum, { todos }) => sum + todos.length, 0);
  return (
    <HomeCard icon={ZezarCalendarIcon} title="未来 7 天" meta={count} onOpen={onOpen}>
      {count === 0 && <EmptyText>接下来一周没有安排</EmptyText>}
      <Box sx={{ display: 'flex', flexDirection: 'column', gap: '10px' }}>
        {days?.slice(0, MAX_DAYS).map((day) => (
          <DayRow key={day.day} {...day} />
        ))}
      </Box>
    </HomeCard>
  );
}

function DayRow({ day, todos }: UpcomingDay) {
  // addDays moves by calendar day and not by 24 hours, so this also holds when the clocks change.
  const isTomorrow = day === localDay(addDays(new Date(), 1));
  return (
    <Box sx={{ display: 'flex', alignItems: 'baseline', gap: '8px', lineHeight: '22px' }}>
      <Box sx={{ flex: 'none', width: '44px' }}>
        <Box sx={{ fontSize: '13px', fontWeight: 600 }}>{isTomorrow ? '明天' : weekdayName(day)}</Box>
        <Box sx={{ ...smallSx, fontSize: '11px', lineHeight: '14px' }}>{monthAndDay(day)}</Box>
      </Box>
      <Box sx={{ minWidth: 0 }}>
        {todos.slice(0, MAX_TODOS).map(({ id, content }) => (
          <Box key={id} sx={oneLineSx}>
            {content}
          </Box>
        ))}
        {todos.length > MAX_TODOS && <Box sx={smallSx}>还有 {todos.length - MAX_TODOS} 项</Box>}
      </Box>
    </Box>
  );
}

/**
 * One instance for the module, or the early question and the hook would not meet. new Date() is
 * evaluated after the await, so the week is counted from the moment the answer came.
 */
const early = new EarlyAnswer<void, readonly UpcomingDay[]>(async () =>
  groupUpcoming(await fetchTodosByDueDate(), new Date()),
);

/** Before the card is drawn. */
export const askForUpcomingDays = () => early.ask();

function useUpcomingDays(refreshKey: number): readonly UpcomingDay[] | undefined {
  // Looked up once at mounting; later redraws keep the same early days.
  const [earlyDays] = useState(() => early.find());
  const days = useAnswer(() => early.request(), {
    failure: '[首页] 加载未来安排失败',
    fallback: [],
    occasion: refreshKey,
  });
  // An empty list is not nullish, so an answer without days does replace the early ones.
  return days ?? earlyDays;
}
