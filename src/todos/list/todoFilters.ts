import { addDays, startOfDay } from 'date-fns';
import { isPastDue } from '../../../common/dueDay';
import { parseTags } from '../../../common/parseTags';
import type { FilterOption } from '../../ui/filters/FilterOptionChip';
import { readDate } from '../shared/shiftTodoDueDate';
import type { TodoRow } from './todoRows';

type Group = 'tags' | 'priorities' | 'statuses' | 'dues';

/** The keys that are chosen in each group. */
export type TodoFilters = Readonly<Record<Group, readonly string[]>>;

export const NO_FILTERS: TodoFilters = { tags: [], priorities: [], statuses: [], dues: [] };

/**
 * The keys have to match those that filterRows and makeDueKeys produce; an option with another key
 * would match no row.
 */
export const OPTION_GROUPS: readonly { name: Group; title: string; options: readonly FilterOption[] }[] = [
  {
    name: 'statuses',
    title: '完成状态',
    options: [
      { key: 'completed', label: '已完成' },
      { key: 'pending', label: '未完成' },
    ],
  },
  {
    name: 'dues',
    title: '截止日',
    options: [
      { key: 'overdue', label: '已逾期' },
      { key: 'today', label: '今天' },
      { key: '7d', label: '7 天内' },
      { key: 'none', label: '无截止日' },
    ],
  },
];

export function countFilters(filters: TodoFilters): number {
  return Object.values(filters).flat().length;
}

/** A row passes when it meets one choice of every group in which something is chosen. */
export function filterRows(rows: readonly TodoRow[], filters: TodoFilters, now: Date): readonly TodoRow[] {
  // Hands back the same array, not a copy, when nothing is chosen.
  if (countFilters(filters) === 0) return rows;
  const { tags, priorities, statuses, dues } = filters;
  const dueKeysOf = makeDueKeys(now);
  // The row's keys come from a function, so tags are parsed and dates read only for groups with a
  // choice.
  const meets = (chosen: readonly string[], keysOfRow: () => readonly string[]) =>
    chosen.length === 0 || keysOfRow().some((key) => chosen.includes(key));
  return rows.filter(
    (row) =>
      meets(priorities, () => [row.priority]) &&
      meets(tags, () => parseTags(row.tags)) &&
      meets(statuses, () => [row.completed ? 'completed' : 'pending']) &&
      meets(dues, () => dueKeysOf(row)),
  );
}

function makeDueKeys(now: Date): (row: TodoRow) => readonly string[] {
  const today = startOfDay(now);
  const tomorrow = addDays(today, 1);
  const inAWeek = addDays(today, 7);
  return (row) => {
    const due = readDate(row.due_date);
    if (!due) return ['none'];
    const overdue = !row.completed && isPastDue(row.due_date, now) ? ['overdue'] : [];
    if (due < today) return overdue;
    if (due < tomorrow) return [...overdue, 'today', '7d'];
    // The limit is exclusive: from March 8, the 14th is the last day within "7d".
    return due < inAWeek ? ['7d'] : [];
  };
}
