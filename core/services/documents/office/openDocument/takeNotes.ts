import { descendants, type XmlElement } from '../../../../utils/xml';
import { noteMark } from '../../textUtils';

/** Leaves a mark in the place of each footnote and endnote, and answers their texts. */
export function takeNotes(body: XmlElement): XmlElement[] {
  // Where changes are recorded, this holds what was deleted.
  for (const changes of descendants(body, 'tracked-changes')) changes.parentNode?.removeChild(changes);
  return descendants(body, 'note').map((note, index) => {
    const [text = note] = descendants(note, 'note-body');
    note.textContent = noteMark(index + 1);
    return text;
  });
}
