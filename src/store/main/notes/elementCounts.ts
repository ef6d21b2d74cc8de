import { isRecord } from '../../../../common/isRecord';
import type { PageNote } from '../../../../common/types/notes/note';
import { isSameRecord } from './noteList';

type ElementCounts = Readonly<Record<PageNote['id'], number>>;

/** A reload hands over the records that did not change once more: their scenes are not read again. */
const countsOfRecords = new WeakMap<PageNote, number>();

/** How much is drawn on each whiteboard that holds anything. The present counts themselves when they still hold. */
export function countElementsOf(notes: readonly PageNote[], present: ElementCounts): ElementCounts {
  const boards = notes.filter((note) => note.note_type === 'whiteboard' && note.content);
  const counts = Object.fromEntries(boards.map((board) => [board.id, countOnce(board)]));
  return isSameRecord(counts, present) ? present : counts;
}

export function withCount(counts: ElementCounts, id: PageNote['id'], count: number): ElementCounts {
  return counts[id] === count ? counts : { ...counts, [id]: count };
}

/** Nothing for a scene that can't be read. */
export function countElements(content: string): number | undefined {
  try {
    const scene: unknown = JSON.parse(content);
    return isRecord(scene) && Array.isArray(scene.elements) ? scene.elements.length : 0;
  } catch (error) {
    console.error('Failed to parse whiteboard content for element count:', error);
    return undefined;
  }
}

function countOnce(board: PageNote): number {
  const count = countsOfRecords.get(board) ?? countElements(board.content) ?? 0;
  countsOfRecords.set(board, count);
  return count;
}
