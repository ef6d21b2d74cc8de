import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import { inOneLine } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { PlayIcon } from '../../icons/actionIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ownClick, useCardActions } from '../card/cardContexts';
import { oneLineSx, rowSx, smallSx } from '../card/pieces';
import { formatTodoDueLabel } from '../data/todoFacts';

interface TodayTodoRowProps {
  readonly todo: TodoRecord;
  readonly isOverdue: boolean;
  readonly isCompleting: boolean;
  readonly onComplete: () => void;
}

export function TodayTodoRow({ todo, isOverdue, isCompleting, onComplete }: TodayTodoRowProps) {
  const { startFocusFromHome } = useCardActions();
  return (
    <Box onClick={ownClick()} sx={todoRowSx}>
      <Checkbox
        size="small"
        checked={isCompleting}
        disabled={isCompleting}
        onChange={onComplete}
        slotProps={{ input: { 'aria-label': `完成「${inOneLine(todo.content)}」` } }}
        sx={{ margin: '-4px', padding: '4px' }}
      />
      <Box sx={[{ ...oneLineSx, flex: 1 }, isCompleting && doneSx]}>{inOneLine(todo.content)}</Box>
      <Box sx={[smallSx, isOverdue && { color: 'error.main' }]}>{formatTodoDueLabel(todo, isOverdue)}</Box>
      <CompactIconButton
        title="开始专注"
        size="sm"
        aria-label={`专注「${inOneLine(todo.content)}」`}
        onClick={() => startFocusFromHome(todo)}
      >
        <PlayIcon />
      </CompactIconButton>
    </Box>
  );
}

const doneSx = { textDecoration: 'line-through', color: 'text.disabled' } as const;

/**
 * Where the pointer can hover, the focus button is transparent and pushed 26px further out (-30px
 * against -4px), which leaves its room to the text; overflow clips it. Hovering the row or
 * keyboard focus brings it back, so it stays reachable by Tab. Without hover it is always drawn.
 */
const todoRowSx = {
  ...rowSx,
  cursor: 'default',
  '& > button': { marginRight: '-4px', transition: 'margin 140ms ease, opacity 140ms ease' },
  '@media (hover: hover)': {
    '&:not(:hover) > button:not(:focus-visible)': { marginRight: '-30px', opacity: 0 },
  },
  overflow: 'hidden',
} as const;
