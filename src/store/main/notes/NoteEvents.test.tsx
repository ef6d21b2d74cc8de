/*
 * Tests how `NoteEvents` carries the core's events into the real page store. Fake timers hold back
 * whatever waits, so a test can act between an event and its arrival in the list. Before each test
 * the list is emptied and note 1 is created through a fresh `NoteEvents`.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { useStore } from '../../useStore';
import { NoteEvents } from './NoteEvents';

const titles = () => useStore.getState().notes.map(({ title }) => title);
let events: NoteEvents;

beforeEach(() => {
  vi.useFakeTimers();
  useStore.setState({ notes: [] });
  events = new NoteEvents(useStore.getState);
  events.created(noteRecord({ id: 1, title: 'first' }));
});
afterEach(() => vi.useRealTimers());

it('takes in a single note at once, and a burst behind it in one change', () => {
  expect(titles()).toEqual(['first']);
  const changed = vi.fn();
  onTestFinished(useStore.subscribe(changed));
  for (const id of [2, 3, 4]) events.created(noteRecord({ id, title: `new ${id}` }));
  // Note 2 is still waiting as a new one, and stays new with the later title. Note 9 is dropped,
  // being neither new nor held, and the deletion takes 3 out of the queue. That leaves 2 and 4,
  // the latest on top.
  events.updated(noteRecord({ id: 2, title: 'changed' }));
  events.updated(noteRecord({ id: 9, title: 'not held' }));
  events.deleted({ id: 3 });
  vi.runAllTimers();
  expect(titles()).toEqual(['new 4', 'changed', 'first']);
  expect(changed).toHaveBeenCalledOnce();
});

it('never lays an event that has waited over a later save', () => {
  events.updated(noteRecord({ id: 1, title: 'older' }));
  // The save puts another record in the list than the one held when the event came, which is how
  // `takeIn` knows that the event is older.
  useStore.getState().updateNoteInList({ id: 1, title: 'saved' });
  vi.runAllTimers();
  expect(titles()).toEqual(['saved']);
});

it('reads the list anew without a note that somebody else has deleted', () => {
  const loadNotes = vi.fn();
  useStore.setState({ loadNotes });
  // Only note 1 is in the list when the second has passed, so the deletion of 2 asks for no load.
  for (const id of [1, 2]) events.deleted({ id });
  vi.runAllTimers();
  expect(loadNotes).toHaveBeenCalledOnce();
});

it('puts an older note where it will stand in the list that is loaded next', () => {
  const created = (id: number, updated_at: string) =>
    events.created(noteRecord({ id, title: updated_at, updated_at }));
  useStore.setState({ notes: [] });
  for (const time of ['2024', '2026', '2020', '2025', '2027']) {
    created(Number(time), `${time}-01-01 00:00:00`);
    // Each note is taken in before the next one comes, so 2025 has to find its place between 2026
    // and 2024.
    vi.runAllTimers();
  }
  expect(titles().map((title) => title.slice(0, 4))).toEqual(['2027', '2026', '2025', '2024', '2020']);
});
