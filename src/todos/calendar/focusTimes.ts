import type { TodoRecord } from '../../../common/types/todos/todo';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';

export interface DayFocus {
  readonly focusTimeSeconds: number;
  readonly todosTotal: number;
  readonly todosCompleted: number;
}

/**
 * A focus time that is missing or not a number counts as 0, so one bad record can't turn the sum
 * into NaN.
 */
export function sumUpFocus(todos: readonly TodoRecord[], day: Date): DayFocus {
  return {
    focusTimeSeconds: todos.reduce((sum, todo) => sum + (Number(todo.focus_time_seconds) || 0), 0),
    todosTotal: todos.length,
    todosCompleted: todos.filter((todo) => isTodoDoneOnDay(todo, day)).length,
  };
}

export function hasFocusData({ focusTimeSeconds, todosTotal }: DayFocus): boolean {
  return focusTimeSeconds > 0 || todosTotal > 0;
}

/**
 * Rounds to whole minutes before choosing the unit, so 3570 seconds become 60 minutes and show as
 * 1 hour, never as 60 minutes. Hours keep one decimal: 5400 seconds are 90 minutes, 90 / 6 = 15,
 * and 15 / 10 = 1.5.
 */
export function formatFocusShort(seconds: number): { readonly value: number; readonly unit: string } {
  const minutes = Math.round(seconds / 60);
  return minutes < 60
    ? { value: minutes, unit: '分' }
    : { value: Math.round(minutes / 6) / 10, unit: '小时' };
}

/**
 * Rounds down, unlike the short form: 3570 seconds are 59 minutes. Negative or NaN input gives 0
 * minutes.
 */
export function formatFocusLong(seconds: number): string {
  const allMinutes = Math.max(0, Math.floor(seconds / 60) || 0);
  const hours = Math.floor(allMinutes / 60);
  const minutes = allMinutes % 60;
  if (hours === 0) return `${minutes}分钟`;
  return minutes > 0 ? `${hours}小时${minutes}分钟` : `${hours}小时`;
}
