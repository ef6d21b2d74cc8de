import { randomInt } from 'node:crypto';
import { dirname } from 'node:path/posix';
import { setTimeout as sleep } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import { PROJECT } from '../../../common/projectAddresses';
import { CodedError } from '../../utils/codedError';
import { isWebPage, WebPageError } from '../../utils/webPage';
import { downloadTextIfThere } from './RemoteClient';
import { Connection, type ConnectionSettings } from './webdav/Connection';
import { CONCURRENT_WRITE, isConcurrentWrite, isNotFound, isRefusedWith } from './webdav/errors';
import { PassRecords } from './webdav/PassRecords';
import { toUrl, type WebDAVReply, type WebDAVRequest } from './webdav/sendRequest';

export type WebDAVConfig = Partial<ConnectionSettings>;

interface ListingEntry {
  /** As the server sent it: escaped, and with the server's own path in front. */
  readonly href: string;
  readonly isDirectory: boolean;
}

/** Behind a proxy that ends TLS or renames the host, many servers take the whole address for one of another server. */
const TARGET_FORMS = ['href', 'pathname'] as const;
type TargetForm = (typeof TARGET_FORMS)[number];

/** What servers and their proxies say to a target that they don't take for their own, or to moving at all. */
const MOVE_REFUSALS = [400, 403, 404, 405, 409, 412, 501, 502] as const;

const JSON_TYPE = 'application/json; charset=utf-8';
const BINARY_TYPE = 'application/octet-stream';
const XML = { 'Content-Type': 'application/xml' } as const;

/**
 * Reads and writes the files of a WebDAV server. During a sync pass it refuses to overwrite or delete what another
 * device has changed since the pass read it. Contents are compared for that: many servers ignore conditions.
 */
export class WebDAVClient {
  readonly baseUrl: string;
  private readonly connection: Connection;
  /** None before the first pass: every write is unconditional then. */
  private pass?: PassRecords;
  /**
   * How this server wants the target of a move to be named. Undetermined until a file is published: where a write in place
   * works after no move did, it was moving that the server refused, and nothing else.
   */
  private targetForm?: TargetForm | 'none';

  constructor(config: WebDAVConfig = {}) {
    const { username = '', password = '', timeout = 30_000, retryAttempts = 3 } = config;
    const { now = Date.now, wait = sleep, patience = 0, whenReceivable } = config;
    const baseUrl = config.baseUrl || PROJECT.defaultWebDav;
    this.baseUrl = baseUrl;
    const settings = { baseUrl, username, password, timeout, retryAttempts, patience, now, wait };
    this.connection = new Connection({ ...settings, whenReceivable });
  }

  /** For the pages: until when a server that counts requests lets none through; 0 when it does. */
  get waitingUntil(): number {
    return this.connection.throttle.waitingUntil;
  }

  stopWaiting(): void {
    this.connection.throttle.stopWaiting();
  }

  abandon(): void {
    this.connection.abandon();
  }

  async testConnection({ isUrgent = false } = {}): Promise<boolean> {
    try {
      // Without the final slash some servers redirect.
      const path = this.baseUrl.endsWith('/') ? '' : '/';
      const headers = { Depth: '0', ...XML };
      const request = { method: 'PROPFIND', path, headers } as const;
      return (await this.connection.request(request, { isUrgent })).status === 207;
    } catch (error) {
      throw new Error(`WebDAV 连接测试失败: ${errorMessage(error)}`, { cause: error });
    }
  }

  beginSync(): void {
    this.pass = new PassRecords();
    this.connection.throttle.allowWaiting();
  }

  async exists(remotePath: string): Promise<boolean> {
    try {
      const path = rooted(remotePath);
      const { status } = await this.connection.request({ method: 'PROPFIND', path, headers: { Depth: '0' } });
      return status === 207;
    } catch (error) {
      if (isRefusedWith(error, 404, 409)) return false;
      throw error;
    }
  }

  async createDirectory(remotePath: string): Promise<void> {
    const path = rooted(remotePath.endsWith('/') ? remotePath : `${remotePath}/`);
    try {
      if (!(await this.exists(path))) await this.connection.request({ method: 'MKCOL', path });
    } catch (error) {
      if (!isRefusedWith(error, 405, 409)) throw error;
    }
  }

