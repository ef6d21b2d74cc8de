/** Names that end in two pluses. A small letter is a variable. */
const NAME = /^(?:[a-zCG]|(?:MS)?VC|clang|lib(?:std)?c|Notepad)$/;
/** As in "++i 和 i++ 的区别", in either order. */
const INCREMENTS = /^(?:([a-z])\+\+.*\+\+\1|\+\+([a-z])(?![a-z\d]).*(?<![a-z\d])\2\+\+)$/s;
/** In "a+++b" no plus is a mark. */
const SUM = /^[a-z\d]\+$/i;
const LONGEST_WORD = 20;
/** A line with thousands isn't read to its end for each. */
const MOST_MARKS = 30;

/**
 * Whether the `++` on both sides underline the text from `start` to `end`. Behind a Latin word they may belong to it, as in "C++ and C++" and
 * "用C++写，比C++快", but those of "un++believ++able" and "维生素C++很重要++" do not. Alone between brackets they are words, as in
 * "尿蛋白（++），潜血（++）".
 */
export function isUnderline(text: string, start: number, end: number): boolean {
  const words = text.slice(start, end);
  const beside = text.slice(Math.max(0, start - 4), start - 2);
  if (SUM.test(beside) || (/\p{Ps}\+?$/u.test(beside) && /^\+?\p{Pe}/u.test(words))) return false;
  const before = wordBefore(text, start - 2);
  const last = wordBefore(text, end);
  if (before !== '' && last !== words) {
    if (before === last || /^[\s\p{P}]/u.test(words)) return false;
    if (NAME.test(before) && (last !== '' || countMarks(text, start) % 2 === 0)) return false;
  }
  const [after = ''] = /^[a-z\d]*/i.exec(text.slice(end + 2, end + 2 + LONGEST_WORD)) ?? [];
  return !INCREMENTS.test(`${before}++${words}++${after}`);
}

/** Those up to the next name in the line. An even number of them needs no other one. */
function countMarks(text: string, start: number): number {
  let count = 0;
  let from = start;
  for (let at = text.indexOf('++', from); at >= 0 && count < MOST_MARKS; at = text.indexOf('++', from)) {
    const word = wordBefore(text, at);
    const isName = NAME.test(word) && at - word.length > from;
    if (isName || text.slice(from, at).includes('\n')) break;
    if (text[at - 1] !== '\\') count++;
    from = at + 2;
  }
  return count;
}

/** The Latin letters and digits that end there. */
function wordBefore(text: string, end: number): string {
  return /[a-z\d]*$/i.exec(text.slice(Math.max(0, end - LONGEST_WORD), end))?.[0] ?? '';
}
