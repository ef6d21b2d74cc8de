import { errorMessage } from '../../../../common/errorMessage';
import { decryptValue, isUnreadable, UNREADABLE_SECRET } from '../../../utils/secrets/secureValue';
import { toFileName } from '../../sync/webdav/toFileName';
import { WebDAVClient } from '../../sync/webdavClient';
import type { StoredTarget } from './storedTarget';

const KEPT = 5;

/** The archives in the folder of one target. */
export class RemoteArchives {
  private readonly client: WebDAVClient;
  private readonly rootPath: string;

  constructor({ baseUrl, rootPath, username, password }: StoredTarget) {
    if (isUnreadable(password)) throw new Error(UNREADABLE_SECRET);
    this.client = new WebDAVClient({ baseUrl, username, password: decryptValue(password), retryAttempts: 2 });
    this.rootPath = rootPath;
  }

  async upload(name: string, archive: Uint8Array): Promise<void> {
    await this.client.createDirectoryAndParents(this.rootPath);
    try {
      await this.client.uploadBinary(this.rootPath + name, archive);
    } catch (error) {
      // Some servers keep half a file, which would count among the newest and push a whole one out.
      await this.client.delete(this.rootPath + name).catch((another: unknown) => {
        console.warn('[CloudBackup] 清理未完成的上传失败:', errorMessage(another));
      });
      throw error;
    }
  }

  download(name: string): Promise<Buffer> {
    return this.client.downloadBinary(this.rootPath + name);
  }

  /** Leaves the newest of one device. The one just sent is always among them, even if the clock has been set back. */
  async prune(devicePrefix: string, justSent: string): Promise<void> {
    const earlier = (await this.client.list(this.rootPath))
      .filter(({ isDirectory }) => !isDirectory)
      .map(({ href }) => decodeURIComponent(href.slice(href.lastIndexOf('/') + 1)))
      .filter((name) => name.startsWith(devicePrefix) && name.endsWith('.zip') && name !== justSent);
    const newestFirst = earlier.sort().reverse();
    for (const name of newestFirst.slice(KEPT - 1))
      await this.client.delete(this.rootPath + toFileName(name));
  }
}
