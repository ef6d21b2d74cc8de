import type { NoteItem } from '../../../../../common/types/sync/sync';
import type { ListedTodo } from '../../records';
import { isOn, type Pass } from '../Pass';
import { downloadNoteAttachments, uploadNoteAttachments } from './attachments';
import { DeadLinkError, findFileToSend } from './files';
import { downloadNoteImages, uploadNoteImages } from './images';
import { oweAssets } from './pendingAssets';
import { type AssetText, extractAttachmentReferences, extractImageReferences } from './references';

const KINDS = [
  { category: 'images', kind: '图片', extract: extractImageReferences },
  { category: 'attachments', kind: '附件', extract: extractAttachmentReferences },
] as const;

export function listNamedFiles({ content, note_type }: AssetText): string[] {
  return KINDS.flatMap(({ extract }) => extract(content, note_type));
}

/** Fails for a file that the text would miss, as far as its category is on. */
export async function refuseDeadLinks(pass: Pass, text: AssetText): Promise<void> {
  for (const { category, kind, extract } of KINDS) {
    const files = isOn(pass, category) ? extract(text.content, text.note_type) : [];
    for (const file of files) await findFileToSend(pass, file, kind, text);
  }
}

/** The files that a text names, as far as their categories are on. */
export async function uploadAssets(pass: Pass, text: AssetText): Promise<void> {
  if (isOn(pass, 'images')) await uploadNoteImages(pass, text);
  if (isOn(pass, 'attachments')) await uploadNoteAttachments(pass, text);
}

/** A text that was taken from the history, or written anew, may name files that have never come here. */
export async function exchangeNoteAssets(pass: Pass, note: NoteItem): Promise<void> {
  await uploadAssets(pass, note);
  await downloadAssets(pass, note).catch(() => oweAssets(pass, note.id));
}

/** For a text that only the history shows. What fails comes once the user restores it. */
export async function downloadVersionAssets(pass: Pass, text: AssetText): Promise<void> {
  await downloadAssets(pass, text).catch((error) => pass.log.error('历史版本的附件下载失败', error));
}

export async function downloadAssets(pass: Pass, text: AssetText): Promise<void> {
  if (isOn(pass, 'images')) await downloadNoteImages(pass, text);
  if (isOn(pass, 'attachments')) await downloadNoteAttachments(pass, text);
}

export async function uploadTodoAssets(pass: Pass, todos: readonly ListedTodo[]): Promise<void> {
  const descriptions = readDescriptions(todos);
  try {
    await uploadAssets(pass, join(descriptions));
  } catch (error) {
    // Fails in the name of the todo that has the link.
    if (error instanceof DeadLinkError) for (const text of descriptions) await refuseDeadLinks(pass, text);
    throw error;
  }
}

export function downloadTodoAssets(pass: Pass, todos: readonly ListedTodo[]): Promise<void> {
  return downloadAssets(pass, join(readDescriptions(todos)));
}

function readDescriptions(todos: readonly ListedTodo[]): AssetText[] {
  return todos
    .filter((todo) => !todo.is_deleted)
    .map(({ content, description }) => toText(String(content ?? ''), String(description ?? '')));
}

function join(texts: readonly AssetText[]): AssetText {
  return toText('', texts.map(({ content }) => content).join('\n\n'));
}

function toText(title: string, content: string): AssetText {
  return { title, content, note_type: 'todo' };
}
