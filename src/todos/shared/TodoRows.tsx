import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactElement, useCallback, useRef } from 'react';
import { moveFocusByArrows } from '../../ui/lists/listKeys';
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
  readonly sx?: SxProps<Theme>;
}

/** A scrolling column that draws only the rows in sight and a few around them. */
export function TodoRows<Todo extends { readonly id: number }>(props: TodoRowsProps<Todo>) {
  const { todos, label, rowHeight, gap, drawRow, sx } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useVirtualizer({
    count: todos.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => todos[index]?.id ?? index, [todos]),
    estimateSize: () => rowHeight,
    gap,
    overscan: 4,
  });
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
