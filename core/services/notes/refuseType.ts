import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { sceneElements } from '../../utils/sceneElements';

/** Why a note can't become one of another kind: nobody could open a whiteboard made of words, or read one as words. */
export function refuseType(
  note: Pick<NoteRecord, 'note_type' | 'content'>,
  { note_type = note.note_type, content }: NoteColumnChanges,
): string | undefined {
  if (note_type === note.note_type) return undefined;
  if (note_type === 'whiteboard') {
    const drawing = content ?? note.content;
    if (drawing && !sceneElements(drawing)) return '笔记的内容是文本，不是画布数据，不能改为画布';
  } else if (content === undefined && sceneElements(note.content)) {
    return '笔记的内容是画布数据，不能直接改为文本笔记';
  }
  return undefined;
}

/** Programs beside the user see a whiteboard as one more text, to which a line can be added. */
export function refuseWords(
  note: Pick<NoteRecord, 'note_type' | 'content'>,
  { note_type = note.note_type, content = note.content }: NoteColumnChanges,
): string | undefined {
  if (note_type !== 'whiteboard' || content === note.content || sceneElements(content)) return undefined;
  return '这是画布笔记，内容必须是画布数据，不能用文本覆盖';
}
