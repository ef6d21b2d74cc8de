import type { NoteType } from '../../../common/types/notes/note';
import type { NoteItem } from '../../../common/types/sync/sync';
import { joinFields } from '../../utils/joining/joinFields';
import { joinNames } from '../../utils/joining/joinWords';
import type { States } from '../../utils/joining/states';
import { changeSameWords, joinNoteTexts } from '../todos/joinNoteTexts';
import { changeSameShape, joinDrawings } from './joinDrawings';
import { type NoteWords, pickWords } from './storage/SyncedNotes';
import { lacksPieces } from './textPieces';

type DatedWords = NoteWords & Pick<NoteItem, 'created_at'>;

export interface NoteSides {
  /** What both had. Without its text, the later one counts whole. */
  readonly base: Partial<DatedWords>;
  readonly earlier: NoteItem;
  readonly later: NoteItem;
}

/** Each change of each field. Of two titles the later one counts, as a note has one line for it. */
export function joinNotes({ base, earlier, later }: NoteSides): NoteItem {
  const joinContents = (states: States<string>) => {
    if (states.base === undefined) return states.later;
    return later.note_type === 'whiteboard' ? joinDrawings(states) : joinNoteTexts(states);
  };
  const states = { base: base as DatedWords, earlier: pickDatedWords(earlier), later: pickDatedWords(later) };
  const words = joinFields(states, { tags: joinNames, content: joinContents });
  // Other editions take only what is later.
  const updated_at = (Math.floor(Math.max(earlier.updated_at, later.updated_at) / 1000) + 1) * 1000;
  return { ...later, ...words, updated_at };
}

/** Users can change the date of creation. Not every device keeps its milliseconds. */
export function pickDatedWords(note: NoteItem): DatedWords {
  return { ...pickWords(note), created_at: wholeSeconds(note.created_at) };
}

export function wholeSeconds(time: number): number {
  return Math.floor(time / 1000) * 1000;
}

/** Those of the two that have had to give way, and of which words are missing now. */
export function findLosers({ base, earlier, later }: NoteSides, joined: NoteItem): NoteItem[] {
  const isChanged = (field: 'title' | 'content') =>
    [base[field], later[field]].every((value) => value !== earlier[field]) && base[field] !== later[field];
  const losesTitle = (side: NoteItem) => isChanged('title') && side.title !== joined.title;
  const losesText = (side: NoteItem) =>
    isChanged('content') && (side === earlier || lacksPieces(joined, side));
  return [earlier, later].filter((side) => losesTitle(side) || losesText(side));
}

/** Whether both have changed the same line or the same shape, so that the user may want to decide. */
export function collide(type: NoteType, states: States<string>): boolean {
  return type === 'whiteboard' ? changeSameShape(states) : changeSameWords(states);
}
