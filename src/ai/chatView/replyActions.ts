/*
 * Turns a reply into a note or into the beginning of a follow-up question, and selects a note in
 * the store by its id.
 */
import { cutText, startOfText } from '../../../common/cutText';
import { requireBridge } from '../../api/bridge';
import { useStore } from '../../store/useStore';
import { notifyFailure, notifySuccess } from '../../ui/notify/notify';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';

const TITLE_LENGTH = 40;
const EXCERPT_LENGTH = 500;

export async function saveAsNote(text: string): Promise<void> {
  if (text.trim() === '') return;
  const title = titleOfReply(text);
  try {
    const { webPicturesToLinks } = await import('./webPicturesToLinks');
    const content = webPicturesToLinks(text);
    const answer = await requireBridge().notes.create({ title, content, tags: 'AI', category: 'AI' });
    // A refusal comes back as a value, so it is thrown to end in the same notice as a failed
    // import or reload.
    if (!answer.success) throw new Error(answer.error || '未知原因');
    await useStore.getState().loadNotes();
    notifySuccess(`已保存为笔记：${title}`);
  } catch (error) {
    notifyFailure(error, '保存笔记失败');
  }
}

export function titleOfReply(text: string): string {
  // Trimming first skips blank lines at the top, so the one piece kept has content unless the
  // whole text is blank.
  const [firstLine = ''] = text.trim().split('\n', 1);
  // "#1. Trip" becomes "# 1. Trip", a proper heading that can be stripped. A line of "###" alone
  // leaves nothing, and the fallback is used.
  return startOfText(stripMarkdownToPreviewText(firstLine.replace(/^#+/, '# ')), TITLE_LENGTH) || 'AI 回答';
}

export function followUpOn(text: string): string {
  return `基于这段回答继续深入：\n\n${cutText(text.trim(), EXCERPT_LENGTH)}\n\n`;
}

/** The note is selected for when the user goes back to the notes. */
export function selectSource(noteId: string | number): void {
  useStore.getState().setSelectedNoteId(Number(noteId));
}
