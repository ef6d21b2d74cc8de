import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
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
  /** Both sides changed the text, and only the times decided. The user may know better. */
  readonly isConflict?: true;
}

type Entry = SyncManifestEntry;

const UPLOAD = { operation: 'upload' } as const;
const DOWNLOAD = { operation: 'download' } as const;
const SKIP = { operation: 'skip' } as const;

/** The rules by which all devices, the phone too, come to the same state. The side that changed counts before any time. */
export function decideOperation(id: string, entries: Entries, circumstances: Circumstances): Verdict | null {
  const { remoteEntry: remote, localEntry: local, cachedEntry: cached } = entries;
  if (!local) return remote ? decideRemoteOnly(remote, cached, circumstances) : null;
  if (!remote) return local.d ? SKIP : UPLOAD;
  if (id === SETTINGS_ID && circumstances.hasLeakedSettings) return UPLOAD;
  if (remote.d || local.d) return decideDeletion(remote, local, cached);
  if (id !== TODOS_ID && id !== SETTINGS_ID) return decideNote(remote, local, cached, circumstances.deviceId);
  if (id === TODOS_ID) return decideTodos(remote, local, cached);
  if (remote.h === local.h) return SKIP;
  // A new computer's settings are dated "now", but they are mostly defaults. The download merges them one by one.
  return cached && local.t > remote.t ? UPLOAD : DOWNLOAD;
}

function decideRemoteOnly(
  remote: Entry,
  cached: Entry | undefined,
  { isPurged, now, deviceId }: Circumstances,
): Decision {
  if (remote.d) return SKIP;
  if (!isPurged) return DOWNLOAD;
  // Changed there since, or restored.
  if (cached && (cached.d || cached.h !== remote.h)) return { ...DOWNLOAD, purged: true };
  const tombstone: Entry = { ...remote, d: 1, t: Math.max(now, remote.t + 1), dev: deviceId };
  return { operation: 'upload-delete', purged: true, tombstone };
}

function decideDeletion(remote: Entry, local: Entry, cached?: Entry): Decision {
  if (remote.d && local.d) return SKIP;
  if (local.d) return cached?.d && local.t < remote.t ? DOWNLOAD : { operation: 'upload-delete' };
  const wasUsedSince = cached && local.t > remote.t && (!cached.d || local.t > cached.t);
  return wasUsedSince ? UPLOAD : { operation: 'delete-local' };
}

function decideTodos(remote: Entry, local: Entry, cached?: Entry): Decision {
  // Both may have worked for the same time, which makes twice that.
  if (remote.h === local.h && (!cached || cached.h === local.h)) return SKIP;
  if (cached?.h === local.h) return DOWNLOAD;
  return cached?.h === remote.h ? UPLOAD : { operation: 'merge-todos' };
}

function decideNote(remote: Entry, local: Entry, cached: Entry | undefined, deviceId: string): Verdict {
  if (differInType(remote, local)) return local.t > remote.t ? UPLOAD : DOWNLOAD;
  if (differInType(cached, local)) return UPLOAD;

  const [hasNewMetaHere, hasNewMetaThere] = [local, remote].map(
    (entry) => !cached || sig(entry) !== sig(cached),
  );
  if (remote.h === local.h) {
    if (sig(remote) === sig(local)) return SKIP;
    if (hasNewMetaHere !== hasNewMetaThere) return hasNewMetaHere ? UPLOAD : DOWNLOAD;
    return remote.t > local.t ? DOWNLOAD : UPLOAD;
  }
  // A new device doesn't ask a question for each note.
  if (!cached) return decideByTime(remote, local, deviceId);
  if (cached.h === local.h)
    return hasNewMetaHere && !hasNewMetaThere ? { ...DOWNLOAD, keepLocalMeta: true } : DOWNLOAD;
  if (cached.h !== remote.h) return { ...decideByTime(remote, local, deviceId), isConflict: true };
  const adopts = hasNewMetaThere && !hasNewMetaHere && !hasLostItsMeta(remote);
  return adopts ? { ...UPLOAD, adoptRemoteMeta: remote.meta } : UPLOAD;
}

function differInType(first: Entry | undefined, second: Entry): boolean {
  return Boolean(first?.ext && second.ext && first.ext !== second.ext);
}

/** At equal times the device with the higher id wins, which both of them can see. */
function decideByTime(remote: Entry, local: Entry, deviceId: string): Decision {
  if (remote.t !== local.t) return remote.t > local.t ? DOWNLOAD : UPLOAD;
  return (remote.dev ?? '') > deviceId ? DOWNLOAD : UPLOAD;
}
