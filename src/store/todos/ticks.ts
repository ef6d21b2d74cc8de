import { useMemo, useRef } from 'react';
import { create } from 'zustand';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleTodoComplete } from '../../api/todos';

/** So long nobody has ticked. */
const CALM_MS = 1500;
/** And so long the pointer has rested. It may be on its way to the next row. */
const REST_MS = 700;

type Ticked = ReadonlyMap<number, Partial<TodoRecord>>;

const NONE: Ticked = new Map();

/** What was ticked since the user's last pause, by its id, as it is since then. Nothing is known of one that is under way. */
export const useTicked = create<Ticked>()(() => NONE);

let holds = 0;
let movedAt = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Completes a todo of a list or takes that back. The rows of all lists keep their places until the user pauses. */
export async function tickTodo(id: number): Promise<TodoRecord> {
  const letGo = holdRows();
  remember(id, {});
  try {
    const todo = await toggleTodoComplete(id);
    if (useTicked.getState().has(id)) remember(id, todo);
    return todo;
  } finally {
    letGo();
  }
}

/** Ticked rows keep their places also while something is open beside one. Answers how to end it. */
export function holdRows(): () => void {
  holds += 1;
  return () => {
    holds -= 1;
    goOnTicking();
  };
}

/** Puts the pause off, also for the first of two clicks. */
export function goOnTicking(): void {
  window.addEventListener('pointermove', hearPointer);
  settleAfter(CALM_MS);
}

function settleAfter(milliseconds: number): void {
  clearTimeout(timer);
  timer = setTimeout(() => {
    const rest = movedAt + REST_MS - Date.now();
    if (rest > 0) settleAfter(rest);
    else if (holds === 0) settleRows();
  }, milliseconds);
}

function hearPointer(): void {
  movedAt = Date.now();
}

/** Who has turned to other rows isn't ticking these any more. */
export function settleRows(): void {
  window.removeEventListener('pointermove', hearPointer);
  if (useTicked.getState() !== NONE) useTicked.setState(NONE, true);
}

/**
 * The rows of a list, where ticked ones stay in their places until the user pauses: whoever ticks one todo after the other must
 * not have another one come under the pointer.
 */
export function useStillRows<Row extends TodoRecord>(rows: readonly Row[]): readonly Row[] {
  return useKeptPlaces(rows, (row, present, ticked) => {
    const tick = ticked.get(row.id);
    return present ?? (tick && { ...row, ...tick });
  });
}

/** `keep` answers a row as it is by now, or nothing when it has left. */
export function useKeptPlaces<Row extends { readonly id: unknown }>(
  rows: readonly Row[],
  keep: (row: Row, present: Row | undefined, ticked: Ticked) => Row | undefined,
): readonly Row[] {
  const ticked = useTicked();
  const calm = useRef(rows);
  if (ticked === NONE) calm.current = rows;
  const places = calm.current;
  return useMemo(() => {
    if (places === rows) return rows;
    const latest = new Map(rows.map((row) => [row.id, row]));
    const kept = places.flatMap((row) => {
      const present = latest.get(row.id);
      latest.delete(row.id);
      return keep(row, present, ticked) ?? [];
    });
    return [...kept, ...latest.values()];
  }, [places, rows, ticked]);
}

function remember(id: number, todo: Partial<TodoRecord>): void {
  useTicked.setState(new Map(useTicked.getState()).set(id, todo), true);
}
