/*
 * Turns lines that name their parent back into text. Prefixes are built from the top down, so a
 * parent has to come before its children in the list.
 */
import type { Line, Name } from './line';
import { writeMarker } from './numbers';
import { measureMarker } from './readLines';

export interface WrittenLine extends Pick<Line, 'id' | 'blanks' | 'indent' | 'number' | 'content'> {
  readonly parent: Name | undefined;
}

export function writeLines(lines: readonly WrittenLine[]): string {
  const [starts, insides] = [new Map<Name | undefined, string>(), new Map<Name | undefined, string>()];
  const written = lines.map((line, index) => {
    const { id, parent, blanks, indent = '', number, content } = line;
    const { box, words } = content;
    const marker = writeMarker(content.marker, number);
    // An indent that begins with a tab counts from where the parent starts, any other from behind
    // the parent's marker.
    const start = ((indent.startsWith('\t') ? starts : insides).get(parent) ?? '') + indent;
    starts.set(id, start);
    insides.set(id, start + (marker && ' '.repeat(measureMarker(marker))));
    // A line that begins in the one above gets no prefix, and that one no line break: "- " and "-
    // milk" become "- - milk".
    const text = (beginsIn(lines[index - 1], line) ? '' : start) + marker + box + words;
    return blanks + text + (text && !beginsIn(line, lines[index + 1]) ? '\n' : '');
  });
  return written.join('').slice(0, -1);
}

/** Whether the line still has its place in the one above it. */
function beginsIn(above: WrittenLine | undefined, line: WrittenLine | undefined): boolean {
  // An indent of '' is not the same as none here: only a line without one can share the line
  // above.
  if (!above || !line || line.indent !== undefined || line.blanks) return false;
  return above.id === line.parent && above.content.box + above.content.words === '';
}
