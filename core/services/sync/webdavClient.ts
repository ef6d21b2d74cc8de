import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import { PROJECT } from '../../../common/projectAddresses';
import { CodedError } from '../../utils/codedError';
import { Connection, type ConnectionSettings } from './webdav/Connection';
import { CONCURRENT_WRITE, isConcurrentWrite, isNotFound, isRefusedWith } from './webdav/errors';
import { PassRecords } from './webdav/PassRecords';
import { toUrl } from './webdav/sendRequest';

export type WebDAVConfig = Partial<ConnectionSettings>;

interface ListingEntry {
  /** As the server sent it: escaped, and with the server's own path in front. */
  readonly href: string;
  readonly isDirectory: boolean;
}

const JSON_TYPE = 'application/json; charset=utf-8';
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
  /** Undetermined until a file is published. */
  private moveSupported?: boolean;

  constructor(config: WebDAVConfig = {}) {
    const { username = '', password = '', timeout = 30_000, retryAttempts = 3 } = config;
    const { now = Date.now, wait = sleep } = config;
    const baseUrl = config.baseUrl || PROJECT.defaultWebDav;
    this.baseUrl = baseUrl;
    this.connection = new Connection({ baseUrl, username, password, timeout, retryAttempts, now, wait });
  }

  async testConnection(): Promise<boolean> {
    try {
      // Without the final slash some servers redirect.
      const path = this.baseUrl.endsWith('/') ? '' : '/';
      const headers = { Depth: '0', ...XML };
      return (await this.connection.request({ method: 'PROPFIND', path, headers })).status === 207;
    } catch (error) {
      throw new Error(`WebDAV 连接测试失败: ${errorMessage(error)}`, { cause: error });
    }
  }

  beginSync(): void {
    this.pass = new PassRecords();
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

  async list(remotePath: string, depth = 1): Promise<ListingEntry[]> {
    const path = rooted(remotePath);
    const headers = { Depth: String(depth), ...XML };
    const { body } = await this.connection.request({ method: 'PROPFIND', path, headers });
    return [...body.toString().matchAll(/<D:href>([^<]*)<\/D:href>/gi)]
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
      throw new Error(`解析 JSON 失败 (${remotePath}): ${errorMessage(error)}`);
    }
  }

  async downloadBinary(remotePath: string): Promise<Buffer> {
    return (await this.connection.request({ method: 'GET', path: rooted(remotePath) })).body;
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
    try {
      const headers = { 'Content-Type': contentType, ...this.pass?.conditionForWriting(path) };
      const { etag } = await this.connection.request({ method: 'PUT', path, headers, body });
      this.pass?.noteWritten(path, body, etag);
    } catch (error) {
      if (!isConcurrentWrite(error)) throw error;
      // The other writer may have been an earlier attempt, whose reply was lost.
      const stored = await this.downloadText(path).catch(() => undefined);
      if (stored !== body) throw error;
      this.pass?.writtenBodies.set(path, body);
    }
  }

  uploadJson(remotePath: string, value: unknown): Promise<void> {
    return this.uploadText(remotePath, JSON.stringify(value), JSON_TYPE);
  }

  async uploadBinary(
    remotePath: string,
    body: Uint8Array,
    contentType = 'application/octet-stream',
  ): Promise<void> {
    const headers = { 'Content-Type': contentType };
    await this.connection.request({ method: 'PUT', path: rooted(remotePath), headers, body });
  }

  /** For files that every device depends on: whatever happens, the server holds the old one or the whole new one. */
  async publishJson(remotePath: string, value: unknown): Promise<void> {
    const path = rooted(remotePath);
    const body = JSON.stringify(value);
    if (this.moveSupported !== false && (await this.publishByMoving(path, body))) return;
    await this.uploadText(path, body, JSON_TYPE);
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

  private async verifyUnchangedBeforeOverwrite(path: string): Promise<void> {
    const { pass } = this;
    if (typeof pass?.versions.get(path) !== 'string' || pass.justVerified.delete(path)) return;
    const written = pass.readBodies.has(path) ? undefined : pass.writtenBodies.get(path);
    await this.prepareWrite(path, written === undefined ? undefined : (body) => body === written);
    pass.justVerified.delete(path);
  }

  /** False when it turns out that the server cannot move files. */
  private async publishByMoving(path: string, body: string): Promise<boolean> {
    const temporary = `${path}.${randomInt(36 ** 8)
      .toString(36)
      .padStart(8, '0')}.tmp`;
    let isMoved = false;
    try {
      const headers = { 'Content-Type': JSON_TYPE };
      await this.connection.request({ method: 'PUT', path: temporary, headers, body });
      await this.verifyUnchangedBeforeOverwrite(path);
      isMoved = await this.move(temporary, path, body);
      return isMoved;
    } finally {
      // Tried once: a file that stays behind harms nobody, and the caller is to learn the first failure.
      if (!isMoved) await this.connection.request({ method: 'DELETE', path: temporary }, 1).catch(() => {});
    }
  }

  private async move(temporary: string, target: string, body: string): Promise<boolean> {
    try {
      const headers = { Destination: toUrl(this.baseUrl, target).href, Overwrite: 'T' };
      const { etag } = await this.connection.request({ method: 'MOVE', path: temporary, headers });
      this.pass?.noteWritten(target, body, etag);
      this.moveSupported = true;
    } catch (error) {
      if (this.moveSupported || !isRefusedWith(error, 400, 405, 501)) throw error;
      this.moveSupported = false;
    }
    return this.moveSupported;
  }
}

function rooted(path: string): string {
  return path.startsWith('/') ? path : `/${path}`;
}
