import { create } from 'zustand';
import type { ActionOverrides } from '../../../../common/types/ai/actionExecution';
import type { PendingAction } from '../../../../common/types/ai/conversation';
import { readRecords } from '../../actions/toolArguments';
import { CHECKLISTS } from './checklists';

export type Selection<Item> = ReturnType<typeof useSelection<Item>>;

const NONE: readonly number[] = [];

/** The places of what the user has unticked, by card. A card is drawn anew with each opening of the floating panel. */
const useUnticked = create<Readonly<Record<string, readonly number[]>>>(() => ({}));

/** All are selected at first. Items are known by their place, which in a card never changes. */
export function useSelection<Item>(cardId: string, items: readonly Item[]) {
  const unticked = useUnticked((state) => state[cardId]) ?? NONE;
  const setUnticked = (places: readonly number[]) => useUnticked.setState({ [cardId]: places });
  const isSelected = (index: number) => !unticked.includes(index);
  return {
    selected: withoutPlaces(items, unticked),
    isSelected,
    toggle: (index: number) =>
      setUnticked(isSelected(index) ? [...unticked, index] : unticked.filter((other) => other !== index)),
    toggleAll: () => setUnticked(unticked.length === 0 ? [...items.keys()] : []),
  };
}

/** What a yes to the card as it stands is a yes to. Null where there is nothing to choose. */
export function choiceIn({ actionId, name, args }: PendingAction): ActionOverrides | null {
  const field = CHECKLISTS[name]?.field;
  if (!field) return null;
  return { [field]: withoutPlaces(readRecords(args?.[field]), useUnticked.getState()[actionId]) };
}

function withoutPlaces<Item>(items: readonly Item[], places: readonly number[] = NONE): readonly Item[] {
  return items.filter((_item, index) => !places.includes(index));
}
