import { type MouseEvent, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useLatest } from '../../utils/hooks/useLatest';

type ItemId = number | string;
type Click = Pick<MouseEvent, 'preventDefault' | 'target'>;

interface Selection<Id> {
  readonly isMultiSelectMode: boolean;
  /** In the order in which they were chosen. */
  readonly selectedIds: readonly Id[];
}

interface MultiSelectOptions<Id> {
  /** All that there are, also those that a search or a filter hides. What is deleted is selected no longer. */
  readonly existing?: readonly { readonly id: Id }[];
  readonly getAllIds?: () => readonly Id[];
  /** Both are told after the change has been drawn. */
  readonly onSelectionChange?: (ids: readonly Id[]) => void;
  readonly onModeChange?: (isActive: boolean) => void;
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
  /** In the mode a click ticks the item, else it is a plain one. */
  handleClick(event: Click, id: Id, onPlainClick?: (id: Id) => void): void;
  /** Without a menu to show, a right click enters or leaves the mode. */
  handleContextMenu<Event extends Click>(
    event: Event,
    id: Id,
    isModeOn?: boolean,
    showMenu?: (event: Event, id: Id) => void,
  ): void;
}

const OFF = { isMultiSelectMode: false, selectedIds: [] } as const;

/** A mode in which items of a list are selected for an action on all of them. */
export function useMultiSelect<Id extends ItemId>(options: MultiSelectOptions<Id> = {}): MultiSelect<Id> {
  const [chosen, setSelection] = useState<Selection<Id>>(OFF);
  const { existing } = options;
  const selection = useMemo(() => withoutDeleted(chosen, existing), [chosen, existing]);
  const latest = useLatest(options);
  useReports(selection, options);

  return useMemo((): MultiSelect<Id> => {
    const { isMultiSelectMode, selectedIds } = selection;
    const selected = new Set(selectedIds);
    const select = (choose: (ids: readonly Id[]) => readonly Id[]) =>
      setSelection((now) => (now.isMultiSelectMode ? { ...now, selectedIds: choose(now.selectedIds) } : now));
    const enter = (id?: Id) =>
      setSelection({ isMultiSelectMode: true, selectedIds: id === undefined ? OFF.selectedIds : [id] });
    const exit = () => setSelection(OFF);
    const toggle = (id: Id) =>
      select((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
    return {
      ...selection,
      selectedCount: selectedIds.length,
      enterMultiSelectMode: enter,
      exitMultiSelectMode: exit,
      toggleSelection: toggle,
      selectAll: (ids) => select(() => ids ?? latest.current.getAllIds?.() ?? []),
      selectNone: () => select(() => []),
      isSelected: (id) => selected.has(id),
      isAllSelected: (count) => count > 0 && selected.size === count,
      reset: exit,
      handleClick: (event, id, onPlainClick) => {
        if (!isMultiSelectMode) return onPlainClick?.(id);
        // A check box whose click is refused takes back the tick that it has just been given.
        if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
        toggle(id);
      },
      handleContextMenu: (event, id, isModeOn = false, showMenu) => {
        event.preventDefault();
        if (showMenu) showMenu(event, id);
        else if (isModeOn) exit();
        else enter(id);
      },
    };
  }, [selection, latest]);
}

function withoutDeleted<Id>(
  selection: Selection<Id>,
  existing: MultiSelectOptions<Id>['existing'],
): Selection<Id> {
  const { selectedIds } = selection;
  if (!existing || selectedIds.length === 0) return selection;
  const known = new Set(existing.map(({ id }) => id));
  const left = selectedIds.filter((id) => known.has(id));
  return left.length === selectedIds.length ? selection : { ...selection, selectedIds: left };
}

function useReports<Id>(selection: Selection<Id>, listeners: MultiSelectOptions<Id>): void {
  const reported = useRef(selection);
  const report = useEffectEvent(() => {
    const { selectedIds, isMultiSelectMode } = selection;
    const { onSelectionChange, onModeChange } = listeners;
    const before = reported.current;
    reported.current = selection;
    if (onSelectionChange && selectedIds !== before.selectedIds)
      setTimeout(() => onSelectionChange(selectedIds));
    if (onModeChange && isMultiSelectMode !== before.isMultiSelectMode)
      setTimeout(() => onModeChange(isMultiSelectMode));
  });
  useEffect(() => report(), [selection]);
}
