import Box from '@mui/material/Box';
import { PlayIcon } from '../../icons/actionIcons';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { HourglassIcon, TargetIcon, TimerIcon } from '../../icons/widgetIcons';
import { WaveOrb } from '../../ui/WaveOrb';
import { useCardActions } from '../card/cardContexts';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { BigFigure, FooterBand, smallSx, TextButton } from '../card/pieces';
import type { NoteStats } from '../data/noteSelections';
import { fetchTodayTodos, formatFocusDuration } from '../data/todoFacts';
import type { HomeTodoStats } from '../data/useHomeCardData';

interface StatsCardProps extends OpensTarget {
  readonly stats: HomeTodoStats;
}

/**
 * The orb, the gap and the text need 96 + 18 + 50 = 164px side by side; in a narrower card the
 * text wraps below the orb.
 */
export function TodoRateCard({ stats, onOpen }: StatsCardProps) {
  const onTime = stats.completedWithDueDate > 0 ? `${stats.onTimeRate}%` : '—';
  return (
    <HomeCard icon={TargetIcon} title="待办完成率" onOpen={onOpen}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '6px 18px' }}>
        <WaveOrb size={96} percent={stats.todayCompletionRate} sx={{ flex: 'none' }} />
        <Box sx={{ flex: '1 50px', minWidth: 0 }}>
          <Box sx={smallSx}>今天</Box>
          <BigFigure
            value={
              <>
                {stats.todayCompleted}
                <Box component="span" sx={{ fontSize: '15px', fontWeight: 500, color: 'text.secondary' }}>
                  {` / ${stats.todayWorkload}`}
                </Box>
              </>
            }
          />
          <Box sx={smallSx}>{describeProgress(stats)}</Box>
        </Box>
      </Box>
      <FooterBand rows={{ 按时完成率: onTime, 待完成: stats.pending }} />
    </HomeCard>
  );
}

/**
 * 3 of 5 leaves "还差 2 项". An empty day must be asked about first, since 0 >= 0 would otherwise
 * read as all done.
 */
function describeProgress({ todayCompleted, todayWorkload }: HomeTodoStats): string {
  if (todayWorkload === 0) return '今天还没有待办';
  return todayCompleted >= todayWorkload ? '今天的都完成了' : `还差 ${todayWorkload - todayCompleted} 项`;
}

/**
 * Zero has its own branch, as it needs neither the error colour nor the call to act.
 */
export function OverdueTodosCard({ stats: { overdue }, onOpen }: StatsCardProps) {
  return (
    <HomeCard icon={HourglassIcon} title="逾期待办" onOpen={onOpen}>
      {overdue > 0 ? (
        <BigFigure value={overdue} unit="项需要处理" color="error.main" />
      ) : (
        <BigFigure value={0} unit="没有逾期" />
      )}
    </HomeCard>
  );
}

export function NotesOverviewCard({ noteStats, onOpen }: OpensTarget & { readonly noteStats: NoteStats }) {
  return (
    <HomeCard icon={ZezarNoteIcon} title="笔记概览" onOpen={onOpen}>
      <BigFigure value={noteStats.active} unit="篇笔记" />
      <FooterBand rows={{ 置顶: noteStats.pinned, 回收站: noteStats.deleted }} />
    </HomeCard>
  );
}

export function FocusTimeCard({ stats, onOpen }: StatsCardProps) {
  const { startFocusFromHome } = useCardActions();
  const startFocus = () =>
    fetchTodayTodos().then(
      ({ overdue, today }) => startFocusFromHome(overdue[0] ?? today[0]),
      () => startFocusFromHome(), // The user chooses a todo there.
    );
  const action = (
    <TextButton onClick={startFocus}>
      <PlayIcon />
      开始专注
    </TextButton>
  );
  // The durations are in seconds: 5400 is drawn as "1 小时 30 分".
  return (
    <HomeCard icon={TimerIcon} title="专注时长" action={action} onOpen={onOpen}>
      <BigFigure value={formatFocusDuration(stats.todayFocusTime)} unit="今天" />
      <FooterBand
        rows={{
          本周: formatFocusDuration(stats.weekFocusTime),
          本月: formatFocusDuration(stats.monthFocusTime),
          累计: formatFocusDuration(stats.totalFocusTime),
        }}
      />
    </HomeCard>
  );
}
