import { descendants, type XmlElement } from '../../../../utils/xml';
import { noteMark } from '../../textUtils';
import { odfInline } from './odfInline';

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

/** Takes the comments out of the text, and answers what they say. */
export function takeComments(body: XmlElement): string {
  const comments = descendants(body, 'annotation');
  for (const comment of comments) comment.parentNode?.removeChild(comment);
  return comments.flatMap((comment) => descendants(comment, 'p').map(odfInline)).join('\n');
}
