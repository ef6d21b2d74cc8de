import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { isRepeatingTodo, parseCompletionDates } from '../../utils/todos/todoDates';
import { Caption } from '../form/Caption';

/**
 * With 13 days, `slice(-10)` keeps the fourth to the thirteenth, and the line beneath the chips
 * tells of 3 more.
 */
const MAX_SHOWN = 10;

/** The last days on which a repeating todo was done. */
export function CompletionHistory({ todo }: { readonly todo: TodoRecord }) {
  const days = isRepeatingTodo(todo) ? parseCompletionDates(todo.completions) : [];
  if (days.length === 0) return null;
  return (
    <section>
      <Caption>完成记录 ({days.length}次)</Caption>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', fontVariantNumeric: 'tabular-nums' }}>
        {days
          .slice(-MAX_SHOWN)
          .reverse()
          .map((day) => (
            <Chip key={day} size="small" variant="outlined" color="success" label={`✓ ${day}`} />
          ))}
      </Box>
      {days.length > MAX_SHOWN && (
        <Box sx={{ marginTop: '6px', fontSize: '12px', color: 'text.secondary' }}>
          … 还有 {days.length - MAX_SHOWN} 条更早的记录
        </Box>
      )}
    </section>
  );
}
