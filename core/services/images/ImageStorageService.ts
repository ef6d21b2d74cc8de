import { mkdir, readdir, readFile, rm, stat } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type {
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImage,
  WhiteboardImages,
  WhiteboardStorageStats,
} from '../../../common/types/notes/whiteboard';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { logged } from '../attempt';
import { getMimeType, toDataUrl } from './imageTypes';
import { isMissingFile } from './isMissingFile';
import { toMegabytes } from './megabytes';
import { readWhiteboardPicture } from './whiteboardPicture';

/** The pictures of whiteboards, each stored once under a name that follows from its content. */
export class ImageStorageService {
  private readonly whiteboardFolder: string;
  private isPrepared = false;

  constructor(
    private readonly imagesFolder = path.join(getUserDataPath(), 'images'),
    private readonly now = Date.now,
  ) {
    this.whiteboardFolder = path.resolve(imagesFolder, 'whiteboard');
  }

  /** Every operation calls it. */
  async initialize(): Promise<void> {
    if (this.isPrepared) return;
    return logged('初始化图片存储目录', async () => {
      await mkdir(this.whiteboardFolder, { recursive: true });
      this.isPrepared = true;
    });
  }

  /** Answers the name of the file. It follows from the content: the whiteboard's own id for the picture plays no part. */
  async saveWhiteboardImage(_fileId: string, dataURL: string): Promise<string> {
    return logged('保存画布图片', async () => {
      await this.initialize();
      const { fileName, bytes } = readWhiteboardPicture(dataURL);
      if (bytes.length === 0) throw new Error('画布图片内容为空');
      const file = path.join(this.whiteboardFolder, fileName);
      if (await holdsExactly(file, bytes)) return fileName;

      await writeFileAtomic(file, bytes);
      console.log(`画布图片已保存: ${fileName} (${(bytes.length / 1024).toFixed(2)} KB)`);
      return fileName;
    });
  }

  /** Fails as a whole when one of them can't be stored; the others stay for the next attempt. */
  async saveWhiteboardImages(images: WhiteboardImages): Promise<Readonly<Record<string, WhiteboardFileRef>>> {
    const failures: string[] = [];
    const save = async ([fileId, { dataURL, mimeType, created }]: [string, WhiteboardImage]) => {
      try {
        const fileName = await this.saveWhiteboardImage(fileId, dataURL);
        return [[fileId, { fileName, mimeType, created: created ?? this.now() }] as const];
      } catch (error) {
        console.error(`保存图片失败 (${fileId}):`, error);
        failures.push(`${fileId}: ${errorMessage(error)}`);
        return [];
      }
    };
    const present = Object.entries(images).filter(([, { dataURL }]) => dataURL);
    const saved = (await Promise.all(present.map(save))).flat();
    if (failures.length > 0) {
      throw new Error(`画布图片保存失败（${failures.length} 个）：${failures.join('；')}`);
    }
    console.log(`批量保存完成: ${saved.length} 个图片`);
    return Object.fromEntries(saved);
  }

  /** As a data URL. */
  async loadWhiteboardImage(fileName: string): Promise<string> {
    try {
      await this.initialize();
      return toDataUrl(fileName, await readFile(this.locate(fileName)));
    } catch (error) {
      console.error('加载画布图片失败:', fileName, error);
      throw error;
    }
  }

  /** Leaves out those whose file can't be read. */
  async loadWhiteboardImages(fileMap: WhiteboardFileMap): Promise<WhiteboardImages> {
    const load = async ([id, entry]: [string, WhiteboardFileRef | WhiteboardImage]) => {
      const created = entry.created ?? this.now();
      if (isEmbedded(entry)) return [[id, { ...entry, id, created }] as const];
      try {
        const dataURL = await this.loadWhiteboardImage(entry.fileName);
        const mimeType = entry.mimeType || getMimeType(entry.fileName);
        return [[id, { mimeType, id, dataURL, created }] as const];
      } catch (error) {
        console.error(`加载图片失败 (${id}):`, error);
        return [];
      }
    };
    const loaded = (await Promise.all(Object.entries(fileMap).map(load))).flat();
    console.log(`批量加载完成: ${loaded.length} 个图片`);
    return Object.fromEntries(loaded);
  }

  /** Never fails. Other whiteboards that show the same picture lose it too. */
  async deleteWhiteboardImage(fileName: string): Promise<void> {
    try {
      await this.initialize();
      await rm(this.locate(fileName), { force: true });
      console.log(`图片已删除: ${fileName}`);
    } catch (error) {
      console.error('删除图片失败:', fileName, error);
    }
  }

  async deleteWhiteboardImages(fileMap: WhiteboardFileMap): Promise<void> {
    const names = Object.values(fileMap).flatMap((entry) => ('fileName' in entry ? [entry.fileName] : []));
    await Promise.all(names.map((name) => this.deleteWhiteboardImage(name)));
    console.log(`批量删除完成: ${names.length} 个图片`);
  }

  async getStorageStats(): Promise<WhiteboardStorageStats> {
    return logged('获取存储统计', async () => {
      await this.initialize();
      const names = await readdir(this.whiteboardFolder);
      const sizes = await Promise.all(names.map((name) => readSize(path.join(this.whiteboardFolder, name))));
      const present = sizes.filter((size) => size !== undefined);
      const totalSize = present.reduce((total, size) => total + size, 0);
      return {
        totalFiles: present.length,
        totalSize,
        totalSizeMB: toMegabytes(totalSize).toFixed(2),
        storageDir: this.imagesFolder,
        whiteboardDir: this.whiteboardFolder,
      };
    });
  }

  /** Names come from pages and from notes that other devices wrote: none may lead out of the folder. */
  private locate(fileName: string): string {
    const file = path.resolve(this.whiteboardFolder, fileName);
    if (path.dirname(file) !== this.whiteboardFolder) throw new Error('画布图片文件名不合法');
    return file;
  }
}

/** Whiteboards of older versions hold the pictures themselves. */
function isEmbedded(entry: WhiteboardFileRef | WhiteboardImage): entry is WhiteboardImage {
  return 'dataURL' in entry && entry.dataURL !== '';
}

async function holdsExactly(file: string, bytes: Buffer): Promise<boolean> {
  try {
    return bytes.equals(await readFile(file));
  } catch (error) {
    if (isMissingFile(error)) return false;
    throw error;
  }
}

/** Undefined for a file that has gone since the folder was listed, as the temporary file of a save does. */
async function readSize(file: string): Promise<number | undefined> {
  try {
    return (await stat(file)).size;
  } catch (error) {
    if (isMissingFile(error)) return undefined;
    throw error;
  }
}

let instance: ImageStorageService | undefined;

/** The one store of this process. */
export function getInstance(): ImageStorageService {
  instance ??= new ImageStorageService();
  return instance;
}
