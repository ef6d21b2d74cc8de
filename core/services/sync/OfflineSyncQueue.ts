import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { getInstance as getNetworkService, type NetworkService } from '../network/NetworkService';

const RETRY_MS = 60_000;

/** A sync that was asked for without a network. */
interface OfflineSyncOperation {
  readonly id: string;
  /** Milliseconds since the epoch. */
  readonly timestamp: number;
  readonly type?: string;
}

interface SyncResult {
  readonly success: boolean;
  readonly error?: string;
}

type SyncFunction = () => Promise<SyncResult>;

/** Keeps what could not be synchronised offline, and replays it as one synchronisation once that is possible. */
export class OfflineSyncQueue {
  private readonly file = path.join(getUserDataPath(), 'offline-sync-queue.json');
  private queue: readonly OfflineSyncOperation[] = [];
  /** While it stands the file is left alone, for the user to look at. */
  private loadError?: Error;
  private sync?: SyncFunction;
  private isFlushing = false;
  private timer?: NodeJS.Timeout;

  constructor(private readonly network: NetworkService = getNetworkService()) {
    try {
      this.queue = readQueue(this.file);
    } catch (error) {
      this.loadError = new Error(`无法读取离线同步队列：${errorMessage(error)}`);
      console.error('[OfflineSyncQueue]', this.loadError.message);
    }
  }

  get length(): number {
    return this.queue.length;
  }

  setSyncFunction(sync: SyncFunction): void {
    this.sync = sync;
  }

  enqueue(operation: Readonly<Record<string, unknown>>): void {
    if (this.loadError) throw this.loadError;
    const timestamp = Date.now();
    const id = `${timestamp}_${randomBytes(6).readUIntBE(0, 6).toString(36).slice(0, 6)}`;
    this.replace([...this.queue, { id, timestamp, ...operation }]);
  }

  /** Answers the result of a synchronisation that worked. What was queued meanwhile stays for the next one. */
  async flush(): Promise<SyncResult | undefined> {
    if (this.isFlushing || this.queue.length === 0 || !this.sync || !this.network.isOnline())
      return undefined;
    this.isFlushing = true;
    const batch = new Set(this.queue.map(({ id }) => id));
    try {
      const result = await this.sync();
      if (result?.success !== true) throw new Error(result?.error || '同步尚未全部完成，保留重试队列');
      this.replace(this.queue.filter(({ id }) => !batch.has(id)));
      return result;
    } catch (error) {
      console.error(`[OfflineSyncQueue] flush 失败: ${errorMessage(error)}`);
      return undefined;
    } finally {
      this.isFlushing = false;
    }
  }

  startAutoFlush(): void {
    if (this.timer) return;
    this.network.on('status-changed', (isOnline) => {
      if (!isOnline || this.queue.length === 0) return;
      console.log('[OfflineSyncQueue] 网络恢复，开始重放队列...');
      void this.flush();
    });
    this.timer = setInterval(() => void this.flush(), RETRY_MS).unref();
    void this.flush();
  }

  /** The file first: what is in memory is always on the disk. */
  private replace(queue: readonly OfflineSyncOperation[]): void {
    writeFileAtomicSync(this.file, JSON.stringify(queue));
    this.queue = queue;
  }
}

let instance: OfflineSyncQueue | undefined;

export function getInstance(): OfflineSyncQueue {
  instance ??= new OfflineSyncQueue();
  return instance;
}

function readQueue(file: string): readonly OfflineSyncOperation[] {
  if (!existsSync(file)) return [];
  const queue: unknown = JSON.parse(readFileSync(file, 'utf8'));
  if (!Array.isArray(queue)) throw new Error('离线队列格式无效');
  return queue;
}
