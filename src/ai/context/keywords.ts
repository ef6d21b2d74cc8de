/**
 * Turns a text into distinct lower-case keywords, leaving out words too common to tell notes
 * apart. Chinese runs are taken from the whole text and not from the split pieces, so "rust语言"
 * still yields 语言 though the mixed piece is dropped. Latin words come first, so the limit cuts
 * Chinese ones before them.
 */
const CONTEXT_STOP_WORDS: ReadonlySet<string> = new Set(
  'the and for with this that from have has 一个 这个 那个 什么 怎么 以及 或者 但是 然后 因为 所以'.split(
    ' ',
  ),
);

const SEPARATORS = /[\s，。！？、,.!?;；:：()[\]{}"'`<>/\\|+=*_~#$%^&@-]+/;
const CHINESE_RUN = /[\u4e00-\u9fa5]{2,}/g;
const LONGEST_CHINESE_WORD = 6;

export function extractKeywords(text: string, limit = 36): string[] {
  const lowered = text.toLowerCase();
  const words = lowered.split(SEPARATORS).filter((piece) => /^[a-z0-9]{2,}$/.test(piece));
  const chinese = (lowered.match(CHINESE_RUN) ?? []).flatMap(splitRun);
  return [...new Set([...words, ...chinese])].filter((word) => !CONTEXT_STOP_WORDS.has(word)).slice(0, limit);
}

/** Nothing marks where a Chinese word ends, so a long run counts as all its pairs. */
function splitRun(run: string): string[] {
  if (run.length <= LONGEST_CHINESE_WORD) return [run];
  return Array.from({ length: run.length - 1 }, (_, start) => run.slice(start, start + 2));
}
