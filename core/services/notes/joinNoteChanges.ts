import { formatTags, parseTags } from '../../../common/parseTags';
import { textDigest } from '../../../common/textDigest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { joinFields } from '../../utils/joining/joinFields';
import { joinNames } from '../../utils/joining/joinWords';
import { joinDrawings } from '../sync/joinDrawings';
import { lacksPieces } from '../sync/textPieces';
import { joinNoteTexts, withTasksOf } from '../todos/joinNoteTexts';

/**
 * What the changes do to the stored note, with what others have written in the same fields since their writer read these. A
 * field that comes back as it was read is no change. Of two titles the later one counts, as a note has one line for it.
 */
export function joinNoteChanges(
  stored: NoteRecord,
  changes: NoteColumnChanges,
  known: NoteColumnChanges,
): NoteColumnChanges {
  const { note_type } = stored;
  const isOfOneType = [known, changes].every((note) => (note.note_type ?? note_type) === note_type);
  const names = (Object.keys(changes) as (keyof NoteColumnChanges)[]).filter(
    (name) => known[name] !== undefined && changes[name] !== undefined && (name !== 'content' || isOfOneType),
  );
  const pick = (note: NoteColumnChanges): NoteColumnChanges =>
    Object.fromEntries(names.map((name) => [name, toStored(note[name])]));
  const joined = joinFields(
    { base: pick(known), earlier: pick(stored), later: pick(changes) },
    { tags: joinNames, content: note_type === 'whiteboard' ? joinDrawings : joinNoteTexts },
  );
  const present = new Map<string, unknown>(Object.entries(stored));
  // Programs send whole records back, also the time of the last change.
  return Object.fromEntries(
    Object.entries({ ...changes, ...joined }).filter(([name, value]) => value !== present.get(name)),
  );
}

interface JoinedEdit {
  readonly columns: NoteColumnChanges;
  /** The digests of all stored texts that nobody loses by it. */
  readonly known: readonly string[];
}

/** Does the same for an editor, which names by digests what it knows. `from` is what its changes went on from. */
export function joinEdit(
  stored: NoteRecord,
  changes: NoteColumnChanges,
  { base, from }: { readonly base: readonly string[]; readonly from: NoteColumnChanges },
): JoinedEdit {
  const isKnown = base.includes(textDigest(stored.content));
  const { content = '', tags } = { ...from, ...(isKnown && { content: stored.content }) };
  const columns = joinNoteChanges(stored, changes, { ...from, content });
  const after = { ...stored, content: columns.content ?? stored.content };
  // The joined line of a task holds both names.
  const others = { ...stored, content: withTasksOf(after.content, stored.content) };
  const isContained = content !== stored.content && !lacksPieces(after, others, { ...stored, content });
  return {
    columns,
    known: [
      ...base,
      ...(isContained ? [textDigest(stored.content)] : []),
      ...(tags === stored.tags ? [] : [textDigest(formatTags(parseTags(stored.tags)))]),
    ],
  };
}

function toStored(value: unknown): unknown {
  return typeof value === 'boolean' ? Number(value) : value;
}
