import { randomUUID } from 'node:crypto';
import { DAY_MS } from '../../../../common/durations';
import type { CloudBackupInput, CloudBackupTarget } from '../../../../common/types/files/backup';
import { encryptValue } from '../../../utils/secrets/secureValue';

/** A target as the core keeps it. */
export interface StoredTarget extends Omit<CloudBackupTarget, 'hasPassword'> {
  /** Encrypted. */
  readonly password: string;
  /** When the automatic backups began to fail. Absent while they work. */
  readonly failingSince?: number;
  /** The user has been told of these failures. */
  readonly isReported?: boolean;
}

/** A server may be out of reach for a weekend. */
const QUIET_MS = 3 * DAY_MS;

/** Throws what is wrong with the input. */
export function buildTarget(input: CloudBackupInput, previous?: StoredTarget): StoredTarget {
  const password = input.password === undefined ? previous?.password : encryptValue(input.password);
  const username = input.username?.trim();
  if (!/^https?:\/\//i.test(input.baseUrl) || !username || !password) {
    throw new Error('请填写完整的 WebDAV 地址、用户名和应用密码');
  }
  const baseUrl = input.baseUrl.trim().replace(/\/+$/, '');
  const rootPath = cleanRootPath(input.rootPath || 'Zezar-backups');
  // What is known of earlier backups belongs to the place that got them.
  const isSamePlace =
    previous?.baseUrl === baseUrl && previous.rootPath === rootPath && previous.username === username;
  return {
    ...(isSamePlace && previous),
    id: previous?.id ?? randomUUID(),
    name: input.name?.trim() || '备份网盘',
    baseUrl,
    rootPath,
    username,
    password,
    auto: Boolean(input.auto),
  };
}

export function describeTarget({
  password,
  failingSince,
  isReported,
  ...target
}: StoredTarget): CloudBackupTarget {
  return { ...target, hasPassword: password !== '' };
}

export function isDue({ auto, lastSuccess = 0 }: StoredTarget, now: number): boolean {
  return auto && Math.abs(now - lastSuccess) >= DAY_MS; // the clock can have been ahead
}

/** Whether it is time to tell the user, who sees the failures only in the settings. */
export function isToReport({ auto, failingSince = 0, isReported }: StoredTarget, now: number): boolean {
  return auto && failingSince > 0 && !isReported && now - failingSince >= QUIET_MS;
}

function cleanRootPath(text: string): string {
  const segments = text.split('/').filter(Boolean);
  if (segments.includes('..')) throw new Error('备份文件夹不能包含 ..');
  return `/${segments.map((segment) => `${segment}/`).join('')}`;
}
