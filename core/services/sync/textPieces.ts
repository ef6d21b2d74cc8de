import type { NoteSnapshot } from '../../dao/notes/versions';
import { sceneElements } from '../../utils/sceneElements';

type Text = Pick<NoteSnapshot, 'content' | 'note_type'>;

/** Whether `other` has something that `text` lacks. What stands in `known` too doesn't count. */
export function lacksPieces(text: Text, other: Text, known?: Text): boolean {
  const safe = new Set([...(known ? toPieces(known) : []), ...toPieces(text)]);
  return toPieces(other).some((piece) => !safe.has(piece) && !text.content.includes(piece));
}

/** What `text` lacks of `other`. */
export function findLostPieces(text: Text, other: Text): string[] {
  const kept = new Set(toPieces(text));
  return toPieces(other).filter((piece) => !kept.has(piece));
}

/** The lines of a text, or the elements of a drawing. The numbers of a list change with each item above them. */
function toPieces({ content, note_type }: Text): string[] {
  const elements = note_type === 'whiteboard' ? sceneElements(content) : undefined;
  return (
    elements?.map((one) => JSON.stringify(one)) ??
    content.split('\n').map((line) => line.trim().replace(/^\d+[.)]\s+/, ''))
  );
}
