import type { NoteItem } from '../../../../../common/types/sync/sync';
import type { ListedTodo } from '../../records';
import { isOn, type Pass } from '../Pass';
import { downloadNoteAttachments, uploadNoteAttachments } from './attachments';
import { downloadNoteImages, uploadNoteImages } from './images';
import { extractAttachmentReferences, extractImageReferences } from './references';

type Text = Pick<NoteItem, 'content' | 'note_type'>;

export function namesFiles({ content, note_type }: Text): boolean {
  return [extractImageReferences, extractAttachmentReferences].some(
    (extract) => extract(content, note_type).length > 0,
  );
}

/** The files that a text names, as far as their categories are on. */
export async function uploadAssets(pass: Pass, { content, note_type }: Text): Promise<void> {
  if (isOn(pass, 'images')) await uploadNoteImages(pass, content, note_type);
  if (isOn(pass, 'attachments')) await uploadNoteAttachments(pass, content, note_type);
}

export async function downloadAssets(pass: Pass, { content, note_type }: Text): Promise<void> {
  if (isOn(pass, 'images')) await downloadNoteImages(pass, content, note_type);
  if (isOn(pass, 'attachments')) await downloadNoteAttachments(pass, content, note_type);
}

export function uploadTodoAssets(pass: Pass, todos: readonly ListedTodo[]): Promise<void> {
  return uploadAssets(pass, joinDescriptions(todos));
}

export function downloadTodoAssets(pass: Pass, todos: readonly ListedTodo[]): Promise<void> {
  return downloadAssets(pass, joinDescriptions(todos));
}

function joinDescriptions(todos: readonly ListedTodo[]): Text {
  const descriptions = todos.filter((todo) => !todo.is_deleted).map((todo) => todo.description ?? '');
  return { content: descriptions.join('\n\n'), note_type: 'markdown' };
}
