import type { PageNote } from '../../../common/types/notes/note';
import { oncePerNote } from './remembered';

export interface WordCount {
  readonly word: string;
  readonly count: number;
}

export const HOME_STOP_WORDS: ReadonlySet<string> = new Set(
  '一个 没有 自己 这个 那个 可以 因为 所以 如果 然后 已经 已有 复制 链接 广告 联系 来源 剪藏 剪藏于 原文'.split(
    ' ',
  ),
);

const PIECE = /[\u4E00-\u9FA5]{2,4}/g;
const MAX_WORDS = 15;

// Each word gets a number and each note a list of them: counting anew after an edit then reads no text but that one.
const words: string[] = [];
const wordNumbers = new Map<string, number>();

const numbersOf = oncePerNote(({ content }) => {
  const pieces = (content ?? '').match(PIECE) ?? [];
  return Uint32Array.from(pieces.filter((piece) => !HOME_STOP_WORDS.has(piece)).map(numberOf));
});

function numberOf(word: string): number {
  const known = wordNumbers.get(word);
  if (known !== undefined) return known;
  wordNumbers.set(word, words.length);
  return words.push(word) - 1;
}

/** The most frequent first; of equals, the one that is met first. */
export function findTopWords(notes: readonly PageNote[]): readonly WordCount[] {
  const texts = notes.filter((note) => !note.is_deleted).map(numbersOf);
  const counts = new Uint32Array(words.length);
  const asMet: number[] = [];
  for (const text of texts) {
    for (const number of text) {
      const count = counts[number] ?? 0;
      if (count === 0) asMet.push(number);
      counts[number] = count + 1;
    }
  }

  // Years of notes hold a million words: too many to sort for fifteen.
  const top: WordCount[] = [];
  for (const number of asMet) {
    const count = counts[number] ?? 0;
    if (count <= (top[MAX_WORDS - 1]?.count ?? 0)) continue;
    const place = top.findLastIndex((other) => other.count >= count) + 1;
    top.splice(place, 0, { word: words[number] ?? '', count });
    top.length = Math.min(top.length, MAX_WORDS);
  }
  return top;
}
