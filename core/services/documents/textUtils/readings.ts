/** Word 97 and RTF keep a word with its reading above it, such as pinyin, in a field that draws the one over the other. */
const READING = / ?EQ \\\* jc[^()]*\\o(?:\\a[a-z]+)?\(\\s\\up \d+\(([^()]*)\),([^()]*)\)/gi;
/** [MS-DOC] Parts what a field shows from its instruction. */
export const RESULT = '\x14';

/** For an instruction that stands alone. */
export function readReading(instruction: string): string {
  return instruction.replace(READING, '$2（$1）');
}

/** The text stays as long, since a Word file counts its characters. What fills it up goes with the other control characters. */
export function showReadings(text: string): string {
  return text.replace(READING, (field, reading: string, word: string) =>
    `${RESULT}${word}（${reading}）`.padEnd(field.length, '\0'),
  );
}
