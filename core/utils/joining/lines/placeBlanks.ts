import { mapStates, type States } from '../states';
import { takeChange } from '../takeChange';
import type { Line, Name, Texts } from './line';
import { describeKind, isListed } from './parts';

interface Gap {
  readonly line: Line;
  /** The line above the blank ones. */
  readonly above: Name | undefined;
  readonly blanks: string;
}

/**
 * The blank lines above each line of a joined text. They are not compared as lines: a list gets some between all of its items at
 * once, or loses them all.
 */
export function placeBlanks(ids: readonly Name[], texts: Texts): string[] {
  const standing = new Set(ids);
  const gaps = mapStates(texts, (lines) => findGaps(lines, standing));
  const find = (id: Name | undefined) => {
    const gap = id === undefined ? undefined : (gaps.earlier.get(id) ?? gaps.later.get(id));
    return gap?.line;
  };
  return ids.map((id, index) => {
    if (index === 0) return takeChange(mapStates(texts, ([first]) => first?.blanks)) ?? '';
    const above = ids[index - 1];
    const [one, other] = [gaps.earlier.get(id), gaps.later.get(id)];
    const isSame = one?.blanks === other?.blanks && one?.above === above && other?.above === above;
    if (one && isSame) return one.blanks;
    const own = mapStates(gaps, (known) => known.get(id));
    const isEnd = index === ids.length - 1;
    const inPlace = takeChange(
      mapStates(own, (gap) => (isEnd || gap?.above === above ? gap : undefined)),
      ({ blanks }) => blanks,
    );
    return inPlace?.blanks ?? partFromAbove(above, id, own, texts, find);
  });
}

/** The blank lines between two that have come together. Each side can also have begun the text. */
function partFromAbove(
  above: Name | undefined,
  id: Name,
  own: States<Gap | undefined>,
  texts: Texts,
  find: (id: Name | undefined) => Line | undefined,
): string {
  const [last, first] = [find(above), find(id)];
  const isSameKind = (line?: Line) => line && first && describeKind(line) === describeKind(first);
  // What parted an item from the heading above it tells nothing of other items.
  const isNextItem = first && isListed(first.content.marker) && isSameKind(last);
  const before = [own.earlier, own.later].filter(
    (gap) => gap?.above !== undefined && (!isNextItem || isSameKind(find(gap.above))),
  );
  const widest = before.reduce((most, gap) => (gap && gap.blanks > most ? gap.blanks : most), '');
  if (widest || above === undefined) return widest;
  if (last && !isSameKind(last)) return '\n';
  if (before.length > 0) return last?.blanks ?? '';
  // Where the text begins, its writers may have parted these lines from others.
  const findBlanks = (isMeant: (above: Line, line: Line) => unknown) => {
    const findBelow = (lines: readonly Line[]) =>
      lines.find((line, at) => at > 0 && line.key !== '' && isMeant(lines[at - 1] as Line, line));
    return (findBelow(texts.earlier) ?? findBelow(texts.later))?.blanks;
  };
  return (
    findBlanks((one) => one.id === above) ??
    findBlanks((one, other) => [one.id, other.id].includes(id) && isSameKind(one) && isSameKind(other)) ??
    last?.blanks ??
    ''
  );
}

function findGaps(lines: readonly Line[], standing: ReadonlySet<Name>): ReadonlyMap<Name, Gap> {
  const gaps = new Map<Name, Gap>();
  let above: Name | undefined;
  let widest: string | undefined;
  for (const line of lines) {
    const { id, key, blanks } = line;
    // Of the gaps around deleted lines the wider one remains. At either end the text goes on beginning or ending as it did.
    const isWider = above !== undefined && blanks.length > (widest ?? '').length;
    if (widest === undefined || key === '' || isWider) widest = blanks;
    if (!standing.has(id)) continue;
    gaps.set(id, { line, above, blanks: widest });
    above = id;
    widest = undefined;
  }
  return gaps;
}
