import { createLinkRenamer, type LinkRename } from '../../../common/markdown/renameLinks';
import { findEdit } from '../paste/place';

/** Replaces `before` with `after`, and back. */
interface Step {
  readonly at: number;
  readonly before: string;
  readonly after: string;
}

export type Way = 'undo' | 'redo';

/** Of a link or a todo, with how many steps could be undone and redone when it came. */
export type PastRename = LinkRename & { readonly undo: number; readonly redo: number };

/** Where a rich-text editor was left, for the next one to go on from. */
export interface RichTextSteps {
  readonly text: string;
  /** All that came into it whole. Its steps can lead from one to the next. */
  readonly spellings: readonly string[];
  /** The place of the one that it keeps. */
  readonly spelling: number;
  /** Its document and its own steps. Without them it stands at the text. */
  readonly state?: string;
  /** Of links, until then. Its steps can lead back to before them. */
  readonly formerRenames: readonly PastRename[];
  /** Of links, since then. */
  readonly renames: readonly LinkRename[];
}

/** How a text came about, step by step. What was done in the rich-text editor is one step, whatever steps that has itself. */
export interface TextHistory {
  readonly first: string;
  readonly text: string;
  /** The last one is undone first. */
  readonly done: readonly Step[];
  /** The last one comes back first. */
  readonly undone: readonly Step[];
  /** Zero when nothing was. */
  readonly changedAt: number;
  /** The next change is a step of its own, however soon it comes. */
  readonly isStepOver?: boolean;
  readonly richText?: RichTextSteps;
}

const PAUSE_MS = 350;
const MOST_STEPS = 300;

export function beginHistory(text: string): TextHistory {
  return { first: text, text, done: [], undone: [], changedAt: 0 };
}

/** What is typed or deleted without a pause is one step. */
export function addText(history: TextHistory, text: string, now: number): TextHistory {
  if (text === history.text) return history;
  const { done, undone, changedAt, isStepOver } = history;
  const step = findStep(history.text, text);
  const isGoingOn = !isStepOver && now - changedAt < PAUSE_MS && undone.length === 0;
  const last = isGoingOn ? done.at(-1) : undefined;
  const joined = last && joinTyping(last, step);
  const steps = joined ? done.with(-1, joined) : [...done, step];
  return {
    ...history,
    text,
    done: steps.slice(-MOST_STEPS),
    undone: [],
    changedAt: now,
    isStepOver: false,
  };
}

/** Nothing at the end of the way. */
export function takeStep(history: TextHistory, way: Way, now: number): TextHistory | undefined {
  const { first, text: present, done, undone } = history;
  // The oldest steps are forgotten one day, the first text never.
  const step = way === 'undo' ? (done.at(-1) ?? findStep(first, present)) : undone.at(-1);
  const text = step ? apply(step, present, way) : present;
  if (!step || text === present) return undefined;
  return way === 'undo'
    ? { ...history, text, done: done.slice(0, -1), undone: [...undone, step], changedAt: now }
    : { ...history, text, done: [...done, step], undone: undone.slice(0, -1), changedAt: now };
}

/** Undo must not bring links back to a title that no note has any more. */
export function renameLinks(history: TextHistory, rename: LinkRename): TextHistory {
  const change = createLinkRenamer(rename);
  const { first, text, done, undone, richText } = history;
  const pieces = [...done, ...undone].flatMap(({ before, after }) => [before, after]);
  // Going through all texts of a long note takes its time.
  const isInSteps = [first, text, ...pieces].some((piece) => change(piece) !== piece);
  const earlier = () => listTexts(text, done, 'undo').map(change).reverse();
  const later = () => listTexts(text, undone, 'redo').map(change);
  return {
    ...history,
    first: change(first),
    text: change(text),
    ...(isInSteps && { done: listSteps(earlier()), undone: listSteps(later()).reverse() }),
    ...(richText && {
      richText: {
        ...richText,
        text: change(richText.text),
        spellings: richText.spellings.map(change),
        renames: [...richText.renames, rename],
      },
    }),
  };
}

/** In characters. */
export function measureHistory({ first, text, done, undone, richText }: TextHistory): number {
  const steps = [...done, ...undone].flatMap(({ before, after }) => [before, after]);
  const { state = '', spellings = [] } = richText ?? {};
  return [first, text, state, ...steps, ...spellings].reduce((sum, piece) => sum + piece.length, 0);
}

function findStep(before: string, after: string): Step {
  const { from, to, growth } = findEdit(before, after);
  return { at: from, before: before.slice(from, to), after: after.slice(from, to + growth) };
}

function apply({ at, before, after }: Step, text: string, way: Way): string {
  const [from, to] = way === 'undo' ? [after, before] : [before, after];
  return text.slice(0, at) + to + text.slice(at + from.length);
}

/** The present one and all to which the steps lead. */
function listTexts(text: string, steps: readonly Step[], way: Way): string[] {
  const texts = [text];
  for (const step of steps.toReversed()) texts.push(apply(step, texts.at(-1) ?? '', way));
  return texts;
}

/** From each text to the next one. */
function listSteps(texts: readonly string[]): Step[] {
  const steps = texts.slice(1).map((text, index) => findStep(texts[index] ?? '', text));
  return steps.filter(({ before, after }) => before !== after);
}

/** Only like with like: who deletes by mistake what was just typed wants it back. */
function joinTyping(last: Step, next: Step): Step | undefined {
  if (last.after !== '' && next.before === '' && next.at === last.at + last.after.length) {
    return { ...last, after: last.after + next.after };
  }
  if (last.after !== '' || next.after !== '') return undefined;
  if (next.at === last.at) return { ...last, before: last.before + next.before };
  const isBefore = next.at + next.before.length === last.at;
  return isBefore ? { ...next, before: next.before + last.before } : undefined;
}
