import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteDAO } from '../../dao/NoteDAO';

export interface RandomNoteOptions {
  readonly includeDeleted?: boolean;
  /** How many notes are read at a time. */
  readonly pageSize?: number;
}

const USUAL_PAGE_SIZE = 50;
const MAX_PAGE_SIZE = 200;

/** Reads two pages at most, however many notes there are. `random` answers a number from 0 up to 1. */
export function findRandomNote(
  notes: NoteDAO,
  { includeDeleted = false, pageSize }: RandomNoteOptions,
  random: () => number,
): NoteRecord | null {
  const size = Math.trunc(Number(pageSize)) || USUAL_PAGE_SIZE;
  const limit = Math.min(Math.max(size, 1), MAX_PAGE_SIZE);
  const readPage = (page: number) => notes.findAll({ page, limit, includeDeleted, pinnedFirst: false });

  const first = readPage(1);
  const index = Math.floor(random() * first.pagination.total);
  const page = Math.floor(index / limit) + 1;
  const candidates = page === 1 ? first.notes : readPage(page).notes;
  return candidates[index % limit] ?? candidates[0] ?? null;
}
