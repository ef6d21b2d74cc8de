import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { lacksPieces } from '../../textPieces';
import { calculateHash } from '../../utils/hash';
import { readFiling } from './entryMeta';
import { UNKNOWN_TEXT } from './manifest';

// After the server was emptied or put back to a backup, a device that never saw a text may publish a later one over it.
// So each entry tells what its text grew out of, and its metadata the same of the title and the tags, which change apart
// from the text. The phone and earlier editions write no such lists, and they are short: an ancestor may be missing, but
// nothing else ever stands there.

/** Enough to tell the texts of one note apart. Every device fetches the lists of all notes at each pass. */
const DIGITS = 8;
const LONGEST = 8;
/** There is one list of todos, every device writes it, and one whose passes break off may be many lists behind. */
const LONGEST_OF_TODOS = 100;

type Lineage = Pick<SyncManifestEntry, 'was'>;
type Traced = Lineage & Pick<SyncManifestEntry, 'h'>;
type Meta = NonNullable<SyncManifestEntry['meta']>;

/** For a text with the fingerprint `h` that was written in the knowledge of these entries' texts. */
export function growOutOf(h: string, ...known: readonly (Traced | undefined)[]): Lineage {
  return trace(h, known, LONGEST);
}

export function growTodosOutOf(h: string, ...known: readonly (Traced | undefined)[]): Lineage {
  return trace(h, known, LONGEST_OF_TODOS);
}

function trace(h: string, known: readonly (Traced | undefined)[], longest: number): Lineage {
  const all = known.flatMap((entry) => (entry ? [shorten(entry.h), ...ancestorsOf(entry)] : []));
  const no = [shorten(h), shorten(UNKNOWN_TEXT)];
  const was = [...new Set(all)].filter((ancestor) => !no.includes(ancestor)).slice(0, longest);
  return was.length > 0 ? { was } : {};
}

export function grewOutOf(entry: Traced | undefined, earlier: Traced): boolean {
  return entry !== undefined && ancestorsOf(entry).includes(shorten(earlier.h));
}

/**
 * Whether the entry's text was written without knowing the other one, although both grew out of the same. Two devices can
 * publish at one moment, and many servers let one index be written over the other. The latest ancestors come first, so a
 * known text can't be missing while an older one still stands there.
 */
export function partedFrom(entry: Traced, other: Traced): boolean {
  const isKnown = entry.h === other.h || grewOutOf(entry, other);
  return !isKnown && ancestorsOf(other).some((ancestor) => ancestorsOf(entry).includes(ancestor));
}

/** For a title and tags that were chosen in the knowledge of others. */
export function withFormerNames(meta: Meta, known: Meta = meta): Meta {
  // Thousands of notes keep theirs from pass to pass.
  const isSame = !meta.was && known.title === meta.title && known.tags === meta.tags;
  if (isSame) return known.was ? { ...meta, was: known.was } : meta;
  const { was: _, ...names } = meta;
  const own = traceNames(meta);
  return { ...names, ...growOutOf(own.h, traceNames(known), own) };
}

/** Whether a title or tags give way to others that were chosen without knowing them, and that lack some of their words. */
export function losesNames(from: Meta, to: Meta = {}): boolean {
  return lacksPieces(namesAsText(to), namesAsText(from)) && !grewOutOf(traceNames(to), traceNames(from));
}

/**
 * Whether two devices have chosen their titles or tags without knowing the other's. Some servers let one publish its index
 * over the other's, which takes its own for published.
 */
export function havePartedNames(one: Meta = {}, other: Meta = {}): boolean {
  return other.was !== undefined && losesNames(one, other) && losesNames(other, one);
}

function traceNames(meta: Meta): Traced {
  return { h: calculateHash(namesAsText(meta).content), was: meta.was };
}

function namesAsText(meta: Meta) {
  const { title, tags } = readFiling(meta);
  return { content: [title, ...tags.split(',')].join('\n'), note_type: 'markdown' } as const;
}

/** The check of an index doesn't look at this field. */
function ancestorsOf({ was }: Lineage): readonly string[] {
  return Array.isArray(was) ? was.map(String) : [];
}

function shorten(h: string): string {
  return h.slice(0, DIGITS);
}
