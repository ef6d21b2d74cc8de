import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';
import type { SessionView } from './FocusTimer';
import { describeTodo } from './focusList';
import { PriorityChip } from './PriorityChip';

interface FocusReadoutProps {
  readonly todo: TodoRecord | undefined;
  readonly session: SessionView | null;
}

const { formatSeconds } = TodoTimeUtils;

/** The current todo, large, and the time that has been spent on it. */
export function FocusReadout({ todo, session }: FocusReadoutProps) {
  // The tags pass through a `Set` below, since they serve as React keys and a repeated one would
  // clash.
  const facts = todo && describeTodo(todo);
  const total = (facts?.baseFocusSeconds ?? 0) + (session?.unstored ?? 0);
  return (
    <>
      <Box component="h2" sx={[TITLE_SX, !todo && { color: 'text.secondary' }]}>
        {todo ? todo.content : '没有需要专注的任务'}
      </Box>
      {facts && (
        <Box
          sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '8px', marginTop: '16px' }}
        >
          <PriorityChip label={facts.priorityLabel} color={facts.priorityColor} />
          {facts.dueLabel && <Chip size="small" label={facts.dueLabel} />}
          {[...new Set(facts.tags)].map((tag) => (
            <Chip key={tag} size="small" variant="outlined" label={`#${tag}`} />
          ))}
        </Box>
      )}
      <Box sx={{ marginTop: '48px', color: 'text.secondary', fontSize: '13px', letterSpacing: '0.12em' }}>
        已累计专注
      </Box>
      <Box role="timer" sx={FIGURE_SX}>
        {formatSeconds(total)}
      </Box>
      {/* Its room is kept, so that the buttons don't move from under the pointer. */}
      <Box sx={{ height: '24px', color: 'text.secondary', fontVariantNumeric: 'tabular-nums' }}>
        {session &&
          `${formatSeconds(session.elapsed)} ${session.startedAt === null ? '已暂停' : '本次进行中'}`}
      </Box>
    </>
  );
}

const TITLE_SX = {
  margin: 0,
  fontSize: 'clamp(24px, 3vw, 38px)',
  fontWeight: 300,
  lineHeight: 1.3,
  overflowWrap: 'anywhere',
} as const;

/**
 * Digits of equal width keep the figure from shifting sideways at every tick.
 */
const FIGURE_SX = {
  fontSize: 'clamp(56px, 7vw, 92px)',
  fontWeight: 200,
  lineHeight: 1.15,
  fontVariantNumeric: 'tabular-nums',
} as const;
