import type { CellObject } from '@e965/xlsx';

type Format = (cell: CellObject) => string;

const WEEKDAYS = { Sun: '日', Mon: '一', Tue: '二', Wed: '三', Thu: '四', Fri: '五', Sat: '六' } as const;
/** A literal point between the digits of a number in thousands, as in "1.2万". */
const SHIFTED_POINT = /\\\.(0+),/;
/** Quoted, in brackets or escaped it is understood. */
const CURRENCY = /"[^"]*"|\[[^\]]*\]|\\.|([¥￥€£])/g;
const UNKNOWN = /a{3,4}|\[DBNum|\[\$-804\].*d{3,4}|![^!]|[¥￥€£]|\\\.0+,/i;

/** The cell in a form that the library understands. It knows neither weekdays nor amounts as East Asia writes them. */
export function readChineseFormat(cell: CellObject, format: Format): CellObject | undefined {
  const { t, v, z } = cell;
  if ((t !== 'n' && t !== 'd') || typeof z !== 'string' || !UNKNOWN.test(z)) return undefined;
  const isChinese = z.includes('[$-804]') || /a{3,4}/i.test(z);
  const name = isChinese ? format({ t, v, z: 'ddd' }) : '';
  const day = Object.entries(WEEKDAYS).find(([english]) => english === name)?.[1] ?? '';
  const known = z
    .replace(/!(.)/g, '\\$1')
    .replace(/\[(?:\$-[^\]]*|DBNum\d)\]/gi, '')
    .replace(/aaaa|(?<!d)dddd(?!d)/gi, (part) => (day ? `"星期${day}"` : part))
    .replace(/aaa/gi, `"${day}"`)
    .replace(/(?<!d)ddd(?!d)/gi, (part) => (day ? `"周${day}"` : part))
    // With words behind it, the library forgets these.
    .replace(/General(?=.)/i, Number.isInteger(v) ? '0' : '0.##########')
    .replace(CURRENCY, (part, sign?: string) => (sign ? `"${sign}"` : part));
  const [, digits] = SHIFTED_POINT.exec(known) ?? [];
  if (digits === undefined) return { t, v, z: known };
  return { t, v: Number(v) / 10 ** (3 + digits.length), z: known.replace(SHIFTED_POINT, '.$1') };
}
