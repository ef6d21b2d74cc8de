import { readStored, writeStored } from '../pageStorage';

export type Size = readonly [width: number, height: number];

const ITEM = 'zezar-drawn-sizes';
/** The oldest go. With their names these take some 200 kB. */
const MAX_SIZES = 3000;
/** Longer names are images that stand in the text themselves, and are there at once. */
const MAX_NAME_LENGTH = 500;
const PAUSE_MS = 1000;

let known: Map<string, Size> | undefined;
/** They wait to be stored. */
const drawnSince = new Map<string, Size>();

/** How large something was when it was last drawn on this computer, for what comes later than the text around it. */
export function findDrawnSize(name: string): Size | undefined {
  known ??= readSizes();
  return known.get(name);
}

export function keepDrawnSize(name: string, size: Size): void {
  if (name.length > MAX_NAME_LENGTH || String(findDrawnSize(name)) === String(size)) return;
  known?.set(name, size);
  if (drawnSince.size === 0) setTimeout(store, PAUSE_MS);
  drawnSince.set(name, size);
}

function store(): void {
  // Other windows have drawn things, too.
  const sizes = readSizes();
  for (const [name, size] of drawnSince) {
    sizes.delete(name);
    sizes.set(name, size);
  }
  drawnSince.clear();
  writeStored(ITEM, [...sizes].slice(-MAX_SIZES));
}

function readSizes(): Map<string, Size> {
  const stored = readStored(ITEM);
  return new Map(Array.isArray(stored) ? stored.filter(isEntry) : []);
}

function isEntry(entry: unknown): entry is [string, Size] {
  if (!Array.isArray(entry)) return false;
  const [name, size] = entry;
  return typeof name === 'string' && Array.isArray(size) && size.every(Number.isFinite);
}
