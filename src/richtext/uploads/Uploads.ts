import type { Editor } from '@tiptap/core';
import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob, isShownPicture } from '../../api/images/imageFileFromBlob';
import { fileLabel } from '../../markdown/paste/imageMarkdown';
import { storeEach } from '../../markdown/paste/storeEach';
import { storeAttachment } from '../../markdown/paste/storeFile';
import { keepDrawnSize, type Size } from '../../utils/dom/drawnSizes';
import { readBytes } from '../../utils/media/readBytes';
import { InsertionPlace } from './InsertionPlace';

const uploadsByEditor = new WeakMap<Editor, Uploads>();

export function uploadsOf(editor: Editor): Uploads {
  const uploads = uploadsByEditor.get(editor) ?? new Uploads(editor);
  uploadsByEditor.set(editor, uploads);
  return uploads;
}

/** Stores the files that come into an editor, and inserts a reference to each. */
class Uploads {
  private readonly pending = new Set<Promise<unknown>>();
  private imageFailure?: { readonly error: unknown };

  constructor(private readonly editor: Editor) {}

  /**
   * They stand one after the other. Without a position, pictures take the place of the selection, and other files stand before
   * it. Never rejects: the user is told of what can't be stored.
   */
  saveFiles(files: readonly File[], position?: number): Promise<void> {
    const { from } = this.editor.state.selection;
    const place = new InsertionPlace(
      this.editor,
      position ?? (files.every(isShownPicture) ? undefined : from),
    );
    return this.trackUpload(this.save(files, place));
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

  private async save(files: readonly File[], place: InsertionPlace): Promise<void> {
    const store = (file: File) => (isShownPicture(file) ? this.storeImage(file) : attach(file));
    const stored = await storeEach(files, store);
    if (stored.length > 0) await place.insert(stored.map((attrs) => ({ type: 'image', attrs })));
    place.release();
  }

  private async storeImage(file: File): Promise<StoredFile> {
    this.imageFailure = undefined;
    try {
      return await storeImage(file);
    } catch (error) {
      this.recordImageFailure(error);
      throw error;
    }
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
  // Every pasted screenshot is called "image.png".
  return { src, alt: file.name && file.name !== 'image.png' ? fileLabel(file.name) : name };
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

async function attach(file: File): Promise<StoredFile> {
  const { relativePath, displayName } = await storeAttachment(file, file.name || `attachment_${Date.now()}`);
  return { src: relativePath, alt: displayName };
}
