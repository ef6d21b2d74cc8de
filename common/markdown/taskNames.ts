const LONGEST_CONTENT = 200;

export function toTodoContent(text: string): string {
  return [...asOneLine(text)].slice(0, LONGEST_CONTENT).join('').trimEnd();
}

/** Whether a task says what its todo says, as far as each of them can. */
export function isInStep(text: string, content: string): boolean {
  return [asOneLine(text), toTodoContent(text)].includes(asOneLine(content));
}

/** As a task line is stored. */
export function asOneLine(text: string): string {
  return text.replace(/\r\n|[\r\n\t\u00a0]/g, ' ').trim();
}

/** What a todo says once its line has another name. A todo can have several lines, of which a task shows one. */
export function renameInLines(content: string, from: string, to: string): string {
  const text = content.replaceAll('\r\n', '\n').trim();
  if (!text.includes('\n') || asOneLine(text) !== from) return toTodoContent(to);
  const shorter = Math.min(from.length, to.length);
  let start = 0;
  while (start < shorter && from[start] === to[start]) start++;
  let end = 0;
  while (end < shorter - start && from.at(-1 - end) === to.at(-1 - end)) end++;
  return text.slice(0, start) + to.slice(start, to.length - end) + text.slice(text.length - end);
}
