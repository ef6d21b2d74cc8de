import { parseTags } from '../../../../common/parseTags';
import type { NoteRecord, PageNote } from '../../../../common/types/notes/note';

export function toPageNote(note: NoteRecord): PageNote {
  return { ...note, tags: parseTags(note.tags) };
}

/** The note in an answer that must hold one. */
export function readNote(answer: NoteRecord | undefined, failure: string): PageNote {
  if (!answer?.id) throw new Error(failure);
  return toPageNote(answer);
}

/**
 * The loaded list with the present record of every note that is as it was, so that its row needn't be drawn, nor its text
 * be read again. When all is as it was, the present list itself.
 */
export function keepUnchanged(
  present: readonly PageNote[],
  loaded: readonly PageNote[],
): readonly PageNote[] {
  const presentById = new Map(present.map((note) => [note.id, note]));
  const merged = loaded.map((note) => {
    const known = presentById.get(note.id);
    return known && isSameRecord(known, note) ? known : note;
  });
  return keepSameList(present, merged);
}

/** Puts the note in the place of the one with its id. The list stays the same when there is none, or nothing new. */
export function replaceNote(notes: readonly PageNote[], note: PageNote): readonly PageNote[] {
  const position = notes.findIndex((other) => other.id === note.id);
  const known = notes[position];
  return known && !isSameRecord(known, note) ? notes.with(position, note) : notes;
}

/** Puts the note where the loaded list has it: pinned ones first, each kind with the latest change on top. */
export function placeNote(notes: readonly PageNote[], note: PageNote): readonly PageNote[] {
  const others = notes.filter(({ id }) => id !== note.id);
  const isBelow = (other: PageNote) =>
    other.is_pinned === note.is_pinned
      ? other.updated_at <= note.updated_at
      : other.is_pinned < note.is_pinned;
  const at = others.findIndex(isBelow);
  return others.toSpliced(at < 0 ? others.length : at, 0, note);
}

/** Lays the notes over those with their ids, where these stand. */
export function mergeNotes(notes: readonly PageNote[], incoming: readonly PageNote[]): readonly PageNote[] {
  const added = new Map(incoming.map((note) => [String(note.id), note]));
  const merged = notes.map((note) => {
    const update = added.get(String(note.id));
    if (!update) return note;
    added.delete(String(note.id));
    const updated = { ...note, ...update };
    return isSameRecord(note, updated) ? note : updated;
  });
  return keepSameList(notes, addNotes(merged, [...added.values()]));
}

/**
 * New notes come first. Older ones, such as imported files, go where they will stand when the list is loaded anew: whoever
 * has seen one on top would think that it is gone.
 */
export function addNotes(notes: readonly PageNote[], added: readonly PageNote[]): readonly PageNote[] {
  const newest = notes.find((note) => !note.is_pinned)?.updated_at ?? '';
  const older = added.filter((note) => note.updated_at < newest);
  older.sort((one, other) => (one.updated_at < other.updated_at ? 1 : -1));
  const placed = notes.flatMap((note) => {
    const end = note.is_pinned ? 0 : older.findIndex(({ updated_at }) => updated_at <= note.updated_at);
    return [...older.splice(0, end < 0 ? older.length : end), note];
  });
  return [...added.filter((note) => note.updated_at >= newest), ...placed, ...older];
}

function keepSameList(present: readonly PageNote[], next: readonly PageNote[]): readonly PageNote[] {
  const isSame = next.length === present.length && next.every((note, at) => note === present[at]);
  return isSame ? present : next;
}

/** The same fields with the same values. Records hold nothing deeper than a list of texts. */
export function isSameRecord<Item extends object>(one: Item, other: Item): boolean {
  if (one === other) return true;
  // Plain loops: this compares every field of every note whenever the notes are loaded anew.
  let unmatched = 0;
  for (const name in one) {
    if (!isSameValue(one[name], other[name])) return false;
    unmatched += 1;
  }
  for (const _name in other) unmatched -= 1;
  return unmatched === 0;
}

function isSameValue(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  return (
    Array.isArray(one) &&
    Array.isArray(other) &&
    one.length === other.length &&
    one.every((item, at) => Object.is(item, other[at]))
  );
}
