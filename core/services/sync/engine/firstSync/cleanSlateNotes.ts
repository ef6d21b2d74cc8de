import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { errorMessage } from '../../../../../common/errorMessage';
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import { downloadTextIfThere } from '../../RemoteClient';
import { DeadLinkError, localFile } from '../assets/files';
import { extractAttachmentReferences, extractImageReferences } from '../assets/references';
import { refuseDeadLinks } from '../assets/textAssets';
import type { Pass } from '../Pass';
import { inRoot, listFiles, listNoteFiles, notePath } from '../remoteFolder';

/** The reasons why some notes can't be sent yet, by their ids. Any other failure ends the filling. */
export async function findDeadLinks(
  pass: Pass,
  notes: Iterable<NoteItem>,
): Promise<ReadonlyMap<string, string>> {
  const reasons = new Map<string, string>();
  const check = async (note: NoteItem) => {
    try {
      await refuseDeadLinks(pass, note);
    } catch (error) {
      if (!(error instanceof DeadLinkError)) throw error;
      reasons.set(note.id, error.message);
    }
  };
  await Promise.all([...notes].map(check));
  return reasons;
}

/** All at once; the client limits the requests. A note that fails holds up none of the others. */
export async function uploadAllNotes(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  if (notes.length === 0) return 0;
  const failures = new Map<NoteItem, unknown>();
  const attemptEach = (some: readonly NoteItem[], work: (note: NoteItem) => Promise<unknown>) =>
    Promise.all(some.map((note) => work(note).catch((error: unknown) => failures.set(note, error))));

  const listed = new Set(await listNoteFiles(pass));
  const missing: NoteItem[] = [];
  await attemptEach(notes, async (note) => (await needsUpload(pass, note, listed)) && missing.push(note));
  const toSending = (note: NoteItem) => ({ path: notePath(pass, note), text: note.content });
  pass.sent.record(missing.map(toSending));
  await attemptEach(missing, async (note) => {
    await pass.client.uploadText(notePath(pass, note), note.content);
    pass.sent.confirm(toSending(note));
    pass.strays.forget(notePath(pass, note));
  });

  const failed = notes.find((note) => failures.has(note));
  if (failed) throw failures.get(failed);
  return notes.length;
}

/** A picture never changes under its name, so those that an earlier attempt has sent need not go again. */
export async function uploadAllNoteImages(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  const images = new Set(
    notes.flatMap((note) => extractImageReferences(note.content, note.note_type, pass.log)),
  );
  if (images.size > 0) pass.log.info(`[Init] 发现 ${images.size} 个图片需要上传`);
  const arrived = await findArrived(pass, images);
  const missing = [...images].filter((image) => !arrived.has(image));
  return arrived.size + (await uploadFiles(pass, missing, '[Init Images]'));
}

export function uploadAllNoteAttachments(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  const files = new Set(notes.flatMap((note) => extractAttachmentReferences(note.content, note.note_type)));
  return uploadFiles(pass, files, '[Init Attachments]');
}

async function findArrived(pass: Pass, images: Iterable<string>): Promise<ReadonlySet<string>> {
  const sent = [...images].filter((image) => pass.sent.hasArrived({ path: inRoot(pass, image) }));
  const listed = new Set<string>();
  for (const folder of sent.length > 0 ? ['images/', 'images/whiteboard/'] : []) {
    for (const name of await listFiles(pass, folder)) listed.add(folder + name);
  }
  return new Set(sent.filter((image) => listed.has(undoPercentEscapes(image))));
}

/** Asks for as few files as it can: the provider that counts requests takes hours to answer for some thousand notes. */
async function needsUpload(pass: Pass, note: NoteItem, listed: ReadonlySet<string>): Promise<boolean> {
  if (listed.size === 0) return true;
  const path = notePath(pass, note);
  if (isListed(path, listed) && pass.sent.hasArrived({ path, text: note.content })) return false;
  const text = await downloadTextIfThere(pass.client, path);
  if (text === null) return true;
  if (text === note.content) {
    pass.log.info(`[Init] 云端已有相同笔记，跳过: ${note.id}`);
    return false;
  }
  if (pass.sent.isOwn(path, text)) return true;
  // Where two devices have broken off a filling, each would wait for the other's index.
  if (pass.strays.isAbandoned(path, text, undefined)) {
    pass.storage.keepNoteVersion(note.id, { ...note, content: text });
    return true;
  }
  throw new Error(`云端索引缺失且笔记内容不同：${note.id}，已保留双方内容`);
}

function isListed(path: string, listed: ReadonlySet<string>): boolean {
  return listed.has(undoPercentEscapes(path.slice(path.lastIndexOf('/') + 1)));
}

/** What is not here is on the server, or nobody misses it. No index leads others to half a file yet. */
async function uploadFiles(pass: Pass, assets: Iterable<string>, tag: string): Promise<number> {
  let uploaded = 0;
  for (const asset of assets) {
    const file = localFile(pass, asset);
    if (!existsSync(file)) continue;
    try {
      const path = inRoot(pass, asset);
      pass.sent.record([{ path }]);
      await pass.client.uploadBinary(path, await readFile(file));
      pass.sent.confirm({ path });
      uploaded += 1;
    } catch (error) {
      pass.log.info(`${tag} 上传失败: ${asset}, ${errorMessage(error)}`);
      throw error;
    }
  }
  return uploaded;
}