  async createDirectoryAndParents(remotePath: string): Promise<void> {
    let folder = '/';
    for (const name of remotePath.split('/').filter(Boolean)) {
      folder += `${name}/`;
      await this.createDirectory(folder);
    }
  }

  async list(remotePath: string, depth = 1): Promise<ListingEntry[]> {
    const path = rooted(remotePath);
    const headers = { Depth: String(depth), ...XML };
    const { body } = await this.connection.request({ method: 'PROPFIND', path, headers });
    const hrefs = [...body.toString().matchAll(/<(?:[\w.-]+:)?href(?:\s[^<>]*)?>([^<]*)</gi)];
    // Even an empty folder lists itself. Taken for empty, a full one would be filled anew.
    if (hrefs.length === 0) throw new Error(`WebDAV 目录列表无法识别 (${remotePath})`);
    return hrefs
      .map(([, href = '']) => ({ href, isDirectory: href.endsWith('/') }))
      .filter(({ href }) => href.replace(/\/$/, '') !== path.replace(/\/$/, ''));
  }

  async downloadText(remotePath: string): Promise<string> {
    const path = rooted(remotePath);
    try {
      // A proxy that compresses the reply weakens its ETag.
      const headers = { 'Accept-Encoding': 'identity' };
      const { body, etag } = await this.connection.request({ method: 'GET', path, headers });
      const text = body.toString();
      this.pass?.noteRead(path, text, etag);
      return text;
    } catch (error) {
      if (isNotFound(error)) this.pass?.versions.set(path, null);
      throw error;
    }
  }

  async downloadJson(remotePath: string): Promise<unknown> {
    const text = await this.downloadText(remotePath);
    try {
      return JSON.parse(text);
    } catch (error) {
      if (isWebPage(text)) throw new WebPageError();
      throw new Error(`解析 JSON 失败 (${remotePath}): ${errorMessage(error)}`);
    }
  }

  async downloadBinary(remotePath: string): Promise<Buffer> {
    const path = rooted(remotePath);
    return (await this.connection.request({ method: 'GET', path, isFile: true })).body;
  }

  /** Binds the next write of a file to what the server holds now, provided that `validate` accepts that. */
  async prepareWrite(remotePath: string, validate?: (body: string) => boolean): Promise<void> {
    const path = rooted(remotePath);
    const readBefore = this.pass?.readBodies.get(path);
    let body: string;
    try {
      body = await this.downloadText(path);
    } catch (error) {
      if (isNotFound(error)) return;
      throw error;
    }
    if (readBefore !== undefined && body !== readBefore && body !== this.pass?.writtenBodies.get(path)) {
      throw new CodedError(CONCURRENT_WRITE, '读取后云端内容发生变化，已停止覆盖，请重新同步');
    }
    if (validate && !validate(body)) {
      throw new CodedError(CONCURRENT_WRITE, '云端正文已被其他设备修改，已停止覆盖并等待重新合并');
    }
    this.pass?.justVerified.add(path);
  }

  async uploadText(
    remotePath: string,
    body: string,
    contentType = 'text/plain; charset=utf-8',
  ): Promise<void> {
    const path = rooted(remotePath);
    await this.verifyUnchangedBeforeOverwrite(path);
    const expected = this.pass?.expectedBody(path);
    const write = async (condition: Readonly<Record<string, string>> = {}) => {
      const headers = { 'Content-Type': contentType, ...condition };
      const { etag } = await this.put({ path, headers, body });
      this.pass?.noteWritten(path, body, etag);
    };
    try {
      await write(this.pass?.conditionForWriting(path));
    } catch (error) {
      if (!isConcurrentWrite(error)) throw error;
      const stored = await downloadTextIfThere(this, path).catch(() => undefined);
      // The other writer may have been an earlier attempt, whose reply was lost.
      if (stored === body) this.pass?.writtenBodies.set(path, body);
      // Some servers refuse a condition that holds, or change the ETag of a file that stays the same.
      else if (stored !== undefined && stored === expected) await write();
      else throw error;
    }
  }

  uploadJson(remotePath: string, value: unknown): Promise<void> {
    return this.uploadText(remotePath, JSON.stringify(value), JSON_TYPE);
  }

  async uploadBinary(remotePath: string, body: Uint8Array, contentType = BINARY_TYPE): Promise<void> {
    const headers = { 'Content-Type': contentType };
    await this.put({ path: rooted(remotePath), headers, body });
  }

