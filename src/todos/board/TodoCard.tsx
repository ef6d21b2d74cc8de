import Box from '@mui/material/Box';
import Collapse from '@mui/material/Collapse';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { format } from 'date-fns';
import { type DragEvent, type MouseEvent, memo } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { DoneTodoIcon, EventIcon, OpenTodoIcon } from '../../icons/todoIcons';
import { DURATION_MS } from '../../theme/motion';
import { clickByKey } from '../../ui/lists/listKeys';
import {
  isRepeatNotStarted,
  isTodoCompleted,
  isTodoDueToday,
  isTodoOverdue,
} from '../../utils/todos/todoDates';
import { CompletionButton } from '../shared/CompletionButton';
import { isPrepared } from '../shared/followSubtasks';
import { InlineSubtaskList } from '../shared/InlineSubtaskList';
import { SubtaskProgressToggle } from '../shared/SubtaskProgressToggle';
import { hasDueTime, readDate } from '../shared/shiftTodoDueDate';
import { CardFace, CardRow } from './cardStyles';

interface TodoCardProps {
  readonly todo: TodoRecord;
  readonly tabIndex: number;
  /** Ids of todos that wait for their second click. */
  readonly pendingComplete: ReadonlySet<number>;
  readonly celebratingTodos: ReadonlySet<number>;
  readonly subtasks: readonly TodoRecord[];
  /**
   * Ids of subtasks whose change is still under way.
   */
  readonly subtaskBusyIds: ReadonlySet<number>;
  /** The checklist is shown. */
  readonly isOpen: boolean;
  /**
   * Shows a mark at the end of the row, filled or empty. The control at the start stays where it
   * is.
   */
  readonly isMultiSelectMode: boolean;
  readonly isSelected: boolean;
  /** The due time. */
  readonly showSecondaryInfo?: boolean;
  readonly compact?: boolean;
  readonly onToggleComplete: (todo: TodoRecord) => void;
  readonly onToggleSubtask: (subtask: TodoRecord) => void;
  readonly onToggleOpen: (todo: TodoRecord) => void;
  /**
   * The board passes this and `onContextMenu` by spreading the handlers of its click hook.
   */
  readonly onClick: (event: MouseEvent, todo: TodoRecord) => void;
  readonly onContextMenu: (event: MouseEvent, todo: TodoRecord) => void;
  readonly onDragStart: (event: DragEvent<HTMLElement>, todo: TodoRecord) => void;
  readonly onDragEnd: (event: DragEvent<HTMLElement>) => void;
}

/**
 * In pixels, for all three controls, so that the text doesn't shift when one takes the place of
 * another.
 */
const CONTROL_SIZE = 32;

/** One todo on the board. It shows what it is given and reports what the user does. */
export const TodoCard = memo(function TodoCard(props: TodoCardProps) {
  const { todo, subtasks, isSelected, showSecondaryInfo = true } = props;
  return (
    // A drag sets the opacity of this element, so that of a completed todo belongs to the face.
    <Box
      role="listitem"
      draggable
      tabIndex={props.tabIndex}
      aria-current={isSelected || undefined}
      onDragStart={(event) => props.onDragStart(event, todo)}
      onDragEnd={props.onDragEnd}
      onClick={(event) => props.onClick(event, todo)}
      onContextMenu={(event) => props.onContextMenu(event, todo)}
      onKeyDown={clickByKey}
      style={{ borderRadius: 10, outlineOffset: 0 }}
    >
      <CardFace
        data-done={isTodoCompleted(todo)}
        data-selected={isSelected}
        data-celebrating={props.celebratingTodos.has(todo.id)}
      >
        <CardRow>
          <span className="card-control">
            <LeadingControl {...props} />
          </span>
          <span className="card-text">{inOneLine(todo.content, 1000)}</span>
          {showSecondaryInfo && <DueTime todo={todo} />}
          {props.isMultiSelectMode && <SelectionMark isSelected={isSelected} />}
        </CardRow>
        {subtasks.length > 0 && (
          <Collapse in={props.isOpen} timeout={DURATION_MS.normal} unmountOnExit>
            <InlineSubtaskList
              subtasks={subtasks}
              busyIds={props.subtaskBusyIds}
              onToggle={props.onToggleSubtask}
              compact={props.compact}
              sx={CHECKLIST_SX}
            />
          </Collapse>
        )}
      </CardFace>
    </Box>
  );
});

const CHECKLIST_SX = { padding: '0 8px 6px' } as const;

function LeadingControl({ todo, subtasks, ...props }: TodoCardProps) {
  // While the checklist is open the progress stays, because it is also what closes the list. When
  // it is closed, a parent whose subtasks were all ticked ahead gets its own button: with 2 of 2
  // done and the parent still open, no tick is left that could complete it.
  if (subtasks.length > 0 && (props.isOpen || !isPrepared(todo, subtasks, props.subtaskBusyIds))) {
    const toggle = () => props.onToggleOpen(todo);
    return (
      <SubtaskProgressToggle
        subtasks={subtasks}
        expanded={props.isOpen}
        onToggle={toggle}
        size={CONTROL_SIZE}
      />
    );
  }
  // A disabled button sends no pointer events, so the tooltip listens on the `span` around it.
  if (isRepeatNotStarted(todo)) {
    return (
      <Tooltip title="下一周期未到，暂不可完成" placement="top">
        <span>
          <IconButton
            disabled
            className="row-inline-action"
            sx={{ width: CONTROL_SIZE, height: CONTROL_SIZE }}
          >
            <EventIcon fontSize="small" />
          </IconButton>
        </span>
      </Tooltip>
    );
  }
  return (
    <CompletionButton
      className="row-inline-action"
      size={CONTROL_SIZE}
      isDone={isTodoCompleted(todo)}
      isArmed={props.pendingComplete.has(todo.id)}
      isCelebrating={props.celebratingTodos.has(todo.id)}
      onToggle={() => props.onToggleComplete(todo)}
    />
  );
}

function DueTime({ todo }: { readonly todo: TodoRecord }) {
  const due = hasDueTime(todo) ? readDate(todo.due_date) : null;
  if (!due) return null;
  return (
    <time data-overdue={isTodoOverdue(todo)} data-today={isTodoDueToday(todo)}>
      {format(due, 'HH:mm')}
    </time>
  );
}

/**
 * Decoration without a handler: a click on it reaches the card like a click anywhere else on the
 * row.
 */
function SelectionMark({ isSelected }: { readonly isSelected: boolean }) {
  return isSelected ? (
    <DoneTodoIcon fontSize="small" color="primary" />
  ) : (
    <OpenTodoIcon fontSize="small" color="disabled" />
  );
}
