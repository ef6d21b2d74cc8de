/** The scripts of macOS and Windows answer a list in JSON: the chosen paths, or the pressed button. */
export function readAnswer(output: string): readonly unknown[] {
  const answer: unknown = JSON.parse(output);
  if (!Array.isArray(answer)) throw new Error(`Not an answer of a dialog: ${output}`);
  return answer;
}
