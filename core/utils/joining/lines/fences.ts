/** What stands between two lines that belong together. */
export interface Fence {
  readonly closer: RegExp;
  /** Code and formulas, in which nothing is an item. */
  readonly isRaw: boolean;
}

const CODE = /^(?:`{3,}(?!.*`)|~{3,})/;
const FIELD = /^[\w-]+:/;

/** Those that are text unless they are closed. */
const OTHERS: readonly (Fence & { readonly opener: RegExp })[] = [
  { opener: /^\$\$(?!.*\$\$)/, closer: /(?<!\\)\$\$\s*$/, isRaw: true },
  { opener: /^\\\[(?!.*\\\])/, closer: /\\\]\s*$/, isRaw: true },
  { opener: /^:::\s*zezar-table/, closer: /^:::\s*$/, isRaw: true },
  { opener: /^:::+\s*\S/, closer: /^:::+\s*$/, isRaw: false },
];

export function opensFence(words: string): boolean {
  return CODE.test(words) || OTHERS.some(({ opener }) => opener.test(words));
}

/** Answers for each line of a text what it opens. */
export function createFenceFinder(sources: readonly string[]) {
  const lastClosers = new Map<RegExp, number>();
  const findLast = (closer: RegExp) => {
    const last =
      lastClosers.get(closer) ??
      sources.findLastIndex((source) => closer.test(source.replace(/^[\s>]+/, '')));
    lastClosers.set(closer, last);
    return last;
  };
  return (words: string, at: number): Fence | undefined => {
    const [code] = CODE.exec(words) ?? [];
    if (code) return { closer: new RegExp(`^${code}${code[0]}*\\s*$`), isRaw: true };
    const isFrontMatter = at === 0 && words === '---' && FIELD.test(sources[1] ?? '');
    if (isFrontMatter) return { closer: /^---\s*$/, isRaw: true };
    return OTHERS.find(({ opener, closer }) => opener.test(words) && findLast(closer) > at);
  };
}
