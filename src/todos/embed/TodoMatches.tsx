import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Checkbox from '@mui/material/Checkbox';
import { useMemo } from 'react';
import { inOneLine } from '../../../common/cutText';
import { dueDay } from '../../../common/dueDay';
import { findByWords } from '../../../common/searchWords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { isTodoCompleted } from '../../utils/todos/todoDates';
import { TodoRows } from '../shared/TodoRows';

/** Less in a low window, or the dialog would scroll around the list. */
const HEIGHT = 'clamp(140px, 100vh - 360px, 280px)';
/**
 * Given to the list and set on each row; the two must agree.
 */
const ROW_HEIGHT = 36;

interface TodoMatchesProps {
  readonly matches: readonly TodoRecord[];
  readonly query: string;
  readonly loading: boolean;
  readonly onChoose: (todo: TodoRecord) => void;
}

/** The todos whose text holds the query. */
export function useTodoMatches(todos: readonly TodoRecord[], query: string): readonly TodoRecord[] {
  return useMemo(() => {
    const found = findByWords(todos, query, ({ content }) => content);
    return [...found.filter((todo) => !isTodoCompleted(todo)), ...found.filter(isTodoCompleted)];
  }, [todos, query]);
}

export function TodoMatches({ matches, query, loading, onChoose }: TodoMatchesProps) {
  // The message is as high as the list, so the dialog keeps its size while the query changes. In a
  // window 600px high both take 240px.
  if (matches.length === 0) {
    return (
      <Box
        sx={{
          height: HEIGHT,
          display: 'grid',
          placeItems: 'center',
          fontSize: '13px',
          color: 'text.secondary',
        }}
      >
        {loading ? '正在加载…' : '没有匹配的待办，可以在下方新建'}
      </Box>
    );
  }
  const drawRow = (todo: TodoRecord, { tabIndex }: { readonly tabIndex: number }) => (
    <ButtonBase component="div" role="listitem" tabIndex={tabIndex} onClick={() => onChoose(todo)} sx={rowSx}>
      <Checkbox inert size="small" checked={isTodoCompleted(todo)} sx={{ padding: 0 }} />
      <Box sx={{ flex: 1, ...ellipsisSx }}>{inOneLine(todo.content)}</Box>
      <Box sx={{ fontSize: '12px', color: 'text.secondary' }}>{dueDay(todo.due_date)}</Box>
    </ButtonBase>
  );
  // A new query mounts a new list, so nothing such as the scroll position is carried over from the
  // former matches.
  return (
    <TodoRows
      key={query}
      todos={matches}
      label="待办"
      rowHeight={ROW_HEIGHT}
      gap={0}
      drawRow={drawRow}
      sx={{ height: HEIGHT }}
    />
  );
}

const rowSx = {
  display: 'flex',
  gap: '10px',
  height: ROW_HEIGHT,
  paddingX: '8px',
  borderRadius: '8px',
  fontSize: '14px',
  '&:hover, &.Mui-focusVisible': { backgroundColor: 'action.hover' },
} as const;
