const HAN = '一二三四五六七八九';
const FIRST_RING = '①'.charCodeAt(0);

/** What stands before and behind the number of an item or a heading. "1.5" and "第一次" are words. */
const FORMS = [
  /^(\*{2}|)(\d{1,9})([.)、．](?!\d)\s*)/,
  /^((?:\*{2})?[（(])(\d{1,3}|[一二三四五六七八九十]{1,3})([)）]\s*)/,
  /^(\*{2}|)([一二三四五六七八九十]{1,3})([、．.]\s*)/,
  /^()([①-⑳])(\s*)/,
  /^((?:\*{2})?第)(\d{1,3}|[一二三四五六七八九十]{1,3})((?:[章节条款篇回卷讲步]|部分)\s*)/,
];
const BEGINNING = /^[*\d（(一二三四五六七八九十①-⑳第]/;

/** Its place in a marker, which stays the same while items are counted anew. */
export const NUMBER = '\0';

export function readNumber(text: string): { readonly number: string; readonly marker: string } | undefined {
  if (!BEGINNING.test(text)) return undefined;
  for (const form of FORMS) {
    const [, before = '', number, behind = ''] = form.exec(text) ?? [];
    if (number) return { number, marker: before + NUMBER + behind };
  }
  return undefined;
}

export function writeMarker(marker: string, number: string): string {
  return number ? marker.replace(NUMBER, number) : marker;
}

export function readValue(number: string): number {
  if (/^\d/.test(number)) return Number(number);
  if (number >= '①' && number <= '⑳') return number.charCodeAt(0) - FIRST_RING + 1;
  const [tens, ones] = number.includes('十') ? number.split('十') : ['', number];
  const ten = number.includes('十') ? 10 * (HAN.indexOf(tens || '一') + 1) : 0;
  return ten + (ones ? HAN.indexOf(ones) + 1 : 0);
}

/** In the signs of another number, as far as these go. */
export function writeNumber(value: number, like: string): string {
  if (/^[①-⑳]/.test(like) && value <= 20) return String.fromCharCode(FIRST_RING + value - 1);
  if (/^\d/.test(like) || value < 1 || value > 99) return String(value);
  const [tens, ones] = [Math.floor(value / 10), value % 10];
  return (tens > 1 ? HAN[tens - 1] : '') + (tens > 0 ? '十' : '') + (HAN[ones - 1] ?? '');
}
