/*
 * Builds one flat index of the settings at import, from the tabs, their keyword rows and the
 * shortcuts, and searches it by plain substring. A query is split into words, and each entry is
 * scored against them. Entries that miss a word drop out, and the rest are sorted and cut to the
 * limit.
 */
import { englishOf } from '../../i18n/englishOf';
import { SETTINGS_TAB_GROUPS } from '../sections';
import { type KeywordRow, SETTINGS_SEARCH_KEYWORDS } from './keywords';
import { SHORTCUT_ROWS } from './shortcutRows';

export interface SearchEntry {
  /**
   * Made of the tab's id and the row's position, as in "2-0", so it changes when rows are moved.
   */
  readonly id: string;
  readonly tab: number;
  readonly label: string;
  /** The name of its tab. */
  readonly category: string;
  /**
   * Not searched: 高级 doesn't find 网络代理, which stands in the group of that name.
   */
  readonly group?: string;
  readonly keywords: string;
  /** What the row or heading is called to which it leads, in any language. */
  readonly namesOnPage: readonly string[];
}

interface SearchResult extends SearchEntry {
  readonly score: number;
}

/**
 * Has to stand above the index, because rowsOf reads it while the index is built at import.
 */
const SHORTCUTS_TAB = 2;
const MOST_RESULTS = 16;
const SCORES = { wholeLabel: 10, inLabel: 4, elsewhere: 1 } as const;

/** Each tab itself, and then what is in it. */
export const SETTINGS_SEARCH_INDEX: readonly SearchEntry[] = SETTINGS_TAB_GROUPS.flatMap(
  ({ label: group, items }) =>
    items.flatMap(({ id: tab, name: category }) => [
      { id: `${tab}-category`, tab, label: category, category, group, keywords: '', namesOnPage: [category] },
      ...rowsOf(tab).map(([label, keywords, nameOnPage = label], row) => ({
        id: `${tab}-${row}`,
        tab,
        label,
        category,
        group,
        keywords: [keywords, ...keywords.split(' ').flatMap(englishOf)].join(' '),
        namesOnPage: [nameOnPage, ...englishOf(nameOnPage)],
      })),
    ]),
);

function rowsOf(tab: number): readonly KeywordRow[] {
  const rows = SETTINGS_SEARCH_KEYWORDS[tab] ?? [];
  return tab === SHORTCUTS_TAB ? [...rows, ...SHORTCUT_ROWS] : rows;
}

/** The entries in which every word of the query occurs, the best first. */
export function searchSettings(query: string): SearchResult[] {
  const tokens = query.toLowerCase().split(/\s+/).filter(Boolean);
  return SETTINGS_SEARCH_INDEX.map((entry) => ({ ...entry, score: scoreEntry(entry, tokens) }))
    .filter(({ score }) => score > 0)
    .sort((one, other) => other.score - one.score)
    .slice(0, MOST_RESULTS);
}

function scoreEntry(entry: SearchEntry, tokens: readonly string[]): number {
  const label = entry.label.toLowerCase();
  // The blank between the parts keeps a word from matching across two of them.
  const text = [label, entry.category, entry.keywords, ...entry.namesOnPage].join(' ').toLowerCase();
  if (!tokens.every((token) => text.includes(token))) return 0;
  const scoreToken = (token: string) => {
    // A word holds no blank, so a label with one never counts as whole: "MCP 服务" gets 4 + 4 = 8.
    if (label === token) return SCORES.wholeLabel;
    return label.includes(token) ? SCORES.inLabel : SCORES.elsewhere;
  };
  // An empty query passes the check above, but sums to 0 and so finds nothing.
  return tokens.reduce((sum, token) => sum + scoreToken(token), 0);
}
