interface Move {
  readonly ids: readonly string[];
  readonly order: readonly string[];
  readonly source: string;
  readonly target: string;
  readonly after: boolean;
}

/** Entries that the order doesn't know come last, in the order in which they are given. */
export function sortEntries<Entry extends { readonly id: string }>(
  entries: readonly Entry[],
  order: readonly string[],
): readonly Entry[] {
  if (order.length === 0) return entries;
  const ranks = new Map(order.map((id, rank) => [id, rank]));
  const rankOf = ({ id }: Entry) => ranks.get(id) ?? order.length;
  return [...entries].sort((one, other) => rankOf(one) - rankOf(other));
}

/**
 * The order after a move. An entry that isn't shown now, such as the view of a plugin that is off, keeps its place behind the
 * same neighbour, and returns to it.
 */
export function moveEntry({ ids, order, source, target, after }: Move): readonly string[] {
  const moved = ids.filter((id) => id !== source);
  const position = moved.indexOf(target);
  moved.splice(position === -1 ? moved.length : position + (after ? 1 : 0), 0, source);

  let neighbour = -1;
  for (const id of order) {
    if (id === source) continue;
    if (!moved.includes(id)) moved.splice(neighbour + 1, 0, id);
    neighbour = moved.indexOf(id);
  }
  return moved;
}
