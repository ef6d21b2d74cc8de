import { joinFields } from '../../../utils/joining/joinFields';
import { joinTitles } from '../../../utils/joining/joinWords';
import type { States } from '../../../utils/joining/states';
import { joinDated } from '../joinDated';

interface Named {
  readonly name: string;
  readonly updatedAt: number;
}

/** Joins what two devices have made of a widget or an instance. Where both have renamed it, it bears both names. */
export function joinNamed<Item extends Named>(agreed: Item, ours: Item, theirs: Item): Item {
  const { value, time } = joinDated(agreed, [toDated(ours), toDated(theirs)], join, 1);
  return { ...value, updatedAt: time };
}

function toDated<Item extends Named>(value: Item) {
  return { value, time: value.updatedAt };
}

function join<Item extends Named>({ base, earlier, later }: States<Item>): Item {
  const name = joinTitles({ base: base?.name, earlier: earlier.name, later: later.name });
  return { ...joinFields({ base, earlier, later }), name };
}