  /** For files that every device depends on: whatever happens, the server holds the old one or the whole new one. */
  async publishJson(
    remotePath: string,
    value: unknown,
    beforeInPlace?: (text: string) => void,
  ): Promise<void> {
    const path = rooted(remotePath);
    const body = JSON.stringify(value);
    const temporary = `${path}.${randomInt(36 ** 8)
      .toString(36)
      .padStart(8, '0')}.tmp`;
    const moved = await this.putByMoving(temporary, path, body, JSON_TYPE);
    if (moved) return this.pass?.noteWritten(path, body, moved.etag);
    beforeInPlace?.(body);
    await this.uploadText(path, body, JSON_TYPE);
    this.targetForm ??= 'none';
  }

  /** The same for other files. `temporary` stands beside the target, and no other device uses it. */
  async publishBinary(remotePath: string, body: Uint8Array, temporary: string): Promise<void> {
    const path = rooted(remotePath);
    const moved = await this.putByMoving(rooted(temporary), path, body, BINARY_TYPE);
    if (moved) return;
    await this.uploadBinary(path, body);
    this.targetForm ??= 'none';
  }

  async delete(remotePath: string): Promise<void> {
    const path = rooted(remotePath);
    await this.verifyUnchangedBeforeOverwrite(path);
    try {
      await this.connection.request({ method: 'DELETE', path, headers: this.pass?.conditionOnVersion(path) });
    } catch (error) {
      if (!isRefusedWith(error, 404, 409)) throw error;
    }
    this.pass?.versions.delete(path);
  }

  /** Somebody may have deleted the folder on the server. */
  private async put(file: Pick<WebDAVRequest, 'path' | 'headers' | 'body'>): Promise<WebDAVReply> {
    const request = { method: 'PUT', ...file } as const;
    try {
      return await this.connection.request(request);
    } catch (error) {
      if (!isRefusedWith(error, 404, 409) || !(await this.makeMissing(dirname(file.path)))) throw error;
      return this.connection.request(request);
    }
  }

  /** From below: folders further up may be closed to this account. False where it is there. */
  private async makeMissing(folder: string): Promise<boolean> {
    if (folder === '/' || (await this.exists(`${folder}/`))) return false;
    await this.makeMissing(dirname(folder));
    await this.createDirectory(folder);
    return true;
  }

  private async verifyUnchangedBeforeOverwrite(path: string): Promise<void> {
    const { pass } = this;
    if (typeof pass?.versions.get(path) !== 'string' || pass.justVerified.delete(path)) return;
    const written = pass.readBodies.has(path) ? undefined : pass.writtenBodies.get(path);
    await this.prepareWrite(path, written === undefined ? undefined : (body) => body === written);
    pass.justVerified.delete(path);
  }

  /** Null where the server moves no files, and the target is still to be written. */
  private async putByMoving(
    temporary: string,
    path: string,
    body: string | Uint8Array,
    type: string,
  ): Promise<WebDAVReply | null> {
    if (this.targetForm === 'none') return null;
    let moved: WebDAVReply | null = null;
    try {
      const headers = { 'Content-Type': type };
      await this.put({ path: temporary, headers, body });
      await this.verifyUnchangedBeforeOverwrite(path);
      moved = await this.move(temporary, path);
      return moved;
    } finally {
      // Tried once: a file that stays behind harms nobody, and the caller is to learn the first failure.
      if (!moved)
        await this.connection.request({ method: 'DELETE', path: temporary }, { attempts: 1 }).catch(() => {});
    }
  }

  private async move(temporary: string, path: string): Promise<WebDAVReply | null> {
    const target = toUrl(this.baseUrl, path);
    const known = this.targetForm;
    for (const form of TARGET_FORMS) {
      if (known && form !== known) continue;
      try {
        const headers = { Destination: target[form], Overwrite: 'T' };
        const reply = await this.connection.request({ method: 'MOVE', path: temporary, headers });
        this.targetForm = form;
        return reply;
      } catch (error) {
        // A file that is gone was moved all the same, and some servers delete the target when it is moved again.
        if (known || !isRefusedWith(error, ...MOVE_REFUSALS) || !(await this.exists(temporary))) throw error;
      }
    }
    return null;
  }
}

function rooted(path: string): string {
  return path.startsWith('/') ? path : `/${path}`;
}
