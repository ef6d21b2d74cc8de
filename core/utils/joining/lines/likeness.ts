/** One word, or else all days would look alike. */
const DATE =
  /(?:(?:\d+|[一二三四五六七八九十]+)[年月日号点分])+|(?:周|星期|礼拜)[一二三四五六日天]|(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|(?:Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec)[a-z]* \d+|\d+(?:[-/.:]\d+)+/;
const DATES = new RegExp(DATE, 'gu');
const FIRST_DATE = new RegExp(`^[^\\p{L}\\p{N}|]*(?:${DATE.source})(?![^\\s*_（(：:，,])`, 'u');
const DAYS = new RegExp(`${DATE.source}|\\d+`, 'gu');
/** Chinese has no blanks between its words. */
const WORD = new RegExp(`${DATE.source}|\\p{Script=Han}|[^\\p{Script=Han}\\P{L}]+|\\p{N}+`, 'gu');
const MOST_WORDS = 50;

export type Words = ReadonlySet<string>;

export function findWords(text: string): Words {
  const words = text.slice(0, 10 * MOST_WORDS).match(WORD) ?? [];
  return new Set(words.slice(0, MOST_WORDS));
}

/** Whether a line says nothing but a day or a time. */
export function isDate(line: string): boolean {
  return (
    line.length < MOST_WORDS &&
    /[\d一二三四五六日天y]/.test(line) &&
    !/[\p{L}\p{N}]/u.test(line.replace(DATES, ''))
  );
}

/** As many write above what belongs to a day, with the weather behind it. */
export function beginsWithDate(line: string): boolean {
  return FIRST_DATE.test(line);
}

/** Whether two headings name different days or numbers. */
export function areApart(heading: string, other: string): boolean {
  const days: readonly string[] = heading.match(DAYS) ?? [];
  const others: readonly string[] = other.match(DAYS) ?? [];
  const [name, otherName] = [heading, other].map((text) => text.replace(/[一二三四五六七八九十]+/g, ''));
  if (heading !== other && name === otherName) return true; // As "一组" and "二组" do.
  return days.length > 0 && others.length > 0 && !days.some((day) => others.includes(day));
}

/** Whether one of two lines has all words of the other. */
export function isWithin(line: Words, other: Words): boolean {
  return countCommon(line, other) === Math.min(line.size, other.size);
}

/** From 0 to 1. */
export function compareWords(line: Words, other: Words): number {
  const common = countCommon(line, other);
  // What is left of a line that was cut in two can be less than the line.
  if (common === other.size) return common / (line.size || 1);
  return Math.max((2 * common) / (line.size + other.size), holdsWords(other, line) ? SAME : 0);
}

/** What holds all words of a line is still that line, whatever its numbers have become. */
const SAME = 0.6;

function holdsWords(line: Words, other: Words): boolean {
  const said = [...other].filter((word) => !/^\d/.test(word));
  return other.size > 0 && (said.length > 0 ? said : [...other]).every((word) => line.has(word));
}

function countCommon(first: Words, second: Words): number {
  const [small, large] = first.size < second.size ? [first, second] : [second, first];
  let common = 0;
  for (const word of small) if (large.has(word)) common++;
  return common;
}
