import Box from '@mui/material/Box';
import { todoRecord } from '../../common/testRecords';
import { LinkedTodoRow } from '../todos/embed/LinkedTodoRow';
import { LinkedTodosPanel } from '../todos/embed/LinkedTodosPanel';
import { todayDateString } from '../utils/todos/todoDates';
import { Section } from './Section';

/**
 * One task is due today, one is long overdue and one is done. Today's date is computed when the
 * module loads, so that row doesn't age into an overdue one.
 */
const tasks = [
  todoRecord({ id: 1, content: '整理会议记录', due_date: todayDateString() }),
  todoRecord({ id: 2, content: 'Send the draft to the printer', due_date: '2024-03-07T09:30:00' }),
  todoRecord({ id: 3, content: '订火车票', is_completed: 1 }),
];
/**
 * Shared by three panels, so that only loading and error set them apart.
 */
const none = { tasks: [], hasReferences: true, missingCount: 0 };

export function LinkedTodoSamples() {
  return (
    <Section title="Linked todos" sx={{ alignItems: 'start', gap: '32px', '& > *': { width: 320 } }}>
      <LinkedTodosPanel references={{ tasks, hasReferences: true, missingCount: 2 }} />
      <Box sx={{ display: 'grid', gap: '12px' }}>
        <LinkedTodosPanel references={none} loading />
        <LinkedTodosPanel references={none} error="offline" />
        <LinkedTodosPanel references={none} />
      </Box>
      <Box role="list">
        <LinkedTodoRow loading />
        <LinkedTodoRow title="买牛奶" />
      </Box>
    </Section>
  );
}
