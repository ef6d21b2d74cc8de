import Box from '@mui/material/Box';
import { memo, type UIEvent, useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { EventIcon } from '../../icons/todoIcons';
import { useStillRows } from '../../store/todos/ticks';
import { isRepeatNotStarted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { getPriorityFromFlags } from '../../utils/todos/todoPriority';
import { CompletionButton } from '../shared/CompletionButton';
import type { Completion } from '../shared/useCompletion';
import type { TodoDrag, TodoDragHandlers } from '../shared/useTodoDrag';

/** A day has room for three; the others are drawn as it is scrolled. */
const CHIPS_AT_ONCE = 10;

interface DayTodos {
  readonly todos: readonly TodoRecord[];
  readonly day: Date;
  readonly showCompleted: boolean;
}

export function DayTodoCount({ todos, day, showCompleted }: DayTodos) {
  const pending = todos.filter((todo) => !isTodoDoneOnDay(todo, day)).length;
  if ((showCompleted ? todos.length : pending) === 0) return null;
  return <span className="day-count">{showCompleted ? `${pending}/${todos.length}` : pending}</span>;
}

interface DayTodoChipsProps extends DayTodos {
  readonly completion: Completion;
  readonly drag: TodoDrag;
  readonly onOpen: (todo: TodoRecord) => void;
}

export function DayTodoChips({ todos, day, showCompleted, completion, drag, onOpen }: DayTodoChipsProps) {
  const [limit, setLimit] = useState(CHIPS_AT_ONCE);
  const shown = useStillRows(showCompleted ? todos : todos.filter((todo) => !isTodoDoneOnDay(todo, day)));
  const drawMore = ({ currentTarget: { scrollTop, scrollHeight, clientHeight } }: UIEvent) => {
    // Draws more once less than one view height is left below the visible part. With a view of 60
    // and a content of 200 scrolled to 90, 110 is less than 120, so the limit goes from 10 to 20.
    // It stops growing when it covers the list.
    if (scrollHeight - scrollTop < 2 * clientHeight && limit < shown.length) setLimit(2 * limit);
  };
  return (
    <div className="day-content todo-chips" onScroll={drawMore}>
      {shown.slice(0, limit).map((todo) => (
        <TodoChip
          key={todo.id}
          todo={todo}
          day={day}
          isArmed={completion.armedIds.has(todo.id)}
          isCelebrating={completion.celebratingIds.has(todo.id)}
          hasTooltip={drag.draggedTodo === null}
          onToggle={completion.toggle}
          onOpen={onOpen}
          onDragStart={drag.handleDragStart}
          onDragEnd={drag.handleDragEnd}
        />
      ))}
    </div>
  );
}

interface TodoChipProps {
  readonly todo: TodoRecord;
  readonly day: Date;
  /**
   * Plain booleans instead of the sets of ids, so a change of a set redraws just the chips whose
   * own value changed.
   */
  readonly isArmed: boolean;
  readonly isCelebrating: boolean;
  /**
   * False during a drag, which takes the title off the chips.
   */
  readonly hasTooltip: boolean;
  readonly onToggle: Completion['toggle'];
  readonly onOpen: (todo: TodoRecord) => void;
  readonly onDragStart: TodoDragHandlers['handleDragStart'];
  readonly onDragEnd: TodoDragHandlers['handleDragEnd'];
}

/**
 * The day is compared by identity, so this pays off as long as the caller keeps its Date objects,
 * as CalendarView does by memoising the grid.
 */
const TodoChip = memo(function TodoChip({ todo, day, isArmed, isCelebrating, ...host }: TodoChipProps) {
  const isDone = isTodoDoneOnDay(todo, day);
  return (
    <Box
      className="todo-chip"
      title={host.hasTooltip ? inOneLine(todo.content, 1000) : undefined}
      data-priority={getPriorityFromFlags(todo.is_important, todo.is_urgent)}
      data-celebrating={isCelebrating}
      draggable
      onDragStart={(event) => host.onDragStart(event, todo)}
      onDragEnd={host.onDragEnd}
    >
      {!isDone && isRepeatNotStarted(todo) ? (
        <EventIcon className="todo-chip-waiting" />
      ) : (
        <CompletionButton
          size={18}
          isDone={isDone}
          isArmed={isArmed}
          isCelebrating={isCelebrating}
          onToggle={() => host.onToggle(todo, day)}
        />
      )}
      <button type="button" className="todo-chip-text" data-done={isDone} onClick={() => host.onOpen(todo)}>
        {inOneLine(todo.content)}
      </button>
    </Box>
  );
});
