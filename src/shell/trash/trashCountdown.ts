/*
 * Works out how long a trashed note has left and puts that into words. Both the countdown and the
 * deletion label take their time from deletionTime, and parseTrashTime turns stored text into
 * milliseconds.
 */
import { zhCN } from 'date-fns/locale/zh-CN';
import { DAY_MS } from '../../../common/durations';
import type { PageNote } from '../../../common/types/notes/note';
import type { TrashPolicy } from '../../../common/types/notes/trash';
import { formatRelativeTime } from '../../utils/time/storedTimes';

type TrashedNote = Pick<PageNote, 'deleted_at' | 'updated_at'>;

/**
 * Without such an ending, Date.parse would take a date with a time as local time.
 */
const NAMES_ITS_ZONE = /z|[+-]\d\d:?\d\d$/i;

/** Milliseconds; 0 for what can't be read. The database writes UTC without saying so. */
export function parseTrashTime(time: string | null | undefined): number {
  if (!time) return 0;
  const parsed = Date.parse(NAMES_ITS_ZONE.test(time) ? time : `${time.replace(' ', 'T')}Z`);
  return Number.isNaN(parsed) ? 0 : parsed;
}

/** Whole days until the note is deleted for good; null when that never happens by itself. */
export function trashDaysLeft(
  note: TrashedNote,
  policy: TrashPolicy | null,
  now: number = Date.now(),
): number | null {
  if (!policy?.days) return null;
  // An unreadable time counts as 0, so the other one wins. Notes already in the trash when the
  // policy began get the full term from then on.
  const start = Math.max(parseTrashTime(deletionTime(note)), parseTrashTime(policy.since));
  return Math.max(0, Math.ceil((start + policy.days * DAY_MS - now) / DAY_MS));
}

export function trashDaysLabel(days: number): string {
  if (days <= 0) return '即将清除';
  return days === 1 ? '明天清除' : `${days} 天后清除`;
}

export function trashDeletedLabel(note: TrashedNote): string {
  const time = deletionTime(note);
  return time ? `删除于${formatRelativeTime(time, { locale: zhCN })}` : '已删除';
}

function deletionTime({ deleted_at, updated_at }: TrashedNote): string | null {
  // An empty string also falls through to the next choice, which ?? would not do.
  return deleted_at || updated_at || null;
}
