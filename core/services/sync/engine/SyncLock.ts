import { randomUUID } from 'node:crypto';
import { existsSync, linkSync, readFileSync, renameSync, rmSync, unlinkSync, writeFileSync } from 'node:fs';
import { uptime } from 'node:os';
import path from 'node:path';
import { isRecord } from '../../../../common/isRecord';
import { identify } from '../../../dao/database/databaseFiles';
import { errorCode } from '../../../utils/codedError';
import type { StorageAdapter } from '../StorageAdapter';
import type { EngineLog } from './EngineLog';

/**
 * One synchronisation at a time among all processes. While the system runs, age never makes the lock stale: a throttled
 * pass may take an hour.
 */
export class SyncLock {
  private token: string | null = null;

  constructor(
    private readonly file: string,
    private readonly storage: StorageAdapter,
    private readonly log: EngineLog,
    private readonly now: () => number,
  ) {}

  acquire(isSyncing: boolean): void {
    if (!isSyncing) this.release();
    if (this.token) throw new Error('同步锁尚未释放，请稍后重试');

    const token = randomUUID();
    const temporary = `${this.file}.${token}`;
    try {
      this.storage.withSyncLockTransaction(() => {
        this.removeAbandoned();
        const folder = identify(path.dirname(this.file));
        const record = JSON.stringify({ pid: process.pid, token, startedAt: this.now(), folder });
        writeFileSync(temporary, record, { flag: 'wx', flush: true });
        this.putInPlace(temporary);
        this.token = token;
      });
    } catch (error) {
      if (errorCode(error) !== 'EEXIST' && errorCode(error) !== 'ENOENT') throw error;
      throw new Error('另一同步任务正在获取锁，请稍后重试', { cause: error });
    } finally {
      try {
        rmSync(temporary, { force: true });
      } catch {
        // It is in nobody's way.
      }
    }
  }

  /** After a failure the token stays, and the next `acquire` tries again. */
  release(): void {
    if (!this.token) return;
    try {
      this.storage.withSyncLockTransaction(() => {
        const holder: unknown = JSON.parse(readFileSync(this.file, 'utf8'));
        if (isRecord(holder) && holder.token === this.token && holder.pid === process.pid)
          unlinkSync(this.file);
      });
      this.token = null;
    } catch (error) {
      if (errorCode(error) === 'ENOENT') this.token = null;
      else this.log.error('释放同步锁失败', error);
    }
  }

  private removeAbandoned(): void {
    if (!existsSync(this.file)) return;
    const { pid, startedAt, folder } = readHolder(readFileSync(this.file, 'utf8'));
    // After a power cut the id may belong to another program by now.
    const isFromEarlierStart = typeof startedAt === 'number' && startedAt < this.now() - uptime() * 1000;
    // A data folder that was copied during a pass, perhaps from another computer.
    const isCopy = folder !== undefined && folder !== identify(path.dirname(this.file));
    if (!isFromEarlierStart && !isCopy && isAlive(pid)) throw new Error('同步已在进行中，请等待当前任务完成');
    unlinkSync(this.file);
  }

  /** The lock appears whole. Where a disk knows no hard links, the transaction alone keeps others out. */
  private putInPlace(temporary: string): void {
    try {
      linkSync(temporary, this.file);
    } catch (error) {
      if (!['EPERM', 'ENOTSUP', 'ENOSYS', 'EISDIR'].includes(errorCode(error) ?? '')) throw error;
      renameSync(temporary, this.file);
    }
  }
}

function readHolder(text: string): Readonly<Record<string, unknown>> {
  try {
    const holder: unknown = JSON.parse(text);
    return isRecord(holder) ? holder : {};
  } catch (cause) {
    throw new Error('同步锁已损坏，无法安全判断持有者；请关闭其他实例后检查同步锁文件', { cause });
  }
}

/** Unless the system says that there is no such process. */
function isAlive(pid: unknown): boolean {
  if (typeof pid !== 'number' || !Number.isInteger(pid) || pid <= 0) return true;
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return errorCode(error) !== 'ESRCH';
  }
}
