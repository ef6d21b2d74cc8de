import { measureTextWidth } from './measureText';

const NO_BREAK_BEFORE_CHARS = new Set('，。、；：！？）】》」』”’…—,.;:!?)]}%');
const NO_BREAK_AFTER_CHARS = new Set('（【《「『“‘([{');
/** However little room there is, a line holds this many wide characters. */
const MIN_LINE_EM = 4;

/** The text with line breaks that make it fit the width. Without a finite width it stays as it is. */
export function wrapTextToWidth(
  text: string | null | undefined,
  width: number | null | undefined,
  fontSize = 16,
): string {
  if (!text || typeof width !== 'number' || !Number.isFinite(width)) return text ?? '';
  const room = Math.max(width, MIN_LINE_EM * fontSize);
  const fits = (line: string) => measureTextWidth(line, fontSize) <= room;
  return text
    .split('\n')
    .flatMap((line) => wrapLine(line.replace(/[ \t]+/g, ' ').trim(), fits))
    .join('\n');
}

function wrapLine(source: string, fits: (line: string) => boolean): string[] {
  const lines: string[] = [];
  let line = '';
  for (const character of source) {
    if (line === '' || fits(line + character)) {
      line += character;
      continue;
    }
    const [done, next] = breakLine(line, character);
    lines.push(done);
    line = next;
  }
  return [...lines, line.trimEnd()];
}

/** Where a full line breaks when one more character arrives. */
function breakLine(line: string, character: string): readonly [done: string, next: string] {
  const space = line.lastIndexOf(' ');
  if (space > 0) return [line.slice(0, space).trimEnd(), (line.slice(space + 1) + character).trimStart()];

  const characters = [...line];
  const clings = NO_BREAK_BEFORE_CHARS.has(character) || NO_BREAK_AFTER_CHARS.has(characters.at(-1) ?? '');
  if (!clings || characters.length === 1) return [line, character === ' ' ? '' : character];

  // Closing marks take the character before them along.
  const kept = Math.max(
    1,
    characters.findLastIndex((candidate) => !NO_BREAK_BEFORE_CHARS.has(candidate)),
  );
  return [characters.slice(0, kept).join(''), characters.slice(kept).join('') + character];
}
