/*
 * Holds the calendar's three groups of tools: actions, the choice of what the calendar lists, and
 * the month with its arrows. None keeps state. They read date, mode and switch from the toolbar's
 * props and report changes through its callbacks, so the owner decides what is shown next. The
 * shown month and the selected day are separate values, and only the button for today sets both.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { localDay } from '../../../common/dueDay';
import { useI18n } from '../../i18n/translate';
import { ChevronLeftIcon, ChevronRightIcon } from '../../icons/controlIcons';
import { TOOLBAR_TEXT } from '../../theme/panes';
import { SegmentedControl } from '../../ui/SegmentedControl';
import type { AppToolbarProps } from './appToolbarProps';
import { CreateButton } from './CreateButton';
import { ShowCompletedToggle } from './ShowCompletedToggle';

export function CalendarActions({
  onCreateTodo,
  selectedDate,
  calendarShowCompleted,
  onCalendarShowCompletedChange,
}: AppToolbarProps) {
  const { t } = useI18n();
  // Without a chosen day the lists beside the month show today's.
  const createTodo = () => onCreateTodo({ due_date: localDay(selectedDate ?? new Date()) });
  return (
    <>
      <CreateButton label={t('common.new')} onClick={createTodo} />
      <ShowCompletedToggle isShown={calendarShowCompleted} onChange={onCalendarShowCompletedChange} />
    </>
  );
}

/**
 * The values are what the owner gets back and must stay as they are; just the labels are
 * translated.
 */
export function CalendarModes({ calendarViewMode, onCalendarViewModeChange }: AppToolbarProps) {
  const { t } = useI18n();
  return (
    <SegmentedControl
      ariaLabel="日历视图"
      value={calendarViewMode}
      onChange={onCalendarViewModeChange}
      options={[
        { value: 'todos', label: t('sidebar.calendarViewMode.todos') },
        { value: 'notes', label: t('sidebar.calendarViewMode.notes') },
        { value: 'focus', label: t('sidebar.calendarViewMode.focus') },
      ]}
    />
  );
}

/**
 * Turning relies on Date to carry over the year: back from January 2025 asks for month -1, which
 * is 1 December 2024. The selected day stays as it was.
 */
export function CalendarMonth({
  calendarCurrentDate: month,
  onCalendarDateChange,
  onSelectedDateChange,
}: AppToolbarProps) {
  const { t } = useI18n();
  // From the first of the month: a month after the 31st of January there is no such day.
  const turn = (months: number) =>
    onCalendarDateChange(new Date(month.getFullYear(), month.getMonth() + months, 1));
  // Passes on the present moment, not the first of the month. That does no harm to later turns,
  // which take only year and month from it.
  const showToday = () => {
    const now = new Date();
    onCalendarDateChange(now);
    onSelectedDateChange(now);
  };
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '2px' }}>
      <Tooltip title={t('common.previous')}>
        <IconButton onClick={() => turn(-1)}>
          <ChevronLeftIcon fontSize="small" />
        </IconButton>
      </Tooltip>
      <Box component="span" className={TOOLBAR_TEXT} sx={monthSx}>
        {`${month.getFullYear()}年${month.getMonth() + 1}月`}
      </Box>
      <Tooltip title={t('common.next')}>
        <IconButton onClick={() => turn(1)}>
          <ChevronRightIcon fontSize="small" />
        </IconButton>
      </Tooltip>
      <Button onClick={showToday}>{t('common.today')}</Button>
    </Box>
  );
}

/**
 * The minimum width and the digits of equal width keep the arrow behind the text from jumping
 * about while months are turned.
 */
const monthSx = {
  minWidth: '84px',
  textAlign: 'center',
  fontSize: '0.875rem',
  fontWeight: 600,
  fontVariantNumeric: 'tabular-nums',
  whiteSpace: 'nowrap',
} as const;
