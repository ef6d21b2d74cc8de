import { format } from 'date-fns';

/** Local time as the Chinese locale writes it: 2026/3/5 08:00:00. */
export function chineseDateTime(moment: number | Date): string {
  return format(moment, 'y/M/d HH:mm:ss');
}

export function chineseDate(moment: number | Date): string {
  return format(moment, 'y/M/d');
}

/** 2026年12月21日星期一 08:00 */
export function chineseLongDateTime(moment: Date): string {
  return format(moment, `y年M月d日星期${'日一二三四五六'.charAt(moment.getDay())} HH:mm`);
}
