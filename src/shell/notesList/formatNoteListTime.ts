/*
 * Turns a stored time into the text of a list row. Any style but 'absolute' goes to the relative
 * formatter; otherwise the value is parsed and compared with the present to choose the pattern.
 */
import { format, isSameDay, isSameYear } from 'date-fns';
import { zhCN } from 'date-fns/locale/zh-CN';
import { translate } from '../../i18n/translate';
import type { Prefs } from '../../store/usePrefsStore';
import { formatRelativeTime, parseStoredTime } from '../../utils/time/storedTimes';

/** The time of a row: "3 分钟前", or as short a date as today allows. */
export function formatNoteListTime(
  value: string | number | null | undefined,
  style: Prefs['noteListTime'] = 'relative',
): string {
  const unknownText = translate('notes.unknownTime');
  if (style !== 'absolute') return formatRelativeTime(value, { locale: zhCN, unknownText });
  const time = parseStoredTime(value);
  if (!time) return unknownText;
  const now = new Date();
  // At noon on 20 August 2026, 09:05 that day gives "09:05", 3 March gives "3月3日 09:05", and 3
  // March 2023 gives "2023/3/3".
  if (isSameDay(time, now)) return format(time, 'HH:mm');
  return format(time, isSameYear(time, now) ? 'M月d日 HH:mm' : 'yyyy/M/d');
}
