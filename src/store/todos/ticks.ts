import { useMemo, useRef } from 'react';
import { create } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleTodoComplete } from '../../api/todos';

/** So long nobody has ticked. */
const CALM_MS = 1500;

const NONE: ReadonlyMap<number, Partial<TodoRecord>> = new Map();

/** What was ticked since the user's last pause, by its id, as it is since then. Nothing is known of one that is under way. */
export const useTicked = create<ReadonlyMap<number, Partial<TodoRecord>>>()(() => NONE);

let underWay = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Completes a todo of a list or takes that back. The rows of all lists keep their places until the user pauses. */
export async function tickTodo(id: number): Promise<TodoRecord> {
  underWay += 1;
  remember(id, {});
  try {
    const todo = await toggleTodoComplete(id);
    if (useTicked.getState().has(id)) remember(id, todo);
    return todo;
  } finally {
    underWay -= 1;
    goOnTicking();
  }
}

/** Puts the pause off, also for the first of two clicks. */
export function goOnTicking(): void {
  clearTimeout(timer);
  timer = setTimeout(() => underWay === 0 && settleRows(), CALM_MS);
}

/** Who has turned to other rows isn't ticking these any more. */
export function settleRows(): void {
  if (useTicked.getState() !== NONE) useTicked.setState(NONE, true);
}

/**
 * The rows of a list, where ticked ones stay in their places until the user pauses: whoever ticks one todo after the other must
 * not have another one come under the pointer.
 */
export function useStillRows<Row extends TodoRecord>(rows: readonly Row[]): readonly Row[] {
  const ticked = useTicked();
  const calm = useRef(rows);
  if (ticked === NONE) calm.current = rows;
  const places = calm.current;
  return useMemo(() => keepPlaces(places, rows, ticked), [places, rows, ticked]);
}

function remember(id: number, todo: Partial<TodoRecord>): void {
  useTicked.setState(new Map(useTicked.getState()).set(id, todo), true);
}

function keepPlaces<Row extends TodoRecord>(
  places: readonly Row[],
  rows: readonly Row[],
  ticked: ReadonlyMap<number, Partial<TodoRecord>>,
): readonly Row[] {
  if (places === rows) return rows;
  const latest = new Map(rows.map((row) => [row.id, row]));
  const kept = places.flatMap((row) => {
    const known = latest.get(row.id);
    const tick = ticked.get(row.id);
    latest.delete(row.id);
    return known ?? (tick ? { ...row, ...tick } : []);
  });
  return [...kept, ...latest.values()];
}
