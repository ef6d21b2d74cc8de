import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { readFile, unlink } from 'node:fs/promises';
import path from 'node:path';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { readPlainFile } from '../../utils/files/readPlainFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { isSupportedImageType, toDataUrl } from './imageTypes';
import { isMissingFile } from './isMissingFile';

const SAVING_FAILED = '保存图片失败';
const NOT_FOUND = '图片文件不存在';

/** The pictures of notes. Notes name them by their path `images/<file>`. */
export class ImageService {
  private readonly folder: string;

  constructor(
    folder = path.join(getUserDataPath(), 'images'),
    private readonly now = Date.now,
  ) {
    this.folder = path.resolve(folder);
    mkdirSync(path.join(this.folder, 'whiteboard'), { recursive: true });
  }

  /** Of the given name only the extension is kept. */
  async saveImage(bytes: Uint8Array, fileName: string): Promise<string> {
    try {
      return await this.store(bytes, fileName);
    } catch (error) {
      console.error('保存图片失败:', error);
      throw new Error(SAVING_FAILED, { cause: error });
    }
  }

  /** Copies a file from anywhere. */
  async saveImageFromPath(sourcePath: string, fileName: string): Promise<string> {
    try {
      return await this.store(await readPlainFile(sourcePath), fileName);
    } catch (error) {
      console.error('从路径保存图片失败:', error);
      throw new Error(SAVING_FAILED, { cause: error });
    }
  }

  /** Where a stored picture lies, whether it is there or not. Fails for a path that leaves the folder. */
  getImagePath(relativePath: string): string {
    const insidePath = relativePath.replace(/^\/+/, '').replace(/^images\/+/, '');
    const imagePath = path.resolve(this.folder, insidePath);
    if (imagePath !== this.folder && !imagePath.startsWith(this.folder + path.sep)) {
      throw new Error(NOT_FOUND);
    }
    return imagePath;
  }

  /** The picture as a data URL. */
  async getBase64(relativePath: string): Promise<string> {
    try {
      const imagePath = this.getImagePath(relativePath);
      return toDataUrl(imagePath, await readFile(imagePath));
    } catch (error) {
      console.error('获取图片base64失败:', error);
      throw isMissingFile(error) ? new Error(NOT_FOUND, { cause: error }) : error;
    }
  }

  /** Tells whether a file was deleted; it never fails. */
  async deleteImage(relativePath: string): Promise<boolean> {
    try {
      await unlink(this.getImagePath(relativePath));
      return true;
    } catch (error) {
      if (!isMissingFile(error)) console.error('删除图片失败:', error);
      return false;
    }
  }

  isSupportedImageType(fileName: string): boolean {
    return isSupportedImageType(fileName);
  }

  private async store(bytes: Uint8Array, originalName: string): Promise<string> {
    if (bytes.length === 0) throw new Error('图片内容为空');
    const extension = path.extname(originalName).toLowerCase();
    const name = `${this.now()}_${randomBytes(16).toString('hex')}${extension}`;
    await writeFileAtomic(path.join(this.folder, name), bytes);
    return `images/${name}`;
  }
}
