import type { PointerEvent } from 'react';

/**
 * For a press on a bar that follows a block: until the pointer leaves, the bar stays where it is in the window. A table that loses
 * a row would else bring another button under the next press.
 */
export function holdStill({ currentTarget: bar }: PointerEvent<HTMLElement>): void {
  if (bar.style.translate) return;
  const { top } = bar.getBoundingClientRect();
  let shift = 0;
  let frame = 0;
  const listening = new AbortController();
  const release = () => {
    cancelAnimationFrame(frame);
    listening.abort();
    bar.style.translate = '';
  };
  const hold = () => {
    shift += top - bar.getBoundingClientRect().top;
    bar.style.translate = `0 ${shift}px`;
    frame = requestAnimationFrame(bar.isConnected ? hold : release);
  };
  const { signal } = listening;
  const leave = ({ target }: Event) => (target instanceof Node && bar.contains(target)) || release();
  // A finger doesn't move to the next table.
  for (const act of ['pointermove', 'pointerdown'] as const) window.addEventListener(act, leave, { signal });
  window.addEventListener('wheel', release, { signal });
  hold();
}
