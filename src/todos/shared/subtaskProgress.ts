/*
 * Counts the finished subtasks, and animates a percentage towards each new value, one animation
 * frame at a time.
 */
import { useEffect, useRef, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';

/** How long rings, bars and figures take to reach a new percentage. */
export const PROGRESS_MOVE_MS = 320;

export function subtaskProgress(subtasks: readonly Pick<TodoRecord, 'is_completed'>[]) {
  const total = subtasks.length;
  const done = subtasks.filter((subtask) => subtask.is_completed).length;
  // Without subtasks the percentage is 0, as 0 / 0 would give NaN. Two of three give 67.
  return { done, total, percent: total === 0 ? 0 : Math.round((done / total) * 100) };
}

/** A figure that runs to each new percentage. */
export function useAnimatedPercent(percent: number, duration = PROGRESS_MOVE_MS): number {
  const [shown, setShown] = useState(percent);
  const previous = useRef(percent);

  useEffect(() => {
    const from = previous.current;
    previous.current = percent;
    // This also covers the first render, where both are equal, so the figure doesn't run up from 0
    // on mount.
    if (from === percent || prefersReducedMotion()) return setShown(percent);
    const start = performance.now();
    let frame = requestAnimationFrame(function step() {
      const progress = Math.min(1, (performance.now() - start) / duration);
      // Fast at first, then slowing: from 0 to 100, half the time gives 1 - 0.5 ** 3 = 0.875,
      // shown as 88.
      setShown(Math.round(from + (percent - from) * (1 - (1 - progress) ** 3)));
      if (progress < 1) frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [percent, duration]);

  return shown;
}
