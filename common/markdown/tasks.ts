import { readWords } from './shownWords';
import { parseTodoReferenceHref, todoReferenceMarkdown } from './todoReferences';

export interface TaskLine {
  /** Of its line. */
  readonly index: number;
  /** Up to the opening bracket: "  - [". */
  readonly prefix: string;
  readonly checked: boolean;
  /** The closing bracket and the blanks behind it. */
  readonly suffix: string;
  /** Of a linked task the text of its link. */
  readonly text: string;
  /** Names the linked todo; "" without one. */
  readonly reference: string;
}

export interface TaskLines {
  readonly lines: readonly string[];
  readonly tasks: readonly TaskLine[];
}

/** Both may name the todo; either may be missing. */
export interface CreatedTodo {
  readonly sync_id?: string | null;
  readonly id?: string | number | null;
}

const TASK = /^([ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[)([ xX])(\][ \t]+)(.*)$/s;
/** Also inside a quote. */
const BOX = /^([ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX]\][ \t]+)(.*)$/s;
const LINK = /^\[((?:\\.|[^\\[\]])*)\]\((?:<([^<>]*)>|([^<>()]*))\)\s*$/s;

/** What a task says, and the pictures and files in it. */
interface TaskWords {
  readonly name: string;
  readonly embeds: readonly string[];
}

/** Finds the checklist items of a text. Those inside fenced code are none. */
export function parseTaskLines(markdown: string): TaskLines {
  const lines = markdown.split('\n');
  const tasks = outsideFences(lines).flatMap(([index, line]) => parseTaskLine(line, index) ?? []);
  return { lines, tasks };
}

function outsideFences(lines: readonly string[]): [index: number, line: string][] {
  const outside: [number, string][] = [];
  let fence = '';
  for (const [index, line] of lines.entries()) {
    const [marker = ''] = /^(?:```|~~~)/.exec(line.trimStart()) ?? [];
    if (fence) {
      if (marker === fence) fence = '';
    } else if (marker) {
      fence = marker;
    } else {
      outside.push([index, line]);
    }
  }
  return outside;
}

/** How many tasks `linkTasksToTodos` would turn into todos. */
export function countUnlinkedTasks(markdown: string): number {
  return parseTaskLines(markdown).tasks.filter(isUnlinked).length;
}

/**
 * Makes a todo of each open task that has none, one after the other, and links the task to it. When one can't be created,
 * the whole call fails and the todos made before it remain. A link holds only words, so what `read` finds beside them goes below.
 */
export async function linkTasksToTodos(
  markdown: string,
  createTodo: (text: string) => Promise<CreatedTodo | null | undefined>,
  read: (markdown: string) => TaskWords = (name) => ({ name, embeds: [] }),
): Promise<{ readonly markdown: string; readonly created: number }> {
  const { lines, tasks } = parseTaskLines(markdown);
  const linked = [...lines];
  let created = 0;
  for (const { index, prefix, suffix, text } of tasks.filter(isUnlinked)) {
    const { name, embeds } = read(text);
    const todo = await createTodo(name);
    const id = todo?.sync_id || todo?.id;
    if (!id) continue;
    const indent = `\n${prefix.slice(0, -1).replace(/[^\t >]/g, ' ')}`;
    const below = embeds.map((embed) => indent + embed).join('');
    linked[index] = `${prefix} ${suffix}${todoReferenceMarkdown(name, id)}${below}`;
    created += 1;
  }
  return { markdown: linked.join('\n'), created };
}

/** For a copied text: a todo has one line, so the tasks of a copy are plain ones. */
export function unlinkTasks(markdown: string, isCopy: (reference: string) => boolean = () => true): string {
  const lines = markdown.split('\n');
  const plain = [...lines];
  for (const [index, line] of outsideFences(lines)) {
    const [, box = '', rest = line] = BOX.exec(line) ?? [];
    const { label, reference } = readLink(rest);
    const isTask = box !== '' || isAlone(lines, index);
    if (reference && isTask && isCopy(reference)) plain[index] = `${box || '- [ ] '}${freeWikiLinks(label)}`;
  }
  return plain.join('\n');
}

/** Within the label of another link, their brackets are escaped. */
function freeWikiLinks(label: string): string {
  return label.replace(/\\\[\\\[(.+?)\\\]\\\]/g, (_link, inner: string) => `[[${readWords(inner)}]]`);
}

/** The names in links to todos that are alone in their paragraphs. In older notes these stand for tasks, and show as such. */
export function readLoneLinks(markdown: string): ReadonlyMap<string, string> {
  const lines = markdown.split('\n');
  const links = outsideFences(lines).flatMap(([index, line]): [string, string][] => {
    const { label, reference } = readLink(line);
    return reference && isAlone(lines, index) ? [[reference, readWords(label)]] : [];
  });
  return new Map(links);
}

function isAlone(lines: readonly string[], index: number): boolean {
  return [index - 1, index + 1].every((beside) => (lines[beside] ?? '').trim() === '');
}

function isUnlinked({ checked, reference, text }: TaskLine): boolean {
  return !checked && !reference && text !== '';
}

function parseTaskLine(line: string, index: number): TaskLine | undefined {
  const match = TASK.exec(line);
  if (!match) return undefined;
  const [, prefix = '', mark, suffix = '', rest = ''] = match;
  const { label, reference } = readLink(rest);
  const text = reference ? readWords(label) : rest.trim();
  return { index, prefix, checked: mark !== ' ', suffix, text, reference };
}

/** Of a link to a todo. The label reads as it does in a text. */
function readLink(text: string): { readonly label: string; readonly reference: string } {
  const [, label = '', bracketed, bare = ''] = LINK.exec(text) ?? [];
  return { label, reference: parseTodoReferenceHref(bracketed ?? bare) };
}
