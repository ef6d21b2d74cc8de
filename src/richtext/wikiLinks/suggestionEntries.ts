import { toTitleKey } from '../../../common/markdown/wikiLinks';
import { plainBlanks } from '../../../common/searchWords';

const MOST_TITLES = 8;
/** Before the longer titles that begin alike. */
const EXACT = 1001;

interface SuggestionEntry {
  readonly title: string;
  readonly score: number;
  /** For a title that no note has yet. */
  readonly isCreate?: true;
}

/** The best titles, and the query itself unless a note is called so. */
export function suggestionEntries(typed: string, allTitles: readonly string[]): SuggestionEntry[] {
  const query = typed.trim();
  const matches = [...new Set(allTitles)]
    .map((title) => ({ title, score: scoreWikiTitle(query, title) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score);
  const best = matches.slice(0, MOST_TITLES);
  const isNew = query !== '' && !matches.some(({ title }) => toTitleKey(title) === toTitleKey(query));
  return isNew ? [...best, { title: query, score: -1, isCreate: true }] : best;
}

/** High for a title that holds the query early, low for one that has only its letters in order, else 0. */
export function scoreWikiTitle(query: string, title: string): number {
  if (query === '') return 1;
  const [wanted = '', text = ''] = [query, title].map((name) => plainBlanks(name).toLowerCase());
  if (text === wanted) return EXACT;
  const index = text.indexOf(wanted);
  if (index >= 0) return 1000 - index;

  let score = 0;
  let next = 0;
  for (const letter of wanted) {
    const at = text.indexOf(letter, next);
    if (at < 0) return 0;
    score += at === next && score > 0 ? 5 : 1;
    next = at + letter.length;
  }
  return score;
}
