import { readFile } from 'node:fs/promises';
import { errorMessage } from '../../../../../common/errorMessage';
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { findFileToSend } from '../assets/files';
import { extractAttachmentReferences, extractImageReferences } from '../assets/references';
import type { Pass } from '../Pass';
import { inRoot, notePath } from '../remoteFolder';

/** All at once; the client limits the requests. A note that fails holds up none of the others. */
export async function uploadAllNotes(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  const failures = new Map<NoteItem, unknown>();
  const attemptEach = (some: readonly NoteItem[], work: (note: NoteItem) => Promise<unknown>) =>
    Promise.all(some.map((note) => work(note).catch((error: unknown) => failures.set(note, error))));

  const missing: NoteItem[] = [];
  await attemptEach(notes, async (note) => (await needsUpload(pass, note)) && missing.push(note));
  pass.sent.record(missing.map((note) => ({ path: notePath(pass, note), text: note.content })));
  await attemptEach(missing, (note) => pass.client.uploadText(notePath(pass, note), note.content));

  const failed = notes.find((note) => failures.has(note));
  if (failed) throw failures.get(failed);
  return notes.length;
}

export async function uploadAllNoteImages(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  const images = new Set(
    notes.flatMap((note) => extractImageReferences(note.content, note.note_type, pass.log)),
  );
  if (images.size > 0) pass.log.info(`[Init] 发现 ${images.size} 个图片需要上传`);
  return uploadFiles(pass, images, '图片', '[Init Images]');
}

export function uploadAllNoteAttachments(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  const files = new Set(notes.flatMap((note) => extractAttachmentReferences(note.content, note.note_type)));
  return uploadFiles(pass, files, '附件', '[Init Attachments]');
}

async function needsUpload(pass: Pass, note: NoteItem): Promise<boolean> {
  const path = notePath(pass, note);
  if (!(await pass.client.exists(path))) return true;
  const text = await pass.client.downloadText(path);
  if (text === note.content) {
    pass.log.info(`[Init] 云端已有相同笔记，跳过: ${note.id}`);
    return false;
  }
  if (pass.sent.isOwn(path, text)) return true;
  throw new Error(`云端索引缺失且笔记内容不同：${note.id}，已保留双方内容`);
}

async function uploadFiles(pass: Pass, assets: Iterable<string>, kind: '图片' | '附件', tag: string) {
  let uploaded = 0;
  for (const asset of assets) {
    try {
      const file = await findFileToSend(pass, asset, kind);
      if (!file) continue;
      const path = inRoot(pass, asset);
      pass.sent.record([{ path }]);
      await pass.client.uploadBinary(path, await readFile(file));
      pass.sent.forget([path]);
      uploaded += 1;
    } catch (error) {
      pass.log.info(`${tag} 上传失败: ${asset}, ${errorMessage(error)}`);
      throw error;
    }
  }
  return uploaded;
}
