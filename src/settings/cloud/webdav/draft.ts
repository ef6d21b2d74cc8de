import type { SyncConnectionInput, SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { DEFAULT_SYNC_ROOT, DEFAULT_WEBDAV_URL } from '../webDavProvider';

/** The account as the user is editing it. The stored password never comes back into it. */
export type WebDavDraft = Required<SyncConnectionInput>;

export const emptyWebDavDraft: WebDavDraft = {
  username: '',
  password: '',
  baseUrl: DEFAULT_WEBDAV_URL,
  rootPath: DEFAULT_SYNC_ROOT,
};

export function storedDraft(status: SyncServiceStatus | undefined): WebDavDraft {
  return {
    username: status?.config.username ?? '',
    password: '',
    baseUrl: status?.config.baseUrl || DEFAULT_WEBDAV_URL,
    rootPath: status?.config.rootPath || DEFAULT_SYNC_ROOT,
  };
}

export function isDirty(draft: WebDavDraft, status: SyncServiceStatus | undefined): boolean {
  const { baseUrl, rootPath } = storedDraft(status);
  return draft.baseUrl !== baseUrl || draft.rootPath !== rootPath || draft.password !== '';
}

/** The stored password belongs to the stored user alone. */
export function keepsSavedPassword(draft: WebDavDraft, status: SyncServiceStatus | undefined): boolean {
  return status?.config.hasSavedPassword === true && draft.username.trim() === status.config.username.trim();
}

/** Without a `password` the core keeps the one it has; an empty one would take its place. */
export function toConnectionInput(
  { password, ...place }: WebDavDraft,
  keepsSaved: boolean,
): SyncConnectionInput {
  return password === '' && keepsSaved ? place : { ...place, password };
}

/** What the user has yet to enter, in words for them. */
export function findMissing({ username, password }: SyncConnectionInput): string | undefined {
  if (!username?.trim()) return '请填写账号';
  return password === '' ? '请填写完整的密码' : undefined;
}

export function isValidUrl(url: string): boolean {
  return /^https?:\/\/[^/\s]/i.test(url.trim());
}

export function isInsecureUrl(url: string): boolean {
  return /^http:\/\//i.test(url.trim());
}

export function canProceed(draft: WebDavDraft): boolean {
  return !findMissing(draft) && isValidUrl(draft.baseUrl);
}
