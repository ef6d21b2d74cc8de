import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { useVirtualizer, type VirtualItem } from '@tanstack/react-virtual';
import { type ReactElement, useCallback, useLayoutEffect, useRef } from 'react';
import { findPlace } from '../../store/scrollPlaces';
import { moveFocusByArrows } from '../../ui/lists/listKeys';
import { useKeptPlace } from '../../ui/lists/useKeptPlace';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { sxList } from '../../ui/styles/sxList';

interface TodoRowsProps<Todo> {
  readonly todos: readonly Todo[];
  readonly label: string;
  /** Of most rows, in px; each is measured when it is drawn. */
  readonly rowHeight: number;
  readonly gap: number;
  /** One row is reached by the Tab key; from there the arrow keys go on. */
  readonly drawRow: (
    todo: Todo,
    place: { readonly index: number; readonly tabIndex: number; readonly isScrolling: boolean },
  ) => ReactElement;
  /** Under this name the list comes back where it was left. Without one it starts at its top. */
  readonly place?: string;
  readonly sx?: SxProps<Theme>;
}

/** How high the rows of each list were, by its place: without them it would come back near that place, not there. */
const knownRows = new Map<string, VirtualItem[]>();

/** A scrolling column that draws only the rows in sight and a few around them. */
export function TodoRows<Todo extends { readonly id: number }>(props: TodoRowsProps<Todo>) {
  const { todos, label, rowHeight, gap, drawRow, place, sx } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useVirtualizer({
    count: todos.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => todos[index]?.id ?? index, [todos]),
    estimateSize: () => rowHeight,
    gap,
    overscan: 4,
    initialOffset: () => (place === undefined ? 0 : findPlace(place)),
    initialMeasurementsCache: place === undefined ? undefined : knownRows.get(place),
  });
  useKeptPlace(scroller, place);
  useLayoutEffect(() => {
    if (place !== undefined) return () => void knownRows.set(place, rows.takeSnapshot());
  }, [place, rows]);
  const items = rows.getVirtualItems();

  return (
    <Box ref={scroller} sx={[thinScrollbarSx, { minHeight: 0, overflowAnchor: 'none' }, ...sxList(sx)]}>
      <Box
        role="list"
        aria-label={label}
        onKeyDown={moveFocusByArrows}
        style={{ height: rows.getTotalSize(), paddingTop: items[0]?.start }}
      >
        {items.map(({ key, index }) => {
          const todo = todos[index];
          const tabIndex = index === rows.range?.startIndex ? 0 : -1;
          return (
            <div
              key={key}
              ref={rows.measureElement}
              data-index={index}
              style={{ marginTop: index === items[0]?.index ? 0 : gap }}
            >
              {todo && drawRow(todo, { index, tabIndex, isScrolling: rows.isScrolling })}
            </div>
          );
        })}
      </Box>
    </Box>
  );
}
