import { useEffect, useEffectEvent } from 'react';
import { type MultiSelectReport, NO_MULTI_SELECTION } from './multiSelection';
import { type MultiSelect, useMultiSelect } from './useMultiSelect';

export interface MultiSelectListeners<Id extends number | string = number> {
  readonly onMultiSelectChange?: (report: MultiSelectReport) => void;
  /** Gets the controller while the mode is on, and null when it ends. */
  readonly onMultiSelectRefChange?: (controller: MultiSelect<Id> | null) => void;
}

interface MultiSelectBridgeOptions<Id extends number | string> extends MultiSelectListeners<Id> {
  /** Those that pass the list's search and filters. */
  readonly items: readonly { readonly id: Id }[];
  /** With those that don't pass. */
  readonly existing: readonly { readonly id: Id }[];
  readonly itemType: MultiSelectReport['itemType'];
}

/**
 * The multi-select mode of a list, for the window that acts on the selection. The window also hears of its end when the
 * list goes: nothing may happen to items that are selected in a list which is no longer there.
 */
export function useMultiSelectBridge<Id extends number | string>({
  items,
  existing,
  itemType,
  onMultiSelectChange,
  onMultiSelectRefChange,
}: MultiSelectBridgeOptions<Id>): MultiSelect<Id> {
  const controller = useMultiSelect({ existing, getAllIds: () => items.map(({ id }) => id) });
  const { isMultiSelectMode, selectedIds } = controller;
  const totalCount = items.length;

  const announceStart = useEffectEvent(() => afterUpdate(() => onMultiSelectRefChange?.(controller)));
  const announceEnd = useEffectEvent(() =>
    afterUpdate(() => {
      onMultiSelectChange?.({ ...NO_MULTI_SELECTION, totalCount, itemType });
      onMultiSelectRefChange?.(null);
    }),
  );
  const announceSelection = useEffectEvent(() =>
    afterUpdate(() =>
      onMultiSelectChange?.({
        isActive: true,
        selectedIds,
        selectedCount: selectedIds.length,
        totalCount,
        itemType,
      }),
    ),
  );

  useEffect(() => {
    if (!isMultiSelectMode) return;
    announceStart();
    return announceEnd;
  }, [isMultiSelectMode]);

  useEffect(() => {
    if (isMultiSelectMode) announceSelection();
  }, [isMultiSelectMode, selectedIds, totalCount]);

  return controller;
}

/** The window must not be drawn in the middle of the list's own update. */
function afterUpdate(run: () => void): void {
  setTimeout(run);
}
