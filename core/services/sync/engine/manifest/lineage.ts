import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';

// After the server was emptied or put back to a backup, a device that never saw a text may publish a later one over it.
// So each entry tells what its text grew out of. The phone and earlier editions write no such list, and it is short: an
// ancestor may be missing from it, but nothing else ever stands there.

/** Enough to tell the texts of one note apart. Every device fetches the lists of all notes at each pass. */
const DIGITS = 8;
const LONGEST = 8;

type Lineage = Pick<SyncManifestEntry, 'was'>;

/** For a text with the fingerprint `h` that was written in the knowledge of these entries' texts. */
export function growOutOf(h: string, ...known: readonly (SyncManifestEntry | undefined)[]): Lineage {
  const all = known.flatMap((entry) => (entry ? [shorten(entry.h), ...ancestorsOf(entry)] : []));
  const was = [...new Set(all)].filter((ancestor) => ancestor !== shorten(h)).slice(0, LONGEST);
  return was.length > 0 ? { was } : {};
}

export function grewOutOf(entry: SyncManifestEntry | undefined, earlier: SyncManifestEntry): boolean {
  return entry !== undefined && ancestorsOf(entry).includes(shorten(earlier.h));
}

/** The check of an index doesn't look at this field. */
function ancestorsOf({ was }: SyncManifestEntry): readonly string[] {
  return Array.isArray(was) ? was.map(String) : [];
}

function shorten(h: string): string {
  return h.slice(0, DIGITS);
}
