/*
 * Tests the search and multi-select hooks of the lists under fake timers. State changes run inside
 * `act`, and `wait` moves the clock and lets promises settle, so that waiting searches and
 * postponed reports have run before the expectations.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useMultiSelect } from './useMultiSelect';
import { useSearch } from './useSearch';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

it('searches at once in place of a waiting search, and holds the outcome', async () => {
  const searchAPI = vi.fn(async (text: string) => {
    if (text === 'bad') throw new Error('locked');
    return { success: true, data: [text] } as const;
  });
  const { result } = renderHook(() => useSearch({ searchAPI, onSearchResult: () => {} }));
  act(() => result.current.search('old'));
  act(() => result.current.immediateSearch('new'));
  expect(result.current.isSearching).toBe(true);
  await wait(300);
  // The waiting search for "old" was dropped: it doesn't run even after 300 ms.
  expect(searchAPI.mock.calls).toEqual([['new']]);
  expect(result.current).toMatchObject({ isSearching: false, searchQuery: 'new', searchResults: ['new'] });

  await act(() => result.current.performSearch('bad'));
  // A failed search leaves the query of the last successful one in place.
  expect(result.current).toMatchObject({ isSearching: false, searchQuery: 'new', searchError: 'locked' });
  act(() => result.current.immediateSearch(' '));
  expect(result.current).toMatchObject({ searchQuery: '', searchResults: [], searchError: null });
});

it('enters and leaves the mode by a right click without a menu, and tells its listeners', async () => {
  const told = vi.fn();
  const open = vi.fn();
  const event = { preventDefault: () => {}, target: document.body };
  const { result } = renderHook(() =>
    useMultiSelect<number>({ onSelectionChange: told, onModeChange: told }),
  );
  // With a menu callback the right click leaves the mode off, so the next click is a plain one and
  // opens item 1.
  act(() => result.current.handleContextMenu(event, 1, false, () => {}));
  act(() => result.current.handleClick(event, 1, open));
  act(() => result.current.handleContextMenu(event, 2));
  act(() => result.current.handleClick(event, 3, open));
  act(() => result.current.handleContextMenu(event, 2, true));
  // The listeners are called from `setTimeout`, so they hear nothing until the timers run.
  await wait(0);
  expect(open.mock.calls).toEqual([[1]]);
  // For each change the selection is told before the mode. `flat` strips the argument lists, which
  // leaves the bare values.
  expect(told.mock.calls.flat()).toEqual([[2], true, [2, 3], [], false]);
});

it('counts no item that was deleted meanwhile', () => {
  const existing = [{ id: 1 }, { id: 2 }];
  const { result, rerender } = renderHook((items) => useMultiSelect<number>({ existing: items }), {
    initialProps: existing,
  });
  act(() => result.current.enterMultiSelectMode(1));
  act(() => result.current.toggleSelection(2));
  // Item 1 disappears from the existing ones, and the chosen [1, 2] shrinks to [2] without a
  // further call.
  rerender(existing.slice(1));
  expect(result.current.selectedIds).toEqual([2]);
});
