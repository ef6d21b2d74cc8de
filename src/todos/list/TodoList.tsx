import Box from '@mui/material/Box';
import { memo } from 'react';
import { translate } from '../../i18n/translate';
import { EventIcon } from '../../icons/todoIcons';
import { useStore } from '../../store/useStore';
import { EmptyNotice, LoadingNotice } from '../../ui/lists/ListNotice';
import { TodoListBody, type TodoListHost } from './TodoListBody';
import { TodoSearchBar, type TodoSearchBarProps } from './TodoSearchBar';
import { countFilters } from './todoFilters';
import { todoRowsSx } from './todoRowSx';
import { type TodoRowSource, useTodoRows } from './useTodoRows';

export interface TodoListProps
  extends TodoRowSource,
    TodoListHost,
    Pick<TodoSearchBarProps, 'onSortByChange'> {}

/** Todos one below the other, with a search and filters: all of them, or those that it is handed. */
export const TodoList = memo(function TodoList(props: TodoListProps) {
  const language = useStore((state) => state.language);
  const { rows, existing, found, isLoading, reload, filters, setFilters, text, setText } = useTodoRows(props);
  const { sortBy, dragSourceDate } = props;
  const narrowing = JSON.stringify([found?.length, filters, sortBy, dragSourceDate]);
  const isEmpty = rows.length === 0;
  // Only the full list gets a place to come back to. The sort order is part of that name, so each
  // order has a position of its own.
  const isWhole = !found && !props.isExternalData && countFilters(filters) === 0;

  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0 }}>
      <Box sx={{ padding: '10px 10px 8px' }}>
        <TodoSearchBar
          text={text}
          onSearch={setText}
          sortBy={sortBy}
          onSortByChange={props.onSortByChange}
          filters={filters}
          onFilter={setFilters}
          rowCount={rows.length}
          isRefreshing={isLoading && !isEmpty}
        />
      </Box>
      <Box sx={[todoRowsSx, { position: 'relative', flex: 1, minHeight: 0, overflow: 'hidden' }]}>
        {isEmpty && isLoading && (
          // Over the list, whose rows would otherwise move when it goes.
          <Box sx={{ position: 'absolute', inset: 0 }}>
            <LoadingNotice />
          </Box>
        )}
        {isEmpty && !isLoading && (
          <EmptyNotice icon={<EventIcon fontSize="inherit" />} {...explainEmptiness(text, props)} />
        )}
        {/* Rows that didn't change would keep the texts of the language before. */}
        <TodoListBody
          key={language}
          rows={rows}
          existing={existing}
          narrowing={narrowing}
          place={isWhole ? `todos by ${sortBy}` : undefined}
          reload={reload}
          // A search finds those of all days.
          host={found ? { ...props, dragSourceDate: null } : props}
        />
      </Box>
    </Box>
  );
});

function explainEmptiness(searchText: string, { isExternalData }: TodoRowSource) {
  if (searchText.trim()) return { title: translate('todos.noResults') };
  if (isExternalData) return { title: translate('todos.noTodosOnDay') };
  return { title: translate('todos.noTodos'), hint: translate('todos.noTodosDesc') };
}
