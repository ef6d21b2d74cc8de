import { createParenthesisFinder } from './createParenthesisFinder';

/** An escaped bracket is none. */
const BRACKETS = /\\[^\n]|[[\]\n]/g;
/** Between label and target one line break may stand. */
const TARGET_START = /(?:[ \t]*\n[ \t]*)?\(/y;
const LOCAL = /<?(?:file:\/\/|(?:app:\/\/+)?(?:images|audio|attachments)\/)/iy;
const IN_BRACKETS = /<((?:\\.|[^\\<>\n])*)>([ \t]+(?:"(?:\\.|[^\\"\n])*"|'(?:\\.|[^\\'\n])*'))?[ \t]*\)/y;
const TITLE = /(?<![ \t])[ \t]+(?:"(?:\\.|[^\\"])*"|'(?:\\.|[^\\'])*')[ \t]*$/s;
/** The parenthesis belongs to the title. */
const OPEN_TITLE = /[ \t](?:"(?:\\.|[^\\"])*|'(?:\\.|[^\\'])*)$/s;

interface Target {
  readonly address: string;
  /** With the blanks around it. */
  readonly title: string;
  /** Behind the closing parenthesis. */
  readonly end: number;
}

/** Gives links to files of this computer the one form that every editor reads: in `<…>` where they need it. */
export function normalizeLocalLinkTargets(text: string): string {
  const readTarget = createTargetReader(text);
  let result = '';
  let done = 0;
  let isInLabel = false;
  BRACKETS.lastIndex = 0;
  for (let match = BRACKETS.exec(text); match; match = BRACKETS.exec(text)) {
    const [bracket] = match;
    if (bracket === '[') isInLabel = true;
    if (bracket !== ']' && bracket !== '\n') continue;
    const labelEnd = match.index + 1;
    const target = bracket === ']' && isInLabel ? readTarget(labelEnd) : undefined;
    isInLabel = false;
    if (!target) continue;
    result += `${text.slice(done, labelEnd)}(${writeAddress(target.address)}${target.title})`;
    done = target.end;
    BRACKETS.lastIndex = done;
  }
  return result + text.slice(done);
}

/** Answers nothing for other targets, and for brackets without one. */
function createTargetReader(text: string): (labelEnd: number) => Target | undefined {
  const findClosing = createParenthesisFinder(text);
  return (labelEnd) => {
    const start = labelEnd + (execAt(TARGET_START, text, labelEnd)?.[0].length ?? 0);
    if (start === labelEnd || !execAt(LOCAL, text, start)) return undefined;
    if (text[start] === '<') {
      const match = execAt(IN_BRACKETS, text, start);
      return match && { address: match[1] ?? '', title: match[2] ?? '', end: start + match[0].length };
    }
    const closing = findClosing(start - 1);
    if (closing === undefined) return undefined;
    const inside = text.slice(start, closing);
    const [title = ''] = TITLE.exec(inside) ?? [];
    if (!title && OPEN_TITLE.test(inside)) return undefined;
    return { address: inside.slice(0, inside.length - title.length), title, end: closing + 1 };
  };
}

function writeAddress(written: string): string {
  const address = written
    .replace(/\\([()])/g, '$1')
    .trim()
    .replace(/^app:\/{3,}/i, 'app://');
  if (!/^file:\/\/|[ \t()]/i.test(address)) return address;
  return `<${address.replaceAll('<', '%3C').replaceAll('>', '%3E')}>`;
}

function execAt(pattern: RegExp, text: string, position: number): RegExpExecArray | undefined {
  pattern.lastIndex = position;
  return pattern.exec(text) ?? undefined;
}
