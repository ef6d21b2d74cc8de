import { findEdit } from '../paste/place';

/** Replaces `before` with `after`, and back. */
interface Step {
  readonly at: number;
  readonly before: string;
  readonly after: string;
}

export type Way = 'undo' | 'redo';

/** All of it, as it goes to another window. */
export interface TextHistoryRecord {
  readonly first: string;
  readonly text: string;
  /** The last one is undone first. */
  readonly done: readonly Step[];
  /** The last one comes back first. */
  readonly undone: readonly Step[];
  readonly changedAt: number;
}

/** Shorter than the pause after which the rich-text editor begins a new step, so that its texts are found again here. */
const PAUSE_MS = 350;
const MOST_STEPS = 300;

/** How a text came about, step by step, and the way back to the first one. */
export class TextHistory {
  private record: TextHistoryRecord;
  private isStepOpen = false;

  constructor(text: string) {
    this.record = { first: text, text, done: [], undone: [], changedAt: 0 };
  }

  get text(): string {
    return this.record.text;
  }

  get isEmpty(): boolean {
    return this.record.changedAt === 0;
  }

  /** In characters. */
  get size(): number {
    const { first, text, done, undone } = this.record;
    const steps = [...done, ...undone].map(({ before, after }) => before.length + after.length);
    return steps.reduce((sum, length) => sum + length, first.length + text.length);
  }

  read(): TextHistoryRecord {
    return this.record;
  }

  takeOver(record: TextHistoryRecord): void {
    this.record = record;
    this.isStepOpen = false;
  }

  /** What is typed or deleted without a pause is one step. */
  add(text: string, now: number): void {
    const { record } = this;
    if (text === record.text) return;
    const step = findStep(record.text, text);
    const last = record.done.at(-1);
    const joined =
      this.isStepOpen && last && now - record.changedAt < PAUSE_MS ? joinTyping(last, step) : undefined;
    const done = joined ? [...record.done.slice(0, -1), joined] : [...record.done, step];
    this.record = { ...record, text, done: done.slice(-MOST_STEPS), undone: [], changedAt: now };
    this.isStepOpen = true;
  }

  /** The text to which the next step leads. Nothing at the end of the way. */
  look(way: Way): string | undefined {
    const { first, text, done, undone } = this.record;
    const step = (way === 'undo' ? done : undone).at(-1);
    if (step) return take(step, text, way);
    // The oldest steps are forgotten one day, the first text never.
    return way === 'undo' && text !== first ? first : undefined;
  }

  /** Takes the next step, and answers where it has led. */
  go(way: Way, now: number): string | undefined {
    const text = this.look(way);
    if (text === undefined) return undefined;
    const { done, undone, ...record } = this.record;
    const step = (way === 'undo' ? done : undone).at(-1) ?? findStep(text, record.text);
    const steps =
      way === 'undo'
        ? { done: done.slice(0, -1), undone: [...undone, step] }
        : { done: [...done, step], undone: undone.slice(0, -1) };
    this.takeOver({ ...record, ...steps, text, changedAt: now });
    return text;
  }

  /** Follows steps that somebody else has taken. A text that never stood here is a new step. */
  goTo(text: string, now: number): void {
    const start = this.record;
    for (const way of ['undo', 'redo'] as const) {
      let reached: string | undefined = start.text;
      while (reached !== undefined && reached !== text) reached = this.go(way, now);
      if (reached === text) return;
      this.takeOver(start);
    }
    this.add(text, now);
  }

  /** Writes all of its texts anew. That is no step. */
  rewrite(change: (text: string) => string): void {
    const { first, text, done, undone } = this.record;
    const pieces = [...done, ...undone].flatMap(({ before, after }) => [before, after]);
    if ([first, text, ...pieces].every((piece) => change(piece) === piece)) return;
    const earlier = listTexts(text, done, 'undo').map(change);
    const later = listTexts(text, undone, 'redo').map(change);
    this.takeOver({
      ...this.record,
      first: change(first),
      text: change(text),
      done: earlier
        .slice(1)
        .map((before, index) => findStep(before, earlier[index] ?? ''))
        .filter(isStep)
        .reverse(),
      undone: later
        .slice(1)
        .map((after, index) => findStep(later[index] ?? '', after))
        .filter(isStep)
        .reverse(),
    });
  }
}

function findStep(before: string, after: string): Step {
  const { from, to, growth } = findEdit(before, after);
  return { at: from, before: before.slice(from, to), after: after.slice(from, to + growth) };
}

function isStep({ before, after }: Step): boolean {
  return before !== after;
}

function take({ at, before, after }: Step, text: string, way: Way): string {
  const [from, to] = way === 'undo' ? [after, before] : [before, after];
  return text.slice(0, at) + to + text.slice(at + from.length);
}

/** The present one and all to which the steps lead. */
function listTexts(text: string, steps: readonly Step[], way: Way): string[] {
  const texts = [text];
  for (const step of steps.toReversed()) texts.push(take(step, texts.at(-1) ?? '', way));
  return texts;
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
