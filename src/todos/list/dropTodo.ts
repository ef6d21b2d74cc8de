import type { TodoRecord } from '../../../common/types/todos/todo';
import { useStore } from '../../store/useStore';
import type { DropTarget } from '../../ui/dragAndDrop/dragReports';
import { notifyError, notifySuccess } from '../../ui/notify/notify';
import { QUADRANT_FLAGS, quadrantChanges } from '../shared/quadrantFlags';
import { movedToDayText, readDate, shiftTodoDueDate } from '../shared/shiftTodoDueDate';
import { moveTodo } from '../shared/todoMoves';

/** Moves a todo to the day, or else the quadrant, over which its row was released. */
export async function dropTodo(
  todo: TodoRecord,
  { calendarDay, quadrant }: DropTarget,
  onMoved: () => Promise<void>,
): Promise<void> {
  const changes = calendarDay
    ? shiftTodoDueDate(todo, calendarDay)
    : quadrant && quadrantChanges(QUADRANT_FLAGS[quadrant]);
  if (!changes) return;
  try {
    await moveTodo(todo, changes);
  } catch (error) {
    console.error('移动待办失败:', error);
    notifyError('移动待办失败');
    return;
  }
  await onMoved();
  const day = readDate(calendarDay);
  if (day) notifySuccess(movedToDayText(day));
}

/** For a row that is released at the edge of the window. */
export function startFocusOn({ id }: TodoRecord): void {
  const { setCurrentView, setTodoNavigationRequest } = useStore.getState();
  setCurrentView('todo');
  setTodoNavigationRequest({
    viewMode: 'focus',
    filterBy: 'all',
    showCompleted: false,
    todoId: id,
    autoStart: true,
  });
}
