import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { havePartedNames } from '../manifest/lineage';
import { hasLostItsMeta, SETTINGS_ID, filingSignature as sig, TODOS_ID } from '../manifest/manifest';
import type { Decision, Entries } from './tasks';

interface Circumstances {
  readonly deviceId: string;
  readonly now: number;
  /** The note was deleted here for good. Only this proves a deletion; that a note is missing doesn't. */
  readonly isPurged: boolean;
  /** The server's settings hold secrets that an earlier edition let out. */
  readonly hasLeakedSettings: boolean;
}

export interface Verdict extends Decision {
  /** Both sides have changed the text. The user may have to choose. */
  readonly isConflict?: true;
}

type Entry = SyncManifestEntry;

const UPLOAD = { operation: 'upload' } as const;
const DOWNLOAD = { operation: 'download' } as const;
const JOIN = { operation: 'join' } as const;
const SAME = { operation: 'same' } as const;

/** The rules by which all devices, the phone too, come to the same state. The side that changed counts before any time. */
export function decideOperation(id: string, entries: Entries, circumstances: Circumstances): Verdict | null {
  const { remoteEntry: remote, localEntry: local, cachedEntry: cached } = entries;
  if (!local) return remote ? decideRemoteOnly(remote, cached, circumstances) : null;
  if (!remote) return local.d ? SAME : UPLOAD;
  if (id === SETTINGS_ID && circumstances.hasLeakedSettings) return UPLOAD;
  if (remote.d || local.d) return decideDeletion(remote, local, cached);
  if (id !== TODOS_ID && id !== SETTINGS_ID) return decideNote(remote, local, cached, circumstances.deviceId);
  if (id === TODOS_ID) return decideTodos(remote, local, cached);
  if (remote.h === local.h) return SAME;
  // A new computer's settings are dated "now", but they are mostly defaults. The download merges them one by one.
  return cached && local.t > remote.t ? UPLOAD : DOWNLOAD;
}

function decideRemoteOnly(
  remote: Entry,
  cached: Entry | undefined,
  { isPurged, now, deviceId }: Circumstances,
): Decision {
  if (remote.d) return SAME;
  if (!isPurged) return DOWNLOAD;
  // Changed there since, or restored.
  if (cached && (cached.d || cached.h !== remote.h)) return { ...DOWNLOAD, purged: true };
  const tombstone: Entry = { ...remote, d: 1, t: Math.max(now, remote.t + 1), dev: deviceId };
  return { operation: 'upload-delete', purged: true, tombstone };
}

function decideDeletion(remote: Entry, local: Entry, cached?: Entry): Decision {
  // Whoever takes the note out of the trash gets what was written before it went there.
  const hasNews = (entry: Entry) =>
    cached !== undefined && sayOther(entry, cached) && sayOther(remote, local);
  const isNewThere = hasNews(remote);
  if (remote.d && local.d) return isNewThere || (cached?.d === 0 && hasNews(local)) ? JOIN : SAME;
  // After a month the index no longer tells of a deletion, and whoever takes the note out of the trash sends it anew.
  if (local.d && cached?.d !== 0 && local.t < remote.t) return hasNews(local) ? JOIN : DOWNLOAD;
  if (local.d) return { operation: 'upload-delete' };
  const wasUsedSince = cached && local.t > remote.t && (!cached.d || local.t > cached.t);
  if (!wasUsedSince) return { operation: 'delete-local' };
  return isNewThere ? JOIN : UPLOAD;
}

/** Whether the same kind of note has another text, title or flag in them. */
export function sayOther(one: Entry, other: Entry): boolean {
  return !differInType(one, other) && (one.h !== other.h || sig(one) !== sig(other));
}

function decideTodos(remote: Entry, local: Entry, cached?: Entry): Decision {
  // Both may have worked for the same time, which makes twice that.
  if (remote.h === local.h && (!cached || cached.h === local.h)) return SAME;
  if (cached?.h === local.h) return DOWNLOAD;
  return cached?.h === remote.h ? UPLOAD : { operation: 'merge-todos' };
}

function decideNote(remote: Entry, local: Entry, cached: Entry | undefined, deviceId: string): Verdict {
  if (differInType(remote, local)) return local.t > remote.t ? UPLOAD : DOWNLOAD;
  if (differInType(cached, local)) return UPLOAD;

  if (remote.h === local.h && sig(remote) === sig(local)) return SAME;
  if (!cached) return isLater(remote, local, deviceId) ? DOWNLOAD : UPLOAD;
  const hasNewMeta = (entry: Entry) => sig(entry) !== sig(cached) && !hasLostItsMeta(entry);
  const [isNewHere, isNewThere] = [local, remote].map((entry) => entry.h !== cached.h || hasNewMeta(entry));
  if (!isNewHere) return havePartedNames(cached.meta, remote.meta) ? JOIN : DOWNLOAD;
  if (!isNewThere) return UPLOAD;
  const isConflict = local.h !== cached.h && remote.h !== cached.h && remote.h !== local.h;
  return isConflict ? { ...JOIN, isConflict } : JOIN;
}

function differInType(first: Entry | undefined, second: Entry): boolean {
  return Boolean(first?.ext && second.ext && first.ext !== second.ext);
}

/** Whether the server's change counts as the later one. At equal times the higher id of a device decides, which both can see. */
export function isLater(
  remote: Pick<Entry, 't' | 'dev'>,
  local: Pick<Entry, 't'>,
  deviceId: string,
): boolean {
  return remote.t === local.t ? (remote.dev ?? '') > deviceId : remote.t > local.t;
}
