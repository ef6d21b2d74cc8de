import type { Texts } from './readTexts';

/** What the user types right after the key. */
export const WORDS = 'abc xyz';

type Change = readonly [place: string, text: string];

interface Outcome {
  readonly before: Texts;
  readonly after: Texts;
  /** Where the words belong. */
  readonly wanted?: RegExp;
  /** What the user wrote before the key, if that has to stay. */
  readonly former: string;
  /** The key itself was to change the text. */
  readonly mayChange?: boolean;
  /** What the next letter may replace. */
  readonly selected?: RegExp;
}

export function findFaults({ before, after, wanted, former, mayChange, selected }: Outcome): string[] {
  const changes = listChanges(before, after);
  const faults: string[] = [];
  if (wanted && !standsIn(changes, wanted)) faults.push(`"${WORDS}" is not in ${wanted}`);
  if (mayChange) return faults;
  for (const [place] of changes) {
    if (selected?.test(place)) continue;
    if (/^(note|title|todo)/.test(place) && !after.get(place)?.includes(before.get(place) ?? '')) {
      faults.push(`${place} was replaced`);
    }
  }
  if (![...after.values()].some((text) => text.includes(former)))
    faults.push('What was typed before is lost');
  return faults;
}

/** New records are named so. */
export function listChanges(before: Texts, after: Texts): Change[] {
  return [...after]
    .filter(([place, text]) => before.get(place) !== text && text.trim() !== '')
    .map(([place, text]) => [before.has(place) || !/ \d+$/.test(place) ? place : `new ${place}`, text]);
}

export function standsIn(changes: readonly Change[], wanted: RegExp): boolean {
  return (
    wanted.source === '(?:)' ||
    changes.some(([place, text]) => wanted.test(place) && !place.includes('hidden') && text.includes(WORDS))
  );
}
