import { toPageAddress } from '../../../../common/addresses';
import type {
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImage,
} from '../../../../common/types/notes/whiteboard';
import type { PhotoData } from './photoWorker';
import scriptAddress from './photoWorker?worker&url';
import { keepSmallCopy } from './smallCopies';
import { isStored, toStoredAddress } from './storedPictures';

export interface LoadedPicture {
  readonly picture: WhiteboardImage;
  /** Of a photo. */
  readonly image?: HTMLImageElement;
}

const AT_ONCE = 4;

/**
 * Reads and decodes stored photos beside the window, which would stand still for half a second with each. Leaves out what
 * can't be read so. Answers a few at a time, as the board is drawn anew for each answer.
 */
export async function* readPhotos(fileMap: WhiteboardFileMap): AsyncGenerator<readonly LoadedPicture[]> {
  const photos = Object.entries(fileMap).flatMap(([id, entry]) =>
    isStored(entry) && entry.mimeType !== 'image/svg+xml' ? [{ id, ...entry }] : [],
  );
  const lanes = photos.slice(0, AT_ONCE).map(() => new Lane());
  try {
    const readings = photos.map((photo, index) => lanes[index % lanes.length]?.read(photo));
    for (let read = 0; read < readings.length; read += AT_ONCE) {
      const some = await Promise.all(readings.slice(read, read + AT_ONCE));
      yield some.filter((photo) => photo !== undefined);
    }
  } finally {
    for (const lane of lanes) lane.close();
  }
}

/** Reads one photo after the other: a decoded one takes much memory. */
class Lane {
  private readonly worker = new Worker(scriptAddress, { type: 'module' });
  private last: Promise<unknown> = Promise.resolve();

  read({ id, fileName, mimeType, created }: WhiteboardFileRef & { readonly id: string }) {
    const reading = this.last.then(async (): Promise<LoadedPicture | undefined> => {
      const data = await this.ask(toPageAddress(toStoredAddress(fileName)));
      const image = data && (await showFile(data.file));
      if (!image) return undefined;
      keepSmallCopy(image, data.smallCopy);
      return { picture: { id, mimeType, created, dataURL: data.dataURL }, image };
    });
    this.last = reading;
    return reading;
  }

  close(): void {
    this.worker.terminate();
  }

  private ask(address: string): Promise<PhotoData | undefined> {
    return new Promise((resolve) => {
      this.worker.onmessage = ({ data }: MessageEvent<PhotoData | undefined>) => resolve(data);
      this.worker.onerror = () => resolve(undefined);
      this.worker.postMessage(address);
    });
  }
}

async function showFile(file: Blob): Promise<HTMLImageElement | undefined> {
  const image = new Image();
  const isRead = new Promise<boolean>((resolve) => {
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
  });
  image.src = URL.createObjectURL(file);
  const isWhole = await isRead;
  URL.revokeObjectURL(image.src);
  return isWhole ? image : undefined;
}
