import type { Editor } from '@tiptap/core';
import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob } from '../../api/images/imageFileFromBlob';
import { notifyFailure } from '../../ui/notify/notify';
import { keepDrawnSize, type Size } from '../../utils/dom/drawnSizes';
import { readBytes } from '../../utils/media/readBytes';
import { InsertionPlace } from './InsertionPlace';

const uploadsByEditor = new WeakMap<Editor, Uploads>();

export function uploadsOf(editor: Editor): Uploads {
  const uploads = uploadsByEditor.get(editor) ?? new Uploads(editor);
  uploadsByEditor.set(editor, uploads);
  return uploads;
}

export function isImageFile(file: File): boolean {
  return file.type.startsWith('image/');
}

/** Stores the files that come into an editor, and inserts a reference to each. */
class Uploads {
  private readonly pending = new Set<Promise<unknown>>();
  private imageFailure?: { readonly error: unknown };

  constructor(private readonly editor: Editor) {}

  /** Without a position it takes the place of the selection. Never rejects: the user is told of a failure. */
  saveImageFile(file: File, position?: number): Promise<void> {
    this.imageFailure = undefined;
    return this.save(position, storeImage(file), (error) => {
      this.recordImageFailure(error);
      console.error('[WYSIWYGEditor] 图片保存失败:', error);
      notifyFailure(error, '图片保存失败');
    });
  }

  /** Never rejects: the user is told of a failure. */
  saveAttachmentFile(file: File, position = this.editor.state.selection.from): Promise<void> {
    return this.save(position, storeAttachment(file), (error) => {
      console.error('[WYSIWYGEditor] 附件保存失败:', error);
      notifyFailure(error, '附件保存失败');
    });
  }

  /** Whoever saves the text waits for this upload too. */
  trackUpload<Result>(upload: Promise<Result>): Promise<Result> {
    const forget = () => this.pending.delete(upload);
    this.pending.add(upload);
    upload.then(forget, forget);
    return upload;
  }

  get areRunning(): boolean {
    return this.pending.size > 0;
  }

  recordImageFailure(error: unknown): void {
    this.imageFailure = { error };
  }

  /** Also waits for the uploads that start meanwhile. */
  async settle(): Promise<void> {
    while (this.pending.size > 0) await Promise.allSettled(this.pending);
  }

  /** Rejects once with the last failure to store a picture. */
  async flushUploads(): Promise<void> {
    await this.settle();
    const failure = this.imageFailure;
    this.imageFailure = undefined;
    if (failure) throw failure.error;
  }

  private save(position: number | undefined, storing: Promise<StoredFile>, report: (error: unknown) => void) {
    const place = new InsertionPlace(this.editor, position);
    const inserting = storing.then((attrs) => place.insert({ type: 'image', attrs }));
    return this.trackUpload(inserting.catch(report).finally(() => place.release()));
  }
}

/** A note shows every stored file as an image: its view tells pictures, recordings and attachments apart. */
interface StoredFile {
  readonly src: string;
  readonly alt: string;
}

async function storeImage(file: File): Promise<StoredFile> {
  const name = imageFileFromBlob(file);
  const size = measureImage(file);
  const src = await imageAPI.saveFromBuffer(await readBytes(file), name);
  keepDrawnSize(src, await size);
  return { src, alt: name };
}

/** With this, a picture takes its whole room in the text at once. One that can't be measured takes it when it is drawn. */
async function measureImage(file: File): Promise<Size> {
  try {
    const bitmap = await createImageBitmap(file);
    const size = [bitmap.width, bitmap.height] as const;
    bitmap.close();
    return size;
  } catch {
    return [0, 0];
  }
}

async function storeAttachment(file: File): Promise<StoredFile> {
  const name = file.name || `attachment_${Date.now()}`;
  const answer = await requireBridge().attachments.saveFromBuffer(await readBytes(file), name);
  if (!answer.success || !answer.data?.relativePath) throw new Error(answer.success ? '' : answer.error);
  return { src: answer.data.relativePath, alt: (answer.data.displayName || name).replace(/[[\]]/g, '') };
}
