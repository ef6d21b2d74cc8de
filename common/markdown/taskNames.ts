import { compareLists } from '../compareLists';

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
  const signs = [...text];
  // One that was jotted down may be longer than those that are made of lines.
  if (signs.length > LONGEST_CONTENT && !text.includes('\n')) return asOneLine(to);
  if (!text.includes('\n') || asOneLine(text) !== from) return toTodoContent(to);
  const newSigns = [...to];
  let renamed = '';
  let done = 0;
  for (const { start, end, newStart, newEnd } of compareLists([...from], newSigns)) {
    renamed += signs.slice(done, start).join('') + newSigns.slice(newStart, newEnd).join('');
    done = end;
  }
  return renamed + signs.slice(done).join('');
}
