/** Word 97 and RTF keep a word with its reading above it, such as pinyin, in a field that draws the one over the other. */
const READING = / ?EQ \\\* jc[^()]*\\o(?:\\a[a-z]+)?\(\\s\\up \d+\(([^()]*)\),([^()]*)\)/gi;
/** [MS-DOC] Parts what a field shows from its instruction. */
const RESULT = '\x14';

/** The text stays as long, since a Word file counts its characters. What fills it up goes with the other control characters. */
export function showReadings(text: string): string {
  return text.replace(READING, (field, reading: string, word: string) =>
    `${RESULT}${word}（${reading}）`.padEnd(field.length, '\0'),
  );
}
