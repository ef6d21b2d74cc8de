/** In letters. An ideograph says as much as several. */
const MIN_CONTENT_LEN = 5;
const MAX_KEYWORDS = 48;
/** Single ideographs, words with what sets them apart ("C++", "3.5%", "-18"), and signs such as those of currencies. */
const WORDS =
  /\p{Script=Han}|(?:(?<![\p{L}\p{N}])-(?=\d))?(?:(?!\p{Script=Han})[\p{L}\p{M}\p{N}])+(?:[+#%]+|\.\d+)*|\p{S}/gu;
/** English words that stand in any sentence. */
const FILLERS = new Set(
  [
    'about am an and any are as at be been but by can could did do does for from had has have he her here his how if in',
    'into is it its me may might mine must my no not of on or our please shall she should so some than that the their',
    'them then there these they this those to too us very was we were what when where which who whom whose why will',
    'with would you your',
  ].flatMap((line) => line.split(' ')),
);

/** Why a text is not worth remembering, if it is not. */
export function findRefusal(content: string): 'too_short' | 'no_semantic_value' | undefined {
  const text = content.trim();
  if (text.replace(/\p{Script=Han}/gu, '--').length < MIN_CONTENT_LEN) return 'too_short';
  return /^[\s\d\p{P}]+$/u.test(text) ? 'no_semantic_value' : undefined;
}

export function normalizeText(text: string): string {
  return text.toLowerCase().replace(/[\s\p{P}\p{S}]/gu, '');
}

/** Whether a text has all the words of another, in their order. Only then can it stand in the other's place. */
export function saysAllOf(text: string, other: string): boolean {
  const words = wordsOf(text);
  let next = 0;
  for (const word of wordsOf(other)) {
    next = words.indexOf(word, next) + 1;
    if (next === 0) return false;
  }
  return true;
}

export function bigramSet(text: string): Set<string> {
  return new Set(pairsOf(normalizeText(text)));
}

export function jaccard(a: ReadonlySet<string>, b: ReadonlySet<string>): number {
  if (a.size === 0 || b.size === 0) return 0;
  const shared = [...a].filter((pair) => b.has(pair)).length;
  return shared / (a.size + b.size - shared);
}

/** Latin words, then pairs of ideographs: Chinese has no spaces to tell its words by. */
export function keywordTerms(text: string | null | undefined): string[] {
  const lower = (text ?? '').toLowerCase();
  const words = lower.match(/[a-z0-9][a-z0-9_.-]+/g) ?? [];
  const runs = lower.match(/[\u3400-\u9fff\uf900-\ufaff]+/g) ?? [];
  return [...new Set([...words, ...runs.flatMap(pairsOf)])].slice(0, MAX_KEYWORDS);
}

/** Those of a question that say what it is about. */
export function tellingTerms(question: string): string[] {
  return keywordTerms(question).filter((term) => !FILLERS.has(term));
}

function wordsOf(text: string): readonly string[] {
  return text.toLowerCase().match(WORDS) ?? [];
}

function pairsOf(text: string): string[] {
  if (text.length === 1) return [text];
  return Array.from({ length: text.length - 1 }, (_, index) => text.slice(index, index + 2));
}
