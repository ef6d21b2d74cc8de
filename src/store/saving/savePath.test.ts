/*
 * Plays random typing, note switches and reopenings against a simulated core, and checks after
 * each step what would survive if the program died there. Text goes from the editor's `AutoSave`
 * through `saveQueue`, or through `backgroundSaves` once the editor has left it, and is taken back
 * from there when the note is shown again. Time is faked and chance comes from a seed, so a
 * failing run can be repeated.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AutoSave } from './AutoSave';
import { backgroundSaves, saveQueue } from './pageSaves';
import { flushEditorSaves } from './saveBarrier';
import { TestCore } from './testCore';

const STEP_MS = 50;
const LETTERS = 'abcdefghijklmnopqrstuvwxyz';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** An editor of two notes, as small as one can be that saves as the real ones do. */
class TestEditor {
  noteId: 1 | 2 = 1;
  text = '';
  private autoSave = this.createAutoSave();
  private unmount = this.autoSave.mount();

  constructor(private readonly core: TestCore) {
    this.show();
  }

  type(text: string): void {
    this.text += text;
    this.autoSave.debouncedSave();
  }

  switchNote(): void {
    // Must come before `noteId` changes, as `readChange` and `save` read the fields when called
    // and would pair the old text with the other note.
    this.leave();
    this.noteId = this.noteId === 1 ? 2 : 1;
    this.show();
  }

  /** Another view takes the place of the editor, and a new editor that of the view. */
  reopen(): void {
    this.close();
    this.autoSave = this.createAutoSave();
    this.unmount = this.autoSave.mount();
    this.show();
  }

  close(): void {
    this.unmount();
    this.leave();
  }

  private leave(): void {
    const text = this.autoSave.releaseText();
    if (text) backgroundSaves.save(text, this.core).catch(() => undefined);
  }

  private show(): void {
    // Text that is still unsaved wins over the stored note, which may be older; `adoptText` then
    // makes the autosave its owner again.
    const unsaved = backgroundSaves.takeBack(this.noteId);
    this.text = String(unsaved?.latest.getUpdates().content ?? this.core.findNote(this.noteId)?.content);
    if (unsaved) this.autoSave.adoptText(unsaved);
  }

  private createAutoSave(): AutoSave {
    const readChange = () => {
      // Copied now, because `buildUpdates` may run after the editor has moved on to other text.
      const { noteId, text } = this;
      return { noteId, buildUpdates: () => ({ content: text }) };
    };
    const save = () => {
      const { noteId, text } = this;
      return saveQueue.add(noteId, () => this.core.updateNote(noteId, { content: text }));
    };
    return new AutoSave({ save, readChange }, { quietMs: 1500, longestMs: 5000 });
  }
}

/** Always the same numbers for a seed, from 0 up to 1. */
function createChance(seed: number) {
  let state = seed;
  return () => {
    // The product stays below 2^53, so the arithmetic is exact. Seed 1 gives 48271 first, which is
    // about 0.0000225 after the division.
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

/**
 * `answerMs` bounds the random delay, `failures` is the share of refusals, and `lostMs` is how old
 * the newest surviving text may be.
 */
const QUICK = { answerMs: 60, failures: 0, lostMs: 1000 };
/** Drafts arrive late, and saves wait for each other. */
const SLOW = { answerMs: 600, failures: 0, lostMs: 3000 };
const FAILING = { answerMs: 60, failures: 0.5, lostMs: 1000 };

it.each([
  ['a quick core', 1, QUICK],
  ['a quick core', 2, QUICK],
  ['a slow core', 3, SLOW],
  ['a slow core', 4, SLOW],
  ['saves that fail', 5, FAILING],
  ['saves that fail', 6, FAILING],
])('keeps what is typed with %s, whenever the program dies (%i)', async (_core, seed, rules) => {
  const chance = createChance(seed);
  const core = new TestCore({ 1: '1:', 2: '2:' });
  core.delay = () => Math.floor(chance() * rules.answerMs);
  core.fail = () => (chance() < rules.failures ? '数据库忙' : undefined);
  const editor = new TestEditor(core);
  const typed = { 1: ['1:'], 2: ['2:'] };

  for (let step = 0; step < 1000; step++) {
    // Steps 151 to 199 of every 200 are without typing: 49 steps of 50 ms, longer than the
    // autosave's `quietMs` of 1500.
    const isPausing = step % 200 > 150;
    if (!isPausing && chance() < 0.6) editor.type(LETTERS[step % LETTERS.length] ?? '');
    // Both histories grow by one entry per step, also for the note that isn't shown, so an index
    // counts back in time.
    typed[1].push((editor.noteId === 1 ? editor.text : typed[1].at(-1)) ?? '');
    typed[2].push((editor.noteId === 2 ? editor.text : typed[2].at(-1)) ?? '');
    if (chance() < 0.04) editor.switchNote();
    if (chance() < 0.02) editor.reopen();
    if (chance() < 0.01) flushEditorSaves({ reason: 'sync' }).catch(() => undefined);
    expect(editor.text).toBe(typed[editor.noteId].at(-1));

    for (const noteId of [1, 2] as const) {
      const stored = core.stored.get(noteId);
      const copies = core.getCopies(noteId);
      // With `lostMs` 1000 this is `at(-21)`, the text of 20 steps ago. Before there are that many
      // entries it is the empty string, which any text starts with.
      const mustBeThere = typed[noteId].at(-1 - rules.lostMs / STEP_MS) ?? '';
      // The stored text must be one that stood in this note at some step, never a mixture or the
      // other note's.
      expect(typed[noteId].includes(String(stored))).toBe(true);
      expect([stored, ...copies].some((text) => text?.startsWith(mustBeThere))).toBe(true);
      expect(copies.length).toBeLessThanOrEqual(1);
    }
    await vi.advanceTimersByTimeAsync(STEP_MS);
  }

  core.fail = () => undefined;
  // Not awaited before the clock moves: under fake timers the core's delays would never end.
  const closing = flushEditorSaves({ reason: 'close' });
  await vi.advanceTimersByTimeAsync(300_000);
  await closing;
  expect([...core.stored.values()]).toEqual([typed[1].at(-1), typed[2].at(-1)]);
  expect(core.drafts.size).toBe(0);
  editor.close();
});
