import type { Place } from '../../markdown/paste/place';
import { findLines } from './sourceEdits';

export const STEP = '  ';
const STEP_BACK = /^(?:\t| {1,2})/;

/** Moves the lines of a selection in or out by a step. Answers what takes their place, and where the selection is then. */
export function moveLines(text: string, { start, end }: Place, isOut: boolean) {
  const lines = findLines(text, { start, end });
  const selection = { start, end };
  let lineStart = lines.start;
  const moved = text
    .slice(lines.start, lines.end)
    .split('\n')
    .map((line) => {
      const changed = isOut ? line.replace(STEP_BACK, '') : line && STEP + line;
      const follow = (position: number) =>
        position > lineStart ? Math.max(changed.length - line.length, lineStart - position) : 0;
      selection.start += follow(start);
      selection.end += follow(end);
      lineStart += line.length + 1;
      return changed;
    });
  return { ...lines, text: moved.join('\n'), selection };
}
