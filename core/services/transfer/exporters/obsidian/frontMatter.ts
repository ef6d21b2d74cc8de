import { fieldsOf, isRecord } from '../../../../../common/isRecord';
import { parseTags } from '../../../../../common/parseTags';
import type { NoteRecord } from '../../../../../common/types/notes/note';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import { markStoredTime } from '../../../../utils/time/storedTime';
import { formatLocalTime, readTime } from '../../../../utils/time/timeText';
import {
  joinFrontMatter,
  listFields,
  saysNothing,
  splitFrontMatter,
  type WrittenField,
} from '../../frontMatterBlock';

/** What `meta` says about where a note came from stays in the program. */
const OWN_META_KEYS = ['source', 'originalPath', 'frontMatter', 'imageReferences'];

/** A mark at the beginning, or one that ends a value wherever it stands. */
const MEANS_MORE = /^[-?,[\]{}&*!|>'"%@`]|[:#\p{Cc}]/u;

/** The lines between the fences. */
export function generateFrontMatter(note: NoteRecord): string {
  const tags = parseTags(note.tags);
  const meta = Object.entries(fieldsOf(jsonOrNothing(note.meta ?? '')));
  return objectToYaml({
    title: note.title || undefined,
    created: formatDate(note.created_at),
    updated: formatDate(note.updated_at),
    tags: tags.length > 0 ? tags : undefined,
    category: note.category && note.category !== 'default' ? note.category : undefined,
    type: note.note_type || undefined,
    ...Object.fromEntries(meta.filter(([key]) => !OWN_META_KEYS.includes(key))),
  });
}

/** For these, lists and queries of a vault go by what the user has written. */
const USERS_FIRST = ['created', 'updated', 'category', 'type'];

/**
 * Fields that the text brings along join these: of two blocks, a vault would show the second as text. Where the file's name
 * tells the note's title, the text can have another among its properties.
 */
export function withFrontMatter(block: string, content: string, isTitleKnown = false): string {
  const fields = block ? listFields(block) : [];
  const own = splitFrontMatter(content) ?? splitFrontMatter(`${content}\n`);
  if (!own) return joinFrontMatter(fields, content);
  const written = listFields(own.block);
  const isUsers = ({ name }: WrittenField) =>
    (USERS_FIRST.includes(name) || (isTitleKnown && name === 'title')) &&
    written.some((field) => field.name === name && !saysNothing(field));
  const ours = fields.filter((field) => !isUsers(field));
  const names = new Set(ours.map(({ name }) => name));
  return joinFrontMatter([...ours, ...written.filter(({ name }) => !names.has(name))], own.rest);
}

/** A vault takes a time without a zone for one of its user's clock. With a "T", the import does so too. */
export function formatDate(time: string | null): string | undefined {
  if (!time) return undefined;
  const moment = readTime(markStoredTime(time));
  return Number.isNaN(moment.getTime()) ? time : formatLocalTime(moment);
}

export function objectToYaml(record: Readonly<Record<string, unknown>>): string {
  return Object.entries(record)
    .flatMap(([key, value]) => toLines(key, value))
    .join('\n');
}

function toLines(key: string, value: unknown): string[] {
  if (value === undefined || value === null) return [];
  if (Array.isArray(value)) {
    return value.length === 0
      ? [`${key}: []`]
      : [`${key}:`, ...value.map((item) => `  - ${escapeYamlValue(item)}`)];
  }
  if (!isRecord(value)) return [`${key}: ${escapeYamlValue(value)}`];
  return [`${key}:`, ...Object.entries(value).map(([name, item]) => `  ${name}: ${escapeYamlValue(item)}`)];
}

/** Lists, records and texts that could mean something else are written as JSON, which is YAML too. */
export function escapeYamlValue(value: unknown): string {
  const isPlain = typeof value === 'string' && !MEANS_MORE.test(value);
  return isPlain ? value : JSON.stringify(value);
}
