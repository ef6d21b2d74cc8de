import { useState } from 'react';

export type Selection<Item> = ReturnType<typeof useSelection<Item>>;

/** All are selected at first. Items are known by their place, which in a card never changes. */
export function useSelection<Item>(items: readonly Item[]) {
  const [unticked, setUnticked] = useState<readonly number[]>([]);
  const isSelected = (index: number) => !unticked.includes(index);
  return {
    selected: items.filter((_item, index) => isSelected(index)),
    isSelected,
    toggle: (index: number) =>
      setUnticked(isSelected(index) ? [...unticked, index] : unticked.filter((other) => other !== index)),
    toggleAll: () => setUnticked(unticked.length === 0 ? [...items.keys()] : []),
  };
}
