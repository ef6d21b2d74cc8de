/*
 * Reads from a single note what the home page lists and sorts by: its times, plain text, title and
 * clip source. Titles fall back on the plain text, and neither reads the content of a whiteboard.
 * The two times are kept per note object, so changing a note in place would leave them stale.
 */
import { zhCN } from 'date-fns/locale/zh-CN';
import { cutText, inOneLine } from '../../../common/cutText';
import { isRecord } from '../../../common/isRecord';
import type { PageNote } from '../../../common/types/notes/note';
import { hasMeaningfulTitle } from '../../utils/notes/noteTitles';
import { cachedNotePreview } from '../../utils/previews/cachedNotePreview';
import { formatRelativeTime, parseStoredTime } from '../../utils/time/storedTimes';
import { oncePerNote } from './remembered';

/** A time that can't be read counts as the oldest. */
const instant = (time: string) => parseStoredTime(time)?.getTime() ?? 0;

export const createdAt = oncePerNote((note) => instant(note.created_at));
/**
 * An empty `updated_at` gives way to the creation time; one that is there but unreadable gives 0.
 */
export const changedAt = oncePerNote((note) => instant(note.updated_at || note.created_at));

/** Without its marks; nothing for a whiteboard. */
export function plainText(note: PageNote): string {
  if (note.note_type === 'whiteboard') return '';
  const preview = cachedNotePreview(note);
  return 'text' in preview ? preview.text.trim() : '';
}

export function homeNoteTitle(note: PageNote): string {
  const title = (note.title ?? '').trim();
  if (hasMeaningfulTitle({ title })) return inOneLine(title);
  if (note.note_type === 'whiteboard') return '画布笔记';
  return cutText(plainText(note), 40) || '未命名笔记';
}

export function timeAgo(time: string): string {
  return formatRelativeTime(time, { locale: zhCN });
}

/** Without parsing: it is asked of every note. */
export function isClipNote({ meta }: PageNote): boolean {
  return meta?.includes('"type":"clip"') ?? false;
}

export function clipSiteLabel({ meta }: PageNote): string {
  try {
    const parsed: unknown = JSON.parse(meta ?? '');
    const { site, url } = isRecord(parsed) && isRecord(parsed.source) ? parsed.source : {};
    // With neither a site nor a usable URL, `new URL` throws, and the catch below turns that into
    // an empty label.
    return site ? String(site) : new URL(String(url)).hostname.replace(/^www\./, '');
  } catch {
    return ''; // The note is listed all the same.
  }
}
