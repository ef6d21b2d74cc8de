import { mapStates, type States } from '../states';
import { takeChange } from '../takeChange';
import type { Name, NamedLine, NamedTexts } from './nameLines';

interface Gap {
  /** The line above the blank ones. */
  readonly above: Name | undefined;
  readonly blanks: string;
}

/**
 * The blank lines above each line of a joined text. They are not compared as lines: a list gets some between all of its items at
 * once, or loses them all.
 */
export function placeBlanks(ids: readonly Name[], texts: NamedTexts): string[] {
  const standing = new Set(ids);
  const gaps = mapStates(texts, (lines) => findGaps(lines, standing));
  return ids.map((id, index) => {
    const own = mapStates(gaps, (known) => known.get(id));
    const inPlace = mapStates(own, (gap) => (gap?.above === ids[index - 1] ? gap : undefined));
    const gap = takeChange(inPlace, ({ blanks }) => blanks) ?? own.later ?? own.earlier;
    const hasBegunText = gap !== undefined && gap.above === undefined && index > 0;
    return (hasBegunText ? findGapBelow(ids[index - 1], gaps) : gap)?.blanks ?? '';
  });
}

/** Both sides can have written a paragraph of their own at the very beginning. */
function findGapBelow(id: Name | undefined, { earlier, later }: States<ReadonlyMap<Name, Gap>>) {
  return [...earlier.values(), ...later.values()].find(({ above }) => above === id);
}

function findGaps(lines: readonly NamedLine[], standing: ReadonlySet<Name>): ReadonlyMap<Name, Gap> {
  const gaps = new Map<Name, Gap>();
  let above: Name | undefined;
  let widest: string | undefined;
  for (const { id, key, blanks } of lines) {
    // Of the gaps around deleted lines the wider one remains. At either end the text goes on beginning or ending as it did.
    const isWider = above !== undefined && blanks.length > (widest ?? '').length;
    if (widest === undefined || key === '' || isWider) widest = blanks;
    if (!standing.has(id)) continue;
    gaps.set(id, { above, blanks: widest });
    above = id;
    widest = undefined;
  }
  return gaps;
}
