/*
 * Moves one picture at a time between a local path and the account's root folder over WebDAV. An
 * upload first makes sure that the remote folders exist, then reads the local file and sends it
 * with PUT; a download fetches with GET and writes the result locally. Both log a failure and
 * throw it on, so the caller has to handle it.
 */
import { readFile } from 'node:fs/promises';
import { errorMessage } from '../../../../common/errorMessage';
import { writeFileAtomic } from '../../../utils/files/atomicFile';
import type { SyncAccount } from '../connectPayload';
import { isNotFound, isRefusedWith } from '../webdav/errors';
import { sendRequest } from '../webdav/sendRequest';

/**
 * Parents stand before their children, because MKCOL creates one level only and the loop follows
 * this order.
 */
const FOLDERS = ['', 'images/', 'images/whiteboard/', 'images/whiteboard-preview/', 'wallpaper/'];
const TIME_LIMITS = { query: 5000, folder: 10_000, transfer: 30_000 } as const;

/** Single pictures, on request. Somebody is waiting for each, so none queues behind a pass or is tried again. */
export class ImageTransfer {
  /**
   * Spares later uploads the query for each folder, until one upload fails.
   */
  private areDirectoriesEnsured = false;

  constructor(private readonly account: SyncAccount) {}

  async uploadImage(localPath: string, relativePath: string): Promise<void> {
    try {
      await this.ensureImageDirectories();
      const path = this.account.rootPath + relativePath;
      const headers = { 'Content-Type': 'application/octet-stream' };
      const body = await readFile(localPath);
      await sendRequest(this.account, { method: 'PUT', path, headers, body }, TIME_LIMITS.transfer);
      console.log(`[V3图片同步] 上传成功: ${relativePath}`);
    } catch (error) {
      this.areDirectoriesEnsured = false; // Somebody may have deleted them.
      console.error(`[V3图片同步] 上传失败: ${relativePath}`, errorMessage(error));
      throw error;
    }
  }

  async downloadImage(relativePath: string, localPath: string): Promise<void> {
    try {
      const path = this.account.rootPath + relativePath;
      const { body } = await sendRequest(this.account, { method: 'GET', path }, TIME_LIMITS.transfer);
      // A failed request throws before this step, so the local file stays untouched.
      await writeFileAtomic(localPath, body);
      console.log(`[V3图片同步] 下载成功: ${relativePath}`);
    } catch (error) {
      console.error(`[V3图片同步] 下载失败: ${relativePath}`, error);
      throw error;
    }
  }

  private async ensureImageDirectories(): Promise<void> {
    if (this.areDirectoriesEnsured) return;
    for (const folder of FOLDERS) {
      const path = this.account.rootPath + folder;
      if (await this.isMissing(path)) await this.create(path);
    }
    // Set only after the whole loop, so a failure halfway makes the next upload check every folder
    // again.
    this.areDirectoriesEnsured = true;
    console.log('[V3图片同步] 图片目录结构已确保');
  }

  /** Any other trouble is left for the upload to report. */
  private isMissing(path: string): Promise<boolean> {
    const query = { method: 'PROPFIND', path, headers: { Depth: '0' } } as const;
    // The error goes straight to `isNotFound`: what it accepts resolves to true and leads to
    // MKCOL, and what it turns down resolves to false, so nothing is created.
    return sendRequest(this.account, query, TIME_LIMITS.query).then(() => false, isNotFound);
  }

  private async create(path: string): Promise<void> {
    try {
      await sendRequest(this.account, { method: 'MKCOL', path }, TIME_LIMITS.folder);
      console.log(`[V3图片同步] 创建目录: ${path}`);
    } catch (error) {
      if (isRefusedWith(error, 409)) return console.log(`[V3图片同步] 目录已存在: ${path}`);
      console.error(`[V3图片同步] 创建目录失败: ${path}`, errorMessage(error));
      throw error;
    }
  }
}
