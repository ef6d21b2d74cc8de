import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Checkbox from '@mui/material/Checkbox';
import CircularProgress from '@mui/material/CircularProgress';
import type { CSSObject } from '@mui/material/styles';
import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleLinkedTodo } from '../../store/todos/toggleLinkedTodo';
import { notifyError } from '../../ui/notify/notify';
import {
  isRepeatNotStarted,
  isTodoDoneOnDay,
  isTodoOverdue,
  todoDueDayLabel,
} from '../../utils/todos/todoDates';
import { requestOpenTodo } from '../../utils/todos/todoEvents';

/**
 * One line of text fills it: 20px of line height and 7px of padding above and below make 34. The
 * list around the rows is given the same number.
 */
export const ROW_HEIGHT = 34;

interface LinkedTodoRowProps {
  /** None when the reference is broken. */
  readonly todo?: TodoRecord | null;
  /** Stands for a missing todo. */
  readonly title?: string;
  readonly loading?: boolean;
  readonly error?: string;
  readonly readOnly?: boolean;
}

/** A todo that a note refers to, to be ticked or opened. */
export function LinkedTodoRow({
  todo,
  title = '待办',
  loading = false,
  error = '',
  readOnly,
}: LinkedTodoRowProps) {
  const [isBusy, setIsBusy] = useState(false);
  const isDone = todo ? isTodoDoneOnDay(todo, new Date()) : false;
  const remark = error || (todo || loading ? '' : '待办已删除或尚未同步到本设备');
  const toggle = async () => {
    // A second tick before the first has ended would be sent with the same old state.
    if (!todo || isBusy) return;
    setIsBusy(true);
    try {
      await toggleLinkedTodo(todo, !isDone, '请先完成子任务，或打开详情处理');
    } catch (failure) {
      // The failure is shown and goes no further, so the line after the block is reached either
      // way and the box can be used again.
      notifyError(errorMessage(failure));
    }
    setIsBusy(false);
  };

  // A repeat that has not started cannot be ticked, but one that is already done can still be
  // unticked.
  return (
    <Box role="listitem" sx={rowSx}>
      <Box sx={{ flex: 'none', display: 'grid', placeItems: 'center', width: 32, height: ROW_HEIGHT }}>
        {loading ? (
          <CircularProgress size={14} />
        ) : (
          <Checkbox
            size="small"
            checked={isDone}
            disabled={!todo || isBusy || readOnly || (!isDone && isRepeatNotStarted(todo))}
            onChange={toggle}
            slotProps={{ input: { 'aria-label': isDone ? '恢复待办' : '完成待办' } }}
            sx={{ padding: '5px' }}
          />
        )}
      </Box>
      <ButtonBase disableRipple disabled={!todo} onClick={() => todo && requestOpenTodo(todo)} sx={textSx}>
        <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
          <Box component="span" sx={isDone ? doneSx : undefined}>
            {todo?.content || title}
          </Box>
          {remark && (
            <Box component="span" sx={{ display: 'block', fontSize: '12px', color: 'text.secondary' }}>
              {remark}
            </Box>
          )}
        </Box>
        {todo && !isDone && <DueLabel todo={todo} />}
      </ButtonBase>
    </Box>
  );
}

function DueLabel({ todo }: { readonly todo: TodoRecord }) {
  const color = isTodoOverdue(todo) ? 'error.main' : 'text.secondary';
  // An empty label is taken out of the layout, or the gap of the flex row would still be kept for
  // it.
  return (
    <Box component="span" sx={{ flex: 'none', fontSize: '12px', color, '&:empty': { display: 'none' } }}>
      {todoDueDayLabel(todo)}
    </Box>
  );
}

/**
 * Aligned at the top, the checkbox stays beside the first line when a long text wraps.
 */
const rowSx = {
  display: 'flex',
  alignItems: 'flex-start',
  borderRadius: '8px',
  '&:hover, &:has(:focus-visible)': { backgroundColor: 'action.hover' },
} as const;

const textSx: CSSObject = {
  flex: 1,
  minWidth: 0,
  alignItems: 'baseline',
  gap: '12px',
  padding: '7px 8px 7px 2px',
  fontFamily: 'inherit',
  fontSize: '14px',
  lineHeight: '20px',
  textAlign: 'left',
  overflowWrap: 'anywhere',
};

const doneSx = { color: 'text.secondary', textDecoration: 'line-through' } as const;
