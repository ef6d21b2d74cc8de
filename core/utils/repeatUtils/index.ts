import { gcCompletions, isCompletedForToday, mergeCompletions, parseCompletions } from './completions';
import { adjustOverdueDueDate, todayKey, toLocalNaive } from './localDueDate';
import {
  calculateCustomRepeat,
  calculateNextDueDate,
  calculateNextWeeklyDate,
  isOnChosenWeekday,
} from './nextDueDate';

/**
 * The schedule of repeating todos. Such a todo is one row: it remembers the days on which it was done, and its due date
 * moves on. Everything goes by the user's own calendar and clock.
 */
export const RepeatUtils = {
  calculateNextDueDate,
  calculateNextWeeklyDate,
  calculateCustomRepeat,
  isOnChosenWeekday,
  toLocalNaive,
  adjustOverdueDueDate,
  todayKey,
  parseCompletions,
  isCompletedForToday,
  gcCompletions,
  mergeCompletions,
};
