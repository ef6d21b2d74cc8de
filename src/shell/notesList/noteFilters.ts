import { DAY_MS } from '../../../common/durations';
import { isRecord } from '../../../common/isRecord';
import type { PageNote } from '../../../common/types/notes/note';
import type { FilterOption } from '../../ui/filters/FilterOptionChip';
import { parseStoredTime } from '../../utils/time/storedTimes';
import { hasPicture } from './hasPicture';

/** The chosen keys of each filter. One without any lets every note pass. */
export interface NoteFilters {
  readonly tags: readonly string[];
  readonly modified: readonly string[];
  readonly type: readonly string[];
  readonly pin: readonly string[];
  readonly images: readonly string[];
}

export const NO_FILTERS: NoteFilters = { tags: [], modified: [], type: [], pin: [], images: [] };

interface OptionFilter {
  readonly name: Exclude<keyof NoteFilters, 'tags'>;
  readonly title: string;
  readonly options: readonly FilterOption[];
}

/** In the order in which they are on offer, below the tags. */
export const OPTION_FILTERS: readonly OptionFilter[] = [
  {
    name: 'modified',
    title: '修改时间',
    options: [
      { key: 'today', label: '今天' },
      { key: '7d', label: '7 天内' },
      { key: '30d', label: '30 天内' },
    ],
  },
  {
    name: 'type',
    title: '类型',
    options: [
      { key: 'markdown', label: '笔记' },
      { key: 'whiteboard', label: '画布' },
      { key: 'clip', label: '网页剪藏' },
    ],
  },
  {
    name: 'pin',
    title: '置顶',
    options: [
      { key: 'pinned', label: '已置顶' },
      { key: 'unpinned', label: '未置顶' },
    ],
  },
  {
    name: 'images',
    title: '图片',
    options: [
      { key: 'has', label: '有图片' },
      { key: 'none', label: '没有图片' },
    ],
  },
];

/** "Today" is the last 24 hours, not the day of the calendar. */
const WINDOWS: Readonly<Record<string, number>> = { today: DAY_MS, '7d': 7 * DAY_MS, '30d': 30 * DAY_MS };

export function countFilters(filters: NoteFilters): number {
  return Object.values(filters).flat().length;
}

/** The notes outside the trash that pass every filter, in their order. */
export function filterNotes(
  notes: readonly PageNote[],
  filters: NoteFilters,
  now: number = Date.now(),
): readonly PageNote[] {
  const tests = [
    (note: PageNote) => !note.is_deleted,
    testTags(filters.tags),
    testChoice(filters.pin, 'pinned', (note) => Boolean(note.is_pinned)),
    testChoice(filters.images, 'has', (note) => hasPicture(note.content ?? '')),
    testTime(filters.modified, now),
    testType(filters.type),
  ].filter((test) => test !== null);
  return notes.filter((note) => tests.every((test) => test(note)));
}

type Test = ((note: PageNote) => boolean) | null;

/** A tag stands for those below it as well: "work" also finds "work/meeting". */
function testTags(selected: readonly string[]): Test {
  if (selected.length === 0) return null;
  return ({ tags }) =>
    selected.some((wanted) => tags.some((tag) => tag === wanted || tag.startsWith(`${wanted}/`)));
}

/** For two options that exclude each other: both together are like none. */
function testChoice(
  selected: readonly string[],
  keyOfThose: string,
  isOneOfThose: (note: PageNote) => boolean,
): Test {
  if (selected.length !== 1) return null;
  const isWanted = selected[0] === keyOfThose;
  return (note) => isOneOfThose(note) === isWanted;
}

function testTime(selected: readonly string[], now: number): Test {
  if (selected.length === 0) return null;
  const longest = Math.max(...selected.map((key) => WINDOWS[key] ?? 0));
  return ({ updated_at, created_at }) => {
    const time = parseStoredTime(updated_at || created_at);
    return time !== null && now - time.getTime() <= longest;
  };
}

/** A clipped web page is a note, and has a choice of its own besides. */
function testType(selected: readonly string[]): Test {
  if (selected.length === 0) return null;
  return (note) =>
    selected.includes(note.note_type || 'markdown') || (selected.includes('clip') && isWebClip(note));
}

function isWebClip({ meta }: PageNote): boolean {
  if (!meta) return false;
  try {
    const { source } = JSON.parse(meta) ?? {};
    return isRecord(source) && source.type === 'clip';
  } catch {
    return false;
  }
}
