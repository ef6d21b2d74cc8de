import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import Collapse from '@mui/material/Collapse';
import IconButton from '@mui/material/IconButton';
import { useTheme } from '@mui/material/styles';
import { type MouseEvent, memo } from 'react';
import { inOneLine } from '../../../common/cutText';
import { parseTags } from '../../../common/parseTags';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { MoreIcon } from '../../icons/listIcons';
import { EventIcon } from '../../icons/todoIcons';
import { DURATION_MS } from '../../theme/motion';
import { clickByKey } from '../../ui/lists/listKeys';
import { isRepeatNotStarted, isTodoOverdue } from '../../utils/todos/todoDates';
import { CompletionButton } from '../shared/CompletionButton';
import { isPrepared } from '../shared/followSubtasks';
import { InlineSubtaskList } from '../shared/InlineSubtaskList';
import { getPriorityColor, getPriorityLabel } from '../shared/priorities';
import { priorityInk } from '../shared/priorityInk';
import { SubtaskProgressToggle } from '../shared/SubtaskProgressToggle';
import { isRowDone, type TodoRow, todoRowDueLabel } from './todoRows';

/** The same object for every row and every drawing, so that only rows that changed are drawn anew. */
export interface TodoRowActions {
  readonly onClick: (event: MouseEvent, todo: TodoRow) => void;
  readonly onPress: (event: MouseEvent, todo: TodoRow) => void;
  /**
   * The anchor is the row itself after a right click, and the button after a click on the button.
   */
  readonly onMenu: (anchor: Element, todo: TodoRow) => void;
  readonly onComplete: (todo: TodoRow) => void;
  readonly onExpand: (todo: TodoRow) => void;
  readonly onSubtaskToggle: (subtask: TodoRecord) => void;
}

interface TodoListItemProps {
  readonly todo: TodoRow;
  /** Of a list that shows the todos of one day. */
  readonly day?: Date | null;
  /**
   * When empty, neither the checklist nor the progress toggle is drawn, even if isExpanded is
   * true.
   */
  readonly subtasks: readonly TodoRecord[];
  readonly busySubtaskIds: ReadonlySet<number>;
  readonly isExpanded: boolean;
  readonly isArmed: boolean;
  readonly isCelebrating: boolean;
  readonly isMenuOpen: boolean;
  /** Undefined outside multi-select mode. */
  readonly isChecked?: boolean;
  readonly tabIndex: number;
  readonly actions: TodoRowActions;
}

/**
 * memo compares the props one by one by identity. A subtasks array, a Date or an actions object
 * that is created anew at each drawing of the list would make every row draw again.
 */
export const TodoListItem = memo(function TodoListItem(props: TodoListItemProps) {
  const { todo, subtasks, isChecked, actions } = props;
  const openMenu = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    actions.onMenu(event.currentTarget, todo);
  };
  // The flags end in "|| undefined" because React writes a false data attribute as the text
  // "false", which a selector such as [data-checked] would still match. isChecked needs three
  // states: undefined draws no checkbox, false an empty one.
  return (
    <>
      <Box
        role="listitem"
        tabIndex={props.tabIndex}
        data-todo-id={todo.id}
        data-menu-open={props.isMenuOpen || undefined}
        data-checked={isChecked || undefined}
        data-completed={isRowDone(todo, props.day) || undefined}
        data-celebrating={props.isCelebrating || undefined}
        className="todo-row"
        onClick={(event) => actions.onClick(event, todo)}
        onMouseDown={(event) => actions.onPress(event, todo)}
        onContextMenu={openMenu}
        onKeyDown={clickByKey}
      >
        {isChecked !== undefined && (
          <Checkbox
            size="small"
            checked={isChecked}
            tabIndex={-1}
            slotProps={{ input: { 'aria-label': todo.title } }}
          />
        )}
        <span className="todo-lead" style={{ color: getPriorityColor(todo.priority) }}>
          <LeadingControl {...props} />
        </span>
        <span className="todo-lines">
          <span className="todo-title">{inOneLine(todo.title)}</span>
          <Chips todo={todo} />
        </span>
        <IconButton
          className="todo-menu-button row-inline-action"
          aria-label="更多操作"
          aria-haspopup="menu"
          onClick={openMenu}
        >
          <MoreIcon />
        </IconButton>
      </Box>
      {subtasks.length > 0 && (
        <Collapse in={props.isExpanded} timeout={DURATION_MS.normal} unmountOnExit>
          <InlineSubtaskList
            compact
            subtasks={subtasks}
            busyIds={props.busySubtaskIds}
            onToggle={actions.onSubtaskToggle}
            sx={checklistSx}
          />
        </Collapse>
      )}
    </>
  );
});

/**
 * Kept outside the component, so that each drawing passes the same object.
 */
const checklistSx = { padding: '0 6px 6px 30px' } as const;

function LeadingControl({ todo, subtasks, isExpanded, isArmed, isCelebrating, ...props }: TodoListItemProps) {
  const { actions, busySubtaskIds } = props;
  const isDone = isRowDone(todo, props.day);
  // An expanded row keeps the toggle, or else it could not be folded again from here. A folded one
  // gets it until isPrepared holds for its subtasks; from then on the completion button below
  // takes its place.
  if (subtasks.length > 0 && (isExpanded || !isPrepared(todo, subtasks, busySubtaskIds))) {
    return (
      <SubtaskProgressToggle
        subtasks={subtasks}
        expanded={isExpanded}
        onToggle={() => actions.onExpand(todo)}
      />
    );
  }
  if (!isDone && isRepeatNotStarted(todo)) {
    return (
      <IconButton disabled className="row-inline-action" aria-label="下一周期尚未到达">
        <EventIcon sx={{ fontSize: '18px' }} />
      </IconButton>
    );
  }
  return (
    <CompletionButton
      // What the first click has begun stays in sight when the pointer leaves.
      className={isArmed || isCelebrating ? undefined : 'row-inline-action'}
      isDone={isDone}
      isArmed={isArmed}
      isCelebrating={isCelebrating}
      onToggle={() => actions.onComplete(todo)}
    />
  );
}

/**
 * The Set drops repeated tags, since each tag is also the React key of its chip: "a, b, a" gives
 * two chips. Without a due label that chip is left out.
 */
function Chips({ todo }: { readonly todo: TodoRow }) {
  const due = todoRowDueLabel(todo);
  const ink = priorityInk(getPriorityColor(todo.priority), useTheme());
  return (
    <span className="todo-chips">
      <span style={{ color: ink }}>{getPriorityLabel(todo.priority)}</span>
      {due && <span className={isTodoOverdue(todo) ? 'todo-overdue' : 'todo-due'}>{due}</span>}
      {[...new Set(parseTags(todo.tags))].map((tag) => (
        <span key={tag} className="todo-tag">
          {inOneLine(tag)}
        </span>
      ))}
    </span>
  );
}
