/*
 * Picks and counts notes for the lists, tags and review, without reordering the array it is given.
 * Deleted notes take no part except in the `total` and `deleted` figures. Review takes two steps:
 * `reviewCandidates` narrows the list, then `pickForReview` takes one note from the result.
 */
import { DAY_MS } from '../../../common/durations';
import type { PageNote } from '../../../common/types/notes/note';
import { changedAt, createdAt, isClipNote, plainText } from './noteFacts';
import { oncePerNote } from './remembered';

type Notes = readonly PageNote[];

export interface NoteStats {
  readonly total: number;
  readonly deleted: number;
  readonly pinned: number;
  readonly active: number;
}

const REVIEW_AFTER_MS = 7 * DAY_MS;
/** A prime, so that the picks of two days lie far apart. */
const REVIEW_STEP = 7919;

const live = (notes: Notes) => notes.filter((note) => !note.is_deleted);
const isWorthReading = oncePerNote((note) => plainText(note).length > 20);

export function countNotes(notes: Notes, trashed: number): NoteStats {
  const active = live(notes);
  const pinned = active.filter((note) => note.is_pinned).length;
  return { total: notes.length, deleted: trashed, pinned, active: active.length };
}

export function recentNotes(notes: Notes): Notes {
  return newest(live(notes), changedAt);
}

export function recentClips(notes: Notes): Notes {
  return newest(live(notes).filter(isClipNote), createdAt);
}

export function pinnedNotes(notes: Notes): Notes {
  return notes.filter((note) => note.is_pinned && !note.is_deleted).slice(0, 6);
}

export function reviewCandidates(notes: Notes, now: number): Notes {
  return live(notes).filter((note) => now - changedAt(note) > REVIEW_AFTER_MS && isWorthReading(note));
}

/** The same all day; each `shift` is one further. */
export function pickForReview(candidates: Notes, now: number, shift: number): PageNote | undefined {
  // With 10 candidates, day 20000 gives 158380000 and so index 0, the next day 158387919 and so
  // index 9. With none, the index is NaN and the result undefined.
  return candidates[(Math.floor(now / DAY_MS) * REVIEW_STEP + shift) % candidates.length];
}

/** The most used first; of equals, the one that is met first. */
export function topTags(notes: Notes): readonly (readonly [tag: string, count: number])[] {
  const counts = new Map<string, number>();
  for (const { tags } of live(notes)) {
    for (const tag of tags) counts.set(tag, (counts.get(tag) ?? 0) + 1);
  }
  // `Map` keeps the order of insertion and the sort is stable, which is what settles ties.
  return [...counts].sort(([, one], [, other]) => other - one).slice(0, 16);
}

function newest(notes: Notes, timeOf: (note: PageNote) => number): Notes {
  // Each time is read once, before the sort, rather than at every comparison.
  return notes
    .map((note) => ({ note, time: timeOf(note) }))
    .sort((one, other) => other.time - one.time)
    .slice(0, 5)
    .map(({ note }) => note);
}
