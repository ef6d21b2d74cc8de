import { useLayoutEffect, useMemo, useRef, useState } from 'react';

type ItemId = number | string;

interface Selection<Id> {
  readonly isMultiSelectMode: boolean;
  /** In the order in which they were chosen. */
  readonly selectedIds: readonly Id[];
}

/** Outside the mode only entering it has an effect. */
export interface MultiSelect<Id extends ItemId> extends Selection<Id> {
  readonly selectedCount: number;
  /** With an id, that item alone is selected. */
  enterMultiSelectMode(id?: Id): void;
  exitMultiSelectMode(): void;
  toggleSelection(id: Id): void;
  /** Without ids, every item of the list. */
  selectAll(ids?: readonly Id[]): void;
  selectNone(): void;
  isSelected(id: Id): boolean;
  /** Whether so many items are selected. */
  isAllSelected(count: number): boolean;
  reset(): void;
}

const OFF = { isMultiSelectMode: false, selectedIds: [] } as const;

/** A mode in which items of a list are selected for an action on all of them. */
export function useMultiSelect<Id extends ItemId>(items: readonly { readonly id: Id }[]): MultiSelect<Id> {
  const [selection, setSelection] = useState<Selection<Id>>(OFF);
  const latestItems = useRef(items);
  useLayoutEffect(() => {
    latestItems.current = items;
  });

  return useMemo(() => {
    const { selectedIds } = selection;
    const selected = new Set(selectedIds);
    const select = (choose: (ids: readonly Id[]) => readonly Id[]) =>
      setSelection((now) => (now.isMultiSelectMode ? { ...now, selectedIds: choose(now.selectedIds) } : now));
    const exit = () => setSelection(OFF);
    return {
      ...selection,
      selectedCount: selectedIds.length,
      enterMultiSelectMode: (id) =>
        setSelection({ isMultiSelectMode: true, selectedIds: id === undefined ? [] : [id] }),
      exitMultiSelectMode: exit,
      toggleSelection: (id) =>
        select((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id])),
      selectAll: (ids) => select(() => ids ?? latestItems.current.map((item) => item.id)),
      selectNone: () => select(() => []),
      isSelected: (id) => selected.has(id),
      isAllSelected: (count) => count > 0 && selected.size === count,
      reset: exit,
    };
  }, [selection]);
}
