import type { Place } from '../../markdown/paste/place';

export const STEP = '  ';
const STEP_BACK = /^(?:\t| {1,2})/;

/** Moves the lines of a selection in or out by a step. Answers what takes their place, and where the selection is then. */
export function moveLines(text: string, { start, end }: Place, isOut: boolean) {
  // Asked to look before the text, `lastIndexOf` looks at its first character.
  const from = start === 0 ? 0 : text.lastIndexOf('\n', start - 1) + 1;
  // A line at whose very start the selection ends is not meant.
  const lineEnd = text.indexOf('\n', end > start ? end - 1 : end);
  const to = lineEnd === -1 ? text.length : lineEnd;

  const selection = { start, end };
  let lineStart = from;
  const moved = text
    .slice(from, to)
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
  return { start: from, end: to, text: moved.join('\n'), selection };
}
