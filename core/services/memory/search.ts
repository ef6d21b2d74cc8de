/*
 * Finds a user's memories for a query and returns the best within a count and a token budget. The
 * query is embedded once; measureAgainst makes of it a function that gives each row a relevance
 * from 0 to 1. Rows below the threshold drop out before scoreOf adds age, importance and source,
 * and takeWithinBudget cuts the sorted list. The counters in the shared context change along the
 * way.
 */
import { DAY_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { FoundMemory, MemorySearchOptions } from '../../../common/types/ai/memory';
import { getInstance } from '../../dao/DatabaseManager';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import type { Embedding, MemoryRow } from '../../dao/memories/rows';
import { toItem } from './items';
import { isLayer, MEMORY_LAYERS } from './layers';
import type { MemoryContext } from './MemoryContext';
import { EMBEDDING_MODELS } from './models/modelTable';
import { tellingTerms } from './text';
import { similarityTo } from './vectors';

const MAX_SEARCH_CANDS = 5000;
const DEFAULT_MIN_RELEVANCE = 0.15;
/**
 * This vecFloor serves models that are not in the table.
 */
const DEFAULTS = { limit: 5, maxTokens: 2000, vecFloor: 0.4 } as const;
/**
 * The weights add up to 1, so a score stays between 0 and 1 as long as its parts do.
 */
const RANK_WEIGHTS = { relevance: 0.7, freshness: 0.1, importance: 0.1, credibility: 0.1 } as const;
const MUCH_CHINESE = 0.3;
/** Of the meaning, where the model hardly tells Chinese sentences apart. */
const UNRELIABLE_WEIGHT = 0.25;
const DECAY_HALF_LIFE_DAYS = 90;

const SOURCE_CREDIBILITY = new Map<string | null, number>([
  ['user_manual', 1],
  ['ai_auto', 0.85],
  ['ai_extract', 0.8],
  ['user_note', 0.7],
  ['user_todo', 0.6],
  ['historical_analysis', 0.5],
]);

interface Ranked {
  readonly row: MemoryRow;
  readonly relevance: number;
  readonly score: number;
}

/** The best first. Meaning and keywords both count, so that a memory without a fitting vector is still found. */
export async function searchMemories(
  { dao, counters, embed }: MemoryContext,
  userId: string,
  query: string,
  options: MemorySearchOptions,
): Promise<FoundMemory[]> {
  counters.searches++;
  const relevanceOf = measureAgainst(query, await embed(query));
  // With `??` a threshold of 0 is respected and lets every candidate through.
  const threshold = options.threshold ?? options.minScore ?? DEFAULT_MIN_RELEVANCE;
  const { category, layers, exceptSource } = options;
  const now = Date.now();

  const ranked: Ranked[] = [];
  // The limit applies before any scoring: a row beyond it is not considered, however well it would
  // fit.
  for (const row of dao.find.active({ userId, category, layers, limit: MAX_SEARCH_CANDS })) {
    if (exceptSource && row.source_key === exceptSource) continue;
    const relevance = relevanceOf(row);
    if (relevance >= threshold) ranked.push({ row, relevance, score: scoreOf(row, relevance, now) });
  }
  ranked.sort((a, b) => b.score - a.score);

  const found = takeWithinBudget(ranked, options);
  if (found.length > 0) {
    counters.hits++;
    if (options.touch !== false) void countAccess(dao, found);
  }
  return found;
}

/** Nobody waits for it, and a search finds the same without it. */
async function countAccess(dao: MemoryDAO, found: readonly FoundMemory[]): Promise<void> {
  try {
    await getInstance().whenWritable(() => dao.write.countAccess(found.map(({ id }) => id)));
  } catch (error) {
    console.warn('[Mem0] Access not counted:', errorMessage(error));
  }
}

function measureAgainst(query: string, embedding: Embedding): (row: MemoryRow) => number {
  const model = EMBEDDING_MODELS.get(embedding.model);
  const floor = model?.vecFloor ?? DEFAULTS.vecFloor;
  const cjkFloor = model?.cjkFloor ?? floor;
  const share = chineseShare(query);
  const weight = model?.cjkReliable === false && share >= MUCH_CHINESE ? UNRELIABLE_WEIGHT : 1;
  const terms = tellingTerms(query);
  return (row) => {
    const similarity = similarityTo(embedding, row);
    // One ideograph in the query is enough for the higher floor, while a row needs a share of 0.3.
    // The row's text is looked at only above the lower floor, because below it the meaning comes
    // to 0 anyway.
    const isChinese = share > 0 || (similarity > floor && chineseShare(row.content) >= MUCH_CHINESE);
    const noise = isChinese ? cjkFloor : floor;
    // Stretches what lies above the noise to 0 to 1: with a floor of 0.25, a similarity of 0.7
    // gives 0.45 / 0.75 = 0.6.
    const byMeaning = Math.min(1, Math.max(0, (similarity - noise) / (1 - noise))) * weight;
    const content = row.content.toLowerCase();
    // Terms match as substrings, so 'tea' is also found in 'team'. Without terms the divisor 1
    // avoids NaN, which would fail every threshold.
    const byWords = terms.filter((term) => content.includes(term)).length / (terms.length || 1);
    // The stronger signal counts in full and the weaker adds a fifth of itself: 0.6 and 1 make
    // 1.12, cut to 1.
    return Math.min(1, Math.max(byMeaning, byWords) + 0.2 * Math.min(byMeaning, byWords));
  };
}

function chineseShare(text: string): number {
  return (text.match(/[\u3400-\u9fff]/g)?.length ?? 0) / (text.length || 1);
}

function scoreOf(row: MemoryRow, relevance: number, now: number): number {
  const layer = row.memory_layer;
  const ageInDays = (now - (row.updated_at || row.created_at)) / DAY_MS;
  // Halves every 90 days, so 180 days give 0.25; a profile memory does not age.
  const freshness = layer === 'profile' ? 1 : 0.5 ** (ageInDays / DECAY_HALF_LIFE_DAYS);
  // An importance of 0 counts as not set and gives way to that of the layer.
  const importance = row.importance_score || (isLayer(layer) ? MEMORY_LAYERS[layer].importance : 0.5);
  return (
    RANK_WEIGHTS.relevance * relevance +
    RANK_WEIGHTS.freshness * freshness +
    RANK_WEIGHTS.importance * importance +
    RANK_WEIGHTS.credibility * (SOURCE_CREDIBILITY.get(row.source) ?? 0.5)
  );
}

/** The best one is given however long it is. */
function takeWithinBudget(
  ranked: readonly Ranked[],
  { limit, maxTokens }: MemorySearchOptions,
): FoundMemory[] {
  const found: FoundMemory[] = [];
  let tokens = 0;
  for (const { row, score, relevance } of ranked) {
    if (found.length >= (limit || DEFAULTS.limit)) break;
    // Estimates one token for two characters. The first row over the budget ends the list, even if
    // a shorter one further down would still fit.
    tokens += Math.ceil(row.content.length / 2);
    if (found.length > 0 && tokens > (maxTokens || DEFAULTS.maxTokens)) break;
    found.push({ ...toItem(row), score, vecScore: relevance });
  }
  return found;
}
