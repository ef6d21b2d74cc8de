/*
 * Stores a finished document as an ordinary note, refusing blank content, and reports the id under
 * two keys. The other tool writes nothing: it tells the model to do long writing in the chat.
 */
import { textOf } from '../../../../utils/givenValues';
import type { Tools } from '../types';

export const documentTools: Tools = {
  save_document(args, { noteDAO }) {
    const title = textOf(args.title).trim() || '未命名文档';
    const content = textOf(args.content);
    if (content.trim() === '') return { success: false, error: '文档内容为空' };
    const { id } = noteDAO.create({ title, content, tags: '', category: '' });
    return { success: true, noteId: id, note_id: id, title, message: `已保存为笔记《${title}》` };
  },

  /** Older conversations still name it. */
  write_long_document() {
    return { success: false, error: '长文写作已改为由 AI 直接分段写作，请在对话里让 AI 重新写一次' };
  },
};
