import {
  createTitleLookup,
  listWikiLinks,
  parseWikiLinkTarget,
  toTitleKey,
} from '../../../common/markdown/wikiLinks';
import type { PageNote } from '../../../common/types/notes/note';

export type NoteId = PageNote['id'];

export type LinkedNote = Pick<PageNote, 'id' | 'title' | 'content' | 'note_type'>;

/** Which notes link to each other. A target is a title in lower case; no note needs to have it. */
export interface LinkIndex {
  /** Only notes with links are in here, and in `outgoingDisplay`. */
  readonly outgoing: ReadonlyMap<NoteId, ReadonlySet<string>>;
  /** The exact inverse. The note whose title or links changed last stands at the end. */
  readonly incoming: ReadonlyMap<string, Set<NoteId>>;
  /** Each target as the note writes it first. */
  readonly outgoingDisplay: ReadonlyMap<NoteId, ReadonlyMap<string, string>>;
  readonly titleById: ReadonlyMap<NoteId, string>;
}

export const EMPTY_LINK_INDEX: LinkIndex = {
  outgoing: new Map(),
  incoming: new Map(),
  outgoingDisplay: new Map(),
  titleById: new Map(),
};

/** A map that did not change is the same in the answer. */
export function withNotes(index: LinkIndex, notes: readonly LinkedNote[]): LinkIndex {
  const draft = new LinkIndexDraft(index);
  for (const note of notes) draft.put(note);
  return draft.finish();
}

/** Other notes go on linking to the titles of those that left. */
export function withoutNotes(index: LinkIndex, ids: readonly NoteId[]): LinkIndex {
  const draft = new LinkIndexDraft(index);
  for (const id of ids) draft.remove(id);
  return draft.finish();
}

/** The index of exactly these notes. What is as it was in the previous one keeps its identity. */
export function rebuildLinkIndex(previous: LinkIndex, notes: readonly LinkedNote[]): LinkIndex {
  const outgoing = new Map<NoteId, ReadonlySet<string>>();
  const incoming = new Map<string, Set<NoteId>>();
  const outgoingDisplay = new Map<NoteId, ReadonlyMap<string, string>>();
  const titleById = new Map<NoteId, string>();
  for (const note of notes) {
    if (note.title) titleById.set(note.id, note.title);
    const { targets, display } = readLinks(note);
    if (targets.size === 0) continue;
    outgoing.set(note.id, targets);
    outgoingDisplay.set(note.id, display);
    for (const target of targets) {
      const sources = incoming.get(target);
      if (sources) sources.add(note.id);
      else incoming.set(target, new Set([note.id]));
    }
  }
  return {
    outgoing: keepEqual(previous.outgoing, outgoing, hasSameMembers),
    incoming: keepEqual(previous.incoming, incoming, isSameSequence),
    outgoingDisplay: keepEqual(previous.outgoingDisplay, outgoingDisplay, isSameDisplay),
    titleById: keepEqual(previous.titleById, titleById, Object.is),
  };
}

/** The notes that link to a title. A link such as `[[C# 入门]]` is read as what the notes are called. */
export function findLinkingIds(notes: readonly LinkedNote[], title: string): ReadonlySet<NoteId> {
  const wanted = toTitleKey(title);
  if (!wanted) return new Set();
  const isTitle = createTitleLookup(notes.map((note) => note.title ?? ''));
  const leadsThere = (link: string) => toTitleKey(parseWikiLinkTarget(link, isTitle).target) === wanted;
  return new Set(notes.filter((note) => readLinks(note).links.some(leadsThere)).map(({ id }) => id));
}

/** Copies each map at its first change. */
class LinkIndexDraft {
  private readonly outgoing: DraftMap<NoteId, ReadonlySet<string>>;
  private readonly incoming: DraftMap<string, Set<NoteId>>;
  private readonly outgoingDisplay: DraftMap<NoteId, ReadonlyMap<string, string>>;
  private readonly titleById: DraftMap<NoteId, string>;

  constructor(original: LinkIndex) {
    this.outgoing = new DraftMap(original.outgoing);
    this.incoming = new DraftMap(original.incoming);
    this.outgoingDisplay = new DraftMap(original.outgoingDisplay);
    this.titleById = new DraftMap(original.titleById);
  }

