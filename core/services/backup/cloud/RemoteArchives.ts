import { errorMessage } from '../../../../common/errorMessage';
import { decryptValue, isUnreadable, UNREADABLE_SECRET } from '../../../utils/secrets/secureValue';
import { isNotFound } from '../../sync/webdav/errors';
import { toFileName } from '../../sync/webdav/toFileName';
import { WebDAVClient } from '../../sync/webdavClient';
import type { StoredTarget } from './storedTarget';

const KEPT = 5;

interface RemoteArchive {
  readonly name: string;
  /** Its device id. */
  readonly computer: string;
  readonly madeAt: number;
}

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

  /** Of all computers, the newest first. */
  async list(): Promise<readonly RemoteArchive[]> {
    const archives = (await this.listNames()).flatMap((name) => readName(name) ?? []);
    return archives.sort((one, other) => other.madeAt - one.madeAt);
  }

  /** Leaves the newest of one device. The one just sent is always among them, even if the clock has been set back. */
  async prune(devicePrefix: string, justSent: string): Promise<void> {
    const earlier = (await this.listNames()).filter(
      (name) => name.startsWith(devicePrefix) && name.endsWith('.zip') && name !== justSent,
    );
    const newestFirst = earlier.sort().reverse();
    for (const name of newestFirst.slice(KEPT - 1))
      await this.client.delete(this.rootPath + toFileName(name));
  }

  private async listNames(): Promise<readonly string[]> {
    // The first backup makes the folder.
    const entries = await this.client.list(this.rootPath).catch((error: unknown) => {
      if (isNotFound(error)) return [];
      throw error;
    });
    return entries
      .filter(({ isDirectory }) => !isDirectory)
      .map(({ href }) => decodeURIComponent(href.slice(href.lastIndexOf('/') + 1)));
  }
}

/** Whatever else lies in the folder is none of ours. */
function readName(name: string): RemoteArchive | undefined {
  const [, computer, day, hours, minutes, seconds] =
    /^Zezar-([\w-]+?)-(\d{4}-\d\d-\d\d)T(\d\d)-(\d\d)-([\d-]+)Z-[\da-f]{6}\.zip$/.exec(name) ?? [];
  if (!computer || !seconds) return undefined;
  return { name, computer, madeAt: Date.parse(`${day}T${hours}:${minutes}:${seconds.replace('-', '.')}Z`) };
}
