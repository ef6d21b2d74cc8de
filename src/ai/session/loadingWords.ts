/** Shown in turn while the assistant works. */
export const LOADING_WORDS: readonly string[] = `
  Absorbing, Aggregating, Aligning, Analyzing, Assembling, Baking, Blending, Brewing, Building, Bundling,
  Calculating, Churning, Clustering, Coalescing, Composing, Compressing, Computing, Crunching, Smooshing,
  Decoding, Decomposing, Diagnosing, Digesting, Encoding, Evaluating, Exploring, Extracting, Filtering,
  Formatting, Formulating, Generating, Gathering, Grokking, Hashing, Harvesting, Indexing, Inferring,
  Initializing, Integrating, Iterating, Joining, Judging, Loading, Linking, Layering, Mapping, Matching,
  Merging, Mining, Modelling, Normalizing, Narrowing, Optimizing, Organizing, Parsing, Processing,
  Polishing, Programming, Projecting, Quantizing, Querying, Queueing, Rendering, Refactoring, Retrieving,
  Routing, Sampling, Scraping, Searching, Sorting, Synthesizing, Solving, Translating, Traversing,
  Tracing, Trimming, Updating, Unifying, Validating, Vectorizing, Verifying, Weaving, Wrangling,
  Accomplishing, Actualizing, Brainstorming, Cogitating, Concocting, Conjuring, Contemplating, Crafting,
  Daydreaming, Deliberating, Dreaming up, Enchanting, Envisioning, Fermenting, Finessing, Forging,
  Hatching, Ideating, Imagining, Inventing, Manifesting, Marinating, Mulling, Musing, Noodling,
  Orchestrating, Percolating, Pondering, Puzzling, Reticulating, Ruminating, Scheming, Simmering,
  Sketching, Spellcasting, Stewing, Tinkering, Transmuting, Untangling, Whisking, Wondering`
  .split(',')
  .map((word) => word.trim());

/**
 * Upper limit on how many past picks are held back; shorter lists remember fewer.
 */
const REMEMBERED_PICKS = 8;
/**
 * Keyed by the array object itself, so each list has its own history, and an equal but newly built
 * array starts with none.
 */
const recentPicks = new WeakMap<readonly string[], readonly string[]>();

/** A random word that isn't among the last few picked from this list. */
export function pickLoadingWord(words: readonly string[] = LOADING_WORDS): string {
  // With one word there is nothing to vary. Letting it through would also make the slice below
  // start at zero and keep the whole history.
  if (words.length <= 1) return words[0] ?? '';
  const recent = recentPicks.get(words) ?? [];
  const fresh = words.filter((word) => !recent.includes(word));
  // The fallback serves lists with repeated words: for ['a', 'a'] the remembered 'a' rules out
  // both entries, and the first word is taken.
  const word = fresh[Math.floor(Math.random() * fresh.length)] ?? words[0] ?? '';
  // At least one distinct word must stay free, hence length minus one: two words remember one pick
  // and so alternate, while twenty remember eight.
  recentPicks.set(words, [...recent, word].slice(-Math.min(REMEMBERED_PICKS, words.length - 1)));
  return word;
}