  put(note: LinkedNote): void {
    const { id } = note;
    const { targets, display } = readLinks(note);
    const title = note.title ?? '';
    const isRenamed = title !== (this.titleById.get(id) ?? '');
    const known = this.outgoing.get(id) ?? NO_LINKS.targets;

    if (isRenamed) this.titleById.put(id, title || undefined);
    if (!hasSameMembers(known, targets)) {
      this.unlink(id, known);
      this.link(id, targets);
    } else if (isRenamed) {
      this.moveToEnd(id, targets);
    }
    if (!isSameDisplay(this.outgoingDisplay.get(id) ?? NO_LINKS.display, display)) {
      this.outgoingDisplay.put(id, display.size > 0 ? display : undefined);
    }
  }

  remove(id: NoteId): void {
    this.unlink(id, this.outgoing.get(id) ?? NO_LINKS.targets);
    this.outgoingDisplay.put(id, undefined);
    this.titleById.put(id, undefined);
  }

  finish(): LinkIndex {
    return {
      outgoing: this.outgoing.current,
      incoming: this.incoming.current,
      outgoingDisplay: this.outgoingDisplay.current,
      titleById: this.titleById.current,
    };
  }

  private link(id: NoteId, targets: ReadonlySet<string>): void {
    if (targets.size > 0) this.outgoing.put(id, targets);
    for (const target of targets) this.incoming.put(target, new Set(this.incoming.get(target)).add(id));
  }

  private unlink(id: NoteId, targets: ReadonlySet<string>): void {
    this.outgoing.put(id, undefined);
    for (const target of targets) {
      const sources = new Set(this.incoming.get(target));
      sources.delete(id);
      this.incoming.put(target, sources.size > 0 ? sources : undefined);
    }
  }

  /** In place: the members stay the same, so nobody who watches the links needs to draw again. */
  private moveToEnd(id: NoteId, targets: ReadonlySet<string>): void {
    for (const target of targets) {
      const sources = this.incoming.get(target);
      sources?.delete(id);
      sources?.add(id);
    }
  }
}

class DraftMap<Key, Value> {
  private copy: Map<Key, Value> | undefined;

  constructor(private readonly original: ReadonlyMap<Key, Value>) {}

  get current(): ReadonlyMap<Key, Value> {
    return this.copy ?? this.original;
  }

  get(key: Key): Value | undefined {
    return this.current.get(key);
  }

  /** Without a value the key goes. */
  put(key: Key, value: Value | undefined): void {
    if (value === undefined && !this.current.has(key)) return;
    this.copy ??= new Map(this.original);
    if (value === undefined) this.copy.delete(key);
    else this.copy.set(key, value);
  }
}

interface NoteLinks {
  /** What stands between the brackets. */
  readonly links: readonly string[];
  readonly targets: ReadonlySet<string>;
  readonly display: ReadonlyMap<string, string>;
}

const NO_LINKS: NoteLinks = { links: [], targets: new Set(), display: new Map() };

/** A reload hands over the records that did not change once more: their texts are not read again. */
const linksOfRecords = new WeakMap<LinkedNote, NoteLinks>();

function readLinks(note: LinkedNote): NoteLinks {
  if (note.note_type === 'whiteboard') return NO_LINKS;
  const known = linksOfRecords.get(note);
  if (known) return known;
  const display = new Map<string, string>();
  const written = listWikiLinks(note.content);
  for (const link of written) {
    const { target } = parseWikiLinkTarget(link);
    if (!target) continue;
    const key = target.toLowerCase();
    if (!display.has(key)) display.set(key, target);
  }
  const links =
    written.length === 0 ? NO_LINKS : { links: written, targets: new Set(display.keys()), display };
  linksOfRecords.set(note, links);
  return links;
}

function keepEqual<Key, Value>(
  previous: ReadonlyMap<Key, Value>,
  next: ReadonlyMap<Key, Value>,
  isSame: (one: Value, other: Value) => boolean,
): ReadonlyMap<Key, Value> {
  if (previous.size !== next.size) return next;
  for (const [key, value] of next) {
    const known = previous.get(key);
    if (known === undefined || !isSame(known, value)) return next;
  }
  return previous;
}

function hasSameMembers<Value>(one: ReadonlySet<Value>, other: ReadonlySet<Value>): boolean {
  return one === other || (one.size === other.size && [...one].every((value) => other.has(value)));
}

/** The order counts as well as the way of writing: both are shown. */
function isSameDisplay(one: ReadonlyMap<string, string>, other: ReadonlyMap<string, string>): boolean {
  return one === other || isSameSequence(one.values(), other.values());
}

function isSameSequence<Value>(one: Iterable<Value>, other: Iterable<Value>): boolean {
  if (one === other) return true;
  const others = other[Symbol.iterator]();
  for (const value of one) {
    const next = others.next();
    if (next.done || next.value !== value) return false;
  }
  return others.next().done === true;
}
