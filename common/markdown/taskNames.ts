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
