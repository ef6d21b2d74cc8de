import { isNotFound } from './webdav/errors';

interface RemoteListEntry {
  /** As the server sent it. */
  readonly href: string;
  readonly isDirectory: boolean;
}

/** The server as a synchronisation sees it. Paths begin with "/". */
export interface RemoteClient {
  /** Until when the server lets no request through; 0 when it does. */
  readonly waitingUntil: number;
  /** Until the next `beginSync`, what would have to wait for that fails. */
  stopWaiting(): void;
  /** Whoever waits for a reply never gets on, as when the process is killed. */
  abandon(): void;
  /** An urgent test fails where another would wait for a server that counts requests. */
  testConnection(options?: { readonly isUrgent?: boolean }): Promise<boolean>;
  /** From here on, what was read is written over only while it is still the same. */
  beginSync(): void;
  /** Reads a file before it is written over. Fails when `validate` refuses its text; a missing file passes. */
  prepareWrite(path: string, validate?: (current: string) => boolean): Promise<void>;
  exists(path: string): Promise<boolean>;
  list(path: string, depth?: number): Promise<readonly RemoteListEntry[]>;
  createDirectory(path: string): Promise<void>;
  createDirectoryAndParents(path: string): Promise<void>;
  downloadText(path: string): Promise<string>;
  downloadJson(path: string): Promise<unknown>;
  downloadBinary(path: string): Promise<Uint8Array>;
  uploadText(path: string, text: string, contentType?: string): Promise<void>;
  uploadJson(path: string, value: unknown): Promise<void>;
  uploadBinary(path: string, bytes: Uint8Array, contentType?: string): Promise<void>;
  /**
   * Others see the old file or the whole new one. Where the server can't move files it is written in place, and
   * `beforeInPlace` hears of the text: half of it may stay behind.
   */
  publishJson(path: string, value: unknown, beforeInPlace?: (text: string) => void): Promise<void>;
  /** The same. Until then the bytes lie under the temporary path. */
  publishBinary(path: string, bytes: Uint8Array, temporary: string): Promise<void>;
  delete(path: string): Promise<void>;
}

/** Null when there is no such file. */
export async function downloadTextIfThere(client: RemoteClient, path: string): Promise<string | null> {
  try {
    return await client.downloadText(path);
  } catch (error) {
    if (isNotFound(error)) return null;
    throw error;
  }
}
