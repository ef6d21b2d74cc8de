import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { ImportedNote, V1ImportInfo } from '../../../../common/types/files/noteTransfer';
import type { SettingValue } from '../../../../common/types/system/setting';
import type { NewTodo } from '../../../../common/types/todos/todo';
import { formatLocalTime, readTime } from '../../../utils/time/timeText';
import { isSharedSetting } from '../../sync/storage/syncableSettings';

type Fields = Readonly<Record<string, unknown>>;

export interface V1Todo extends NewTodo {
  readonly done: boolean;
}

/** An export file of the program's first generation, in the terms of this one. */
export interface V1Export {
  readonly notes: readonly ImportedNote[];
  readonly todos: readonly V1Todo[];
  /** In the order in which they are written. Empty for a file without settings. */
  readonly settings: readonly (readonly [key: string, value: SettingValue])[];
  readonly importInfo: V1ImportInfo;
}

/**
 * A file with a settings record yields a value for each of these keys, even for those it lacks.
 */
const SETTING_DEFAULTS = {
  backgroundImage: '',
  backgroundBlur: 0,
  backgroundBrightness: 100,
  inputRadius: 25,
  blockRadius: 6,
};

export function readV1Export(file: Fields): V1Export {
  const data = fieldsOf(file.data);
  const notes = readList(data, 'notes').map(readNote);
  const todos = readList(data, 'todos').map(readTodo);
  return {
    notes,
    todos,
    settings: isRecord(data.settings) ? readSettings(data.settings) : [],
    importInfo: {
      version: String(file.version),
      exportTime: file.exportTime ? String(file.exportTime) : undefined,
      appVersion: file.appVersion ? String(file.appVersion) : undefined,
      notesCount: notes.length,
      todosCount: todos.length,
    },
  };
}

/**
 * A missing or null list counts as empty. One entry that is no record rejects the whole list, so
 * none of its entries is converted.
 */
function readList(data: Fields, name: string): readonly Fields[] {
  const list = data[name] ?? [];
  if (!Array.isArray(list) || !list.every(isRecord)) throw new Error(`${name} 不是有效的列表`);
  return list;
}

function readNote({ text, createdAt }: Fields): ImportedNote {
  // Text and numbers pass as they are. Anything else, such as a missing time, becomes the moment
  // of the import.
  const time = typeof createdAt === 'string' || typeof createdAt === 'number' ? createdAt : Date.now();
  return { title: '', content: String(text ?? ''), category: 'default', createdAt: time, updatedAt: time };
}

function readTodo({ text, done, ddl, quadrant }: Fields): V1Todo {
  return { content: String(text ?? ''), done: Boolean(done), ...readDueDate(ddl), ...readQuadrant(quadrant) };
}

/** What is no date, such as "next week", is kept in the description. */
function readDueDate(ddl: unknown): Pick<NewTodo, 'due_date' | 'description'> {
  if (!ddl) return {};
  const text = String(ddl).trim();
  // A number counts as milliseconds since 1970. Either way can give an invalid date, which shows
  // as NaN below.
  const moment = typeof ddl === 'number' ? new Date(ddl) : readTime(text);
  if (Number.isNaN(moment.getTime())) return { description: text };
  // A number or a text with a colon names a time of day, so it is kept as an instant in UTC.
  if (typeof ddl === 'number' || text.includes(':')) return { due_date: moment.toISOString() };
  // A plain "2024-05-01" stays as typed, because a trip through UTC could move it to a
  // neighbouring day.
  return { due_date: /^\d{4}-\d\d-\d\d$/.test(text) ? text : formatLocalTime(moment).slice(0, 10) };
}

/** A quadrant is named by its number, from 1 (urgent and important) to 4, or in words: "important-not-urgent". */
function readQuadrant(quadrant: unknown): Pick<NewTodo, 'is_important' | 'is_urgent'> {
  const name = String(quadrant ?? '').toLowerCase();
  const number = /\d/.exec(name)?.[0];
  // A negated word does not count. "important-not-urgent" has no digit, so the words decide:
  // "important" holds, and "not-urgent" matches the pattern, which leaves is_urgent false.
  const says = (word: string) => name.includes(word) && !new RegExp(`(?:not|un)[-_ ]?${word}`).test(name);
  return {
    is_important: number === '1' || number === '2' || says('important'),
    is_urgent: number === '1' || number === '3' || says('urgent'),
  };
}

function readSettings(settings: Fields): V1Export['settings'] {
  const entries: [string, unknown][] = [
    // A file of notes must not be able to say where this computer sends its keys.
    ...Object.entries(fieldsOf(settings.customColors)).filter(([key, value]) => isSharedSetting(key, value)),
    ...Object.entries(SETTING_DEFAULTS).map(([key, standard]): [string, unknown] => [
      key,
      settings[key] || standard,
    ]),
  ];
  return entries.flatMap(([key, value]) => {
    if (value === undefined || value === null) return [];
    // Numbers and booleans become text, so a blur of 0 is returned as "0". Objects stay as they
    // are.
    return [[key, typeof value === 'object' ? value : String(value)] as const];
  });
}
