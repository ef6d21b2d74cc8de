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
  const faults: string[] = [];
  if (wanted && !standsIn(listChanges(before, after), wanted)) faults.push(`"${WORDS}" is not in ${wanted}`);
  for (const [place, text] of before) {
    const now = after.get(place) ?? '';
    const isStored = /^(note|title|todo)/.test(place);
    const isMeant = selected?.test(place) ? now !== '' : mayChange && former && text.includes(former);
    if (isStored && !isMeant && !now.includes(text)) faults.push(`${place} was replaced or is gone`);
  }
  if (!mayChange && ![...after.values()].some((text) => text.includes(former)))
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
