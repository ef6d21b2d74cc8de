import Box from '@mui/material/Box';
import ClickAwayListener from '@mui/material/ClickAwayListener';
import type { CSSObject, Theme } from '@mui/material/styles';
import { inOneLine } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { DoneTodoIcon } from '../../icons/todoIcons';
import { clickByKey } from '../../ui/lists/listKeys';
import { cardSurfaceSx } from '../../ui/styles/cards';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { isTodoCompleted } from '../../utils/todos/todoDates';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';
import { TodoRows } from '../shared/TodoRows';
import { describeTodo } from './focusList';
import { PriorityChip } from './PriorityChip';

interface FocusTaskListProps {
  readonly todos: readonly TodoRecord[];
  readonly currentId: number | undefined;
  readonly onPick: (id: number) => void;
  /**
   * Called for a click outside the card. Picking a row calls `onPick` alone, and the panel closes
   * the list there.
   */
  readonly onClose: () => void;
}

const ROW_HEIGHT = 44;

/** Lies in the middle of the focus view, to choose the todo to work on. */
export function FocusTaskList({ todos, currentId, onPick, onClose }: FocusTaskListProps) {
  // Serves as the visible heading and as the label of the section and the rows, so the count is
  // the same in each.
  const title = `待办任务列表 (${todos.length})`;
  const drawRow = (
    todo: TodoRecord,
    { index, tabIndex }: { readonly index: number; readonly tabIndex: number },
  ) => {
    // `baseFocusSeconds` is the stored figure. Seconds of a running session that aren't stored yet
    // are missing here, so the readout can be ahead of the row by up to a minute or so.
    const { priorityLabel, priorityColor, baseFocusSeconds } = describeTodo(todo);
    return (
      <Box
        role="listitem"
        tabIndex={tabIndex}
        aria-current={todo.id === currentId}
        onClick={() => onPick(todo.id)}
        onKeyDown={clickByKey}
        sx={rowSx}
      >
        <span className="place">{index + 1}</span>
        <span className="text" title={inOneLine(todo.content)}>
          {inOneLine(todo.content)}
        </span>
        <PriorityChip label={priorityLabel} color={priorityColor} />
        <time>{TodoTimeUtils.formatSeconds(baseFocusSeconds)}</time>
        {isTodoCompleted(todo) && <DoneTodoIcon fontSize="small" color="success" />}
      </Box>
    );
  };

  return (
    <ClickAwayListener onClickAway={onClose}>
      <Box component="section" aria-label={title} sx={panelSx}>
        <Box sx={{ padding: '14px 18px 8px', fontWeight: 650 }}>{title}</Box>
        {todos.length > 0 ? (
          <TodoRows
            todos={todos}
            label={title}
            rowHeight={ROW_HEIGHT}
            gap={2}
            drawRow={drawRow}
            sx={ROWS_SX}
          />
        ) : (
          <Box sx={{ padding: '24px 18px 36px', textAlign: 'center', color: 'text.secondary' }}>
            <div>暂无需要专注的任务</div>
            <Box sx={{ fontSize: '12.5px', color: 'text.disabled' }}>何妨吟啸且徐行</Box>
          </Box>
        )}
      </Box>
    </ClickAwayListener>
  );
}

const ROWS_SX = { padding: '0 2px 8px 8px' } as const;

/**
 * The card's own styles come first, so that the ones below win. A column with a height limit and
 * hidden overflow keeps a long list within 60% of the window's height. `zIndex` 2 puts the card
 * above the panel's message, which has 1.
 */
function panelSx(theme: Theme): CSSObject {
  return {
    ...cardSurfaceSx(theme),
    position: 'absolute',
    top: '50%',
    left: '50%',
    translate: '-50% -50%',
    zIndex: 2,
    display: 'flex',
    flexDirection: 'column',
    width: 'min(400px, 90%)',
    maxHeight: '60vh',
    fontSize: '14px',
    overflow: 'hidden',
    boxShadow: theme.custom.surface.shadowMedium,
  };
}

function rowSx({ palette }: Theme): CSSObject {
  // Shared by the time and the place number. `.place` spreads it first and then adds its own
  // shape: 22px wide and high with a radius of 11px is a circle, which widens for longer numbers.
  const small = {
    flex: 'none',
    fontSize: '12px',
    fontVariantNumeric: 'tabular-nums',
    color: palette.text.secondary,
  };
  // `.text` needs `minWidth: 0`, since a flex item otherwise won't shrink below its content and
  // the ellipsis would never show. React writes `aria-current="false"` on the other rows, so the
  // selector must ask for the value "true" and not just for the attribute.
  return {
    display: 'flex',
    alignItems: 'center',
    gap: '8px',
    height: `${ROW_HEIGHT}px`,
    padding: '0 10px 0 8px',
    borderRadius: '10px',
    cursor: 'pointer',
    '&:hover': { backgroundColor: palette.action.hover },
    '& time': small,
    '& .place': {
      ...small,
      minWidth: '22px',
      borderRadius: '11px',
      lineHeight: '22px',
      textAlign: 'center',
    },
    '& .text': { flex: 1, minWidth: 0, ...ellipsisSx },
    '&[aria-current="true"]': {
      backgroundColor: palette.action.selected,
      '& .place': { color: palette.primary.contrastText, backgroundColor: palette.primary.main },
    },
  };
}
